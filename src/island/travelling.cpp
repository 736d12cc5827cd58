#include "island/travelling.h"

#include <algorithm>
#include <optional>

#include "base/log.h"
#include "base/numbers.h"
#include "commands/islands/land.h"
#include "engine/engine.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/ports/world_port.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/input_lock.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/guiding_notice.h"

namespace quav {
namespace {

// Whoever has a part in a trip keeps it: the transition, and the island that is loading.
struct Trip {
  Trip() { world->setTransitingIslands(true); }
  Trip(const Trip&) = delete;
  ~Trip() {
    if (world) world->setTransitingIslands(false);
  }

  Ref<GameStateManager> world = GameStateManager::Instance();
  std::optional<InputLock> lock;
};

Routine<> untilLoaded(std::shared_ptr<Trip> trip) {
  co_await until([trip] { return !trip->world || !trip->world->isLoading(); });
}

}  // namespace

std::vector<std::shared_ptr<Monster>> travellersTo(const IslandStatic& island) {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  std::vector<std::shared_ptr<Monster>> travellers = player.getStorageMonsters(coreIslandId());
  std::ranges::copy(getPlayerMonsters(player, coreIslandId()), std::back_inserter(travellers));
  std::erase_if(travellers, [&](const auto& monster) {
    const MonsterStatic* kind = monster->getMonsterStatic();
    return monster->isBusy() || !kind || !kind->isValidIsland(island.databaseId);
  });
  std::ranges::stable_sort(travellers, std::greater(), &Monster::getLevel);
  return travellers;
}

std::string whyNobodyHops(const IslandStatic& island) {
  const auto travellers = travellersTo(island);
  if (travellers.empty()) return VykLocalization::getString("NOTIFICATION_NOBODY_TO_HOP");
  const Monster& nearest = *travellers.front();
  if (nearest.getLevel() >= island.teleportLevel) return {};
  return VykLocalization::getString("NOTIFICATION_NOBODY_GROWN",
                                    {{"{LEVEL}", std::to_string(island.teleportLevel)},
                                     {"{MONSTER_NAME}", VykLocalization::getString(nearest.name)},
                                     {"{MONSTER_LEVEL}", std::to_string(nearest.getLevel())}});
}

Routine<bool> openIsland(std::int32_t islandId) {
  const GameServerState& game = GameServerState::Instance();
  const auto* island = findDefinition<IslandStatic>(islandId);
  if (!island) co_return false;
  if (game.uiPlayer->hasIsland(islandId)) co_return true;
  if (game.isVisiting()) co_return false;

  const std::string name = VykLocalization::getString(island->islandName);
  if (game.activePlayer->info.level < island->level) {
    const auto* notice = GuidingNotice::show(
        "menu_popup_island_level",
        VykLocalization::getString("NOTIFICATION_ISLAND_LEVEL",
                                   {{"{ISLAND_NAME}", name}, {"{LEVEL}", std::to_string(island->level)}}),
        [] { openMenu("menu_goals"); });
    const auto* look = game.getStaticData()->islandContainer(islandId);
    if (notice && look) showPicture(*notice->picture, look->MapIcon);
    co_return false;
  }
  if (island->coinCost > 0) {
    std::string question = VykLocalization::getString(
        "CONFIRMATION_ADD_ISLAND", {{"{ISLAND_NAME}", name}, {"{PRICE}", groupedNumber(island->coinCost)}});
    if (const std::string obstacle = whyNobodyHops(*island); !obstacle.empty())
      question = obstacle + "\n" + question;
    if (!co_await confirm(question)) co_return false;
  }
  Log::info("ISLAND NOT FOUND.  ADDING");
  co_return static_cast<bool>(act<GameAddIsland>({}, islandId));
}

void travelTo(std::int32_t islandId, bool showContextAfter, std::function<void()> arrived) {
  GameStateManager& world = GameStateManager::Instance();
  if (world.isTransitingIslands()) return;
  if (const auto* island = findDefinition<IslandStatic>(islandId)) {
    Log::info("Goto island: {}", island->islandName);
  }
  GameServerState::Instance().uiPlayer->hiddenObjectState.RemoveAllCrystals();
  const auto trip = std::make_shared<Trip>();
  WorldPort::current().transition(
      [trip, islandId, showContextAfter] {
        trip->lock.emplace();
        GameStateManager::Instance().LoadIsland(islandId, showContextAfter);
        Engine::current().routines().start(untilLoaded(trip));
      },
      [trip, arrived = std::move(arrived)] {
        if (arrived) arrived();
      });
}

}  // namespace quav
