#include "base/log.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/repair/save_repair.h"
#include "model/player/repair/upgrade_and_repair.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

std::vector<std::shared_ptr<Structure>> structuresOf(const PlayerState& player) {
  std::vector<std::shared_ptr<Structure>> structures;
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    for (const WorldEntityPtr& entity : island->getItemsInCatalogueOrder()) {
      if (auto structure = std::dynamic_pointer_cast<Structure>(entity))
        structures.push_back(std::move(structure));
    }
  }
  return structures;
}

constexpr std::int32_t airGridId = 6;
constexpr std::int32_t airGridIslandId = 1;  // by its number, whatever the catalogue calls the core island

}  // namespace

void SaveRepair::remapCastleLevels() {
  constexpr std::int32_t lastUnchangedLevel = 4;
  for (const std::shared_ptr<Structure>& castle : structuresOf(player)) {
    const StructureStatic* definition = castle->getStructureStatic();
    if (!definition || !isCastle(*castle)) continue;
    const std::int32_t level = castle->getLevel();
    const std::int64_t wanted = level <= lastUnchangedLevel ? level : std::int64_t{2} * level - 4;
    const auto mapped = static_cast<std::int32_t>(std::min<std::int64_t>(wanted, definition->maxLevel));
    if (mapped == level) continue;
    Log::warning("upgrading castle from: {} {}", level, mapped);
    castle->setLevel(mapped);
  }
}

void SaveRepair::reattachIslands() {
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    island->staticData = findDefinition<IslandStatic>(island->islandDatabaseId);
  }
}

// Whoever had come to the end of the daily board before had earned the zodiac island.
void SaveRepair::handOutZodiacIsland() {
  const IslandStatic* zodiac = zodiacIsland();
  const auto progress = player.getActiveBoardProgress();
  if (!zodiac || player.hasIsland(zodiac->getDatabaseID()) || player.spinnerData.dailyBoardId == 0 ||
      !progress)
    return;
  const SpinnerBoardStatic* board = progress->getStaticData();
  const bool isFinished = board && progress->position >= board->boardLength - 1;
  if (!isFinished && !when.isEqualOrAfter(progress->boardExpiry)) return;
  player.addIslandPopulated(zodiac->getDatabaseID(), when);
  log("Hand out zodiac island");
  changed = true;
}

void SaveRepair::replaceAirships() {
  std::vector<std::shared_ptr<Structure>> airships = structuresOf(player);
  std::erase_if(airships, [](const auto& structure) { return !isBoat(*structure); });
  const bool isOutdated = concerns(serverUnbreakBoats);
  if (!airships.empty() && !isOutdated) return;

  for (const std::shared_ptr<Structure>& airship : airships) {
    player.destroyInstanceItem(airship);
    Log::warning("Remove boat from: {} - id: {} level: {}", player.info.userGameId, airship->instanceId,
                 airship->getLevel());
    changed = true;
  }
  const std::int32_t core = coreIslandId();
  if (!player.hasIsland(core)) throw NotFoundError("the player has no core island");
  if (player.hasGrid(core, airGridId)) {
    rescueFromGrid(core, airGridId);
    player.removeGrid(core, airGridId);
    log("Remove old air grid");
    changed = true;
  }
  if (player.hasGrid(core, 0)) {
    player.addGridPopulated(airGridIslandId, airGridId,
                            GameServerStateBase::Instance().internalNowCalanderTime());
    log("Hand out new air grid");
    changed = true;
  }
}

// The grid goes, but not the monsters and decorations that the player has put there.
void SaveRepair::rescueFromGrid(std::int32_t islandId, std::int32_t gridId) {
  const WorldEntityMap entities = *player.getGridItems(islandId, gridId);
  for (const auto& [instanceId, entity] : entities) {
    const EntityType type = entity->getObjectType();
    if (type == EntityType::MONSTER || type == EntityType::DECORATION) player.placeInStorage(entity);
  }
}

}  // namespace quav
