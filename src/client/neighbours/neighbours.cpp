#include "client/neighbours/neighbours.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <vector>

#include "client/game_server_state.h"
#include "client/neighbours/made_up_airships.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/player_scope.h"
#include "model/player/entities/monster.h"
#include "model/player/friend.h"
#include "model/player/grid.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/new_player.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::array all{
    Neighbour{"neighbour-marlo", "MARLO111", "Marlo", "Say hi to Tinka! Code: TINKA222", 9, 214},
    Neighbour{"neighbour-tinka", "TINKA222", "Tinka", "Drums before breakfast", 6, 131},
    Neighbour{"neighbour-bramble", "BRAMBLE3", "Old Bramble", "Quiet, they are rehearsing!", 12, 87},
    Neighbour{"neighbour-juna", "JUNA4444", "Juna", "Just moved in", 2, 12},
    Neighbour{"neighbour-fip", "CAPTAIN5", "Captain Fip", "Gone fishing, back for the chorus", 7, 48},
};

const GameStaticState& catalogue() { return *GameServerState::Instance().getStaticData(); }

// Everybody has another choir, of kinds that a player of that level can have.
std::vector<const MonsterStatic*> choirOf(const Neighbour& neighbour, std::int32_t island) {
  std::vector<const MonsterStatic*> choir;
  auto number = &neighbour - all.data();
  for (const auto& [id, entry] : catalogue().itemList()) {
    const auto* kind = dynamic_cast<const MonsterStatic*>(entry.get());
    const bool isKnown = kind && kind->level <= neighbour.level && !kind->originalMonsterRef;
    if (isKnown && kind->isValidIsland(island) && ++number % 4 != 0) choir.push_back(kind);
  }
  return choir;
}

// Who has come far has settled on other islands too.
std::vector<const IslandStatic*> furtherIslandsOf(const Neighbour& neighbour) {
  std::vector<const IslandStatic*> islands;
  for (const auto& container : catalogue().islandContainers) {
    const IslandStatic* island = container ? container->IslandInfo.get() : nullptr;
    const bool isFurther =
        island && island != coreIsland() && island != limboIsland() && island != zodiacIsland();
    if (isFurther && neighbour.level >= island->level) islands.push_back(island);
  }
  return islands;
}

std::string imageOf(const Neighbour& neighbour) {
  const auto choir = choirOf(neighbour, coreIslandId());
  if (choir.empty()) return "";
  const auto chosen = static_cast<std::size_t>(neighbour.likes) % choir.size();
  for (const auto& portrait : catalogue().portraits.GetList()) {
    if (portrait->RequiredEntity.Id() == choir[chosen]->databaseId)
      return "db:" + std::to_string(portrait->databaseId);
  }
  return "";
}

// Nothing stands right before it, from where the player looks.
bool isSeen(const Game::Grid& grid, std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height) {
  constexpr std::int32_t tall = 5;  // cells that a building hides
  for (std::int32_t away = 1; away <= std::min({tall, x, y}); ++away) {
    if (!grid.isOpen(x - away, y - away, width, height, false, Game::Grid::OBJID_INVALID)) return false;
  }
  return true;
}

// Anywhere on their land, rather where it is seen; where everything is full they do without.
void place(PlayerState& host, const WorldEntityStatic& entry, std::int32_t island, RNG& chance) {
  constexpr int attempts = 600;
  const auto& grids = host.getIslandByID(island)->getGrids();
  const std::int32_t width = entry.getWidth(island), height = entry.getHeight(island);
  for (int attempt = 0; attempt < attempts; ++attempt) {
    const auto& [gridId, grid] = *std::next(grids.begin(), chance.rand(static_cast<int>(grids.size())));
    const std::int32_t x = chance.rand(grid->getWidth()), y = chance.rand(grid->getHeight());
    if (!grid->isOpen(x, y, width, height, false, Game::Grid::OBJID_INVALID)) continue;
    if (attempt < attempts / 2 && !isSeen(*grid, x, y, width, height)) continue;
    const WorldEntityPtr made = improvedCreateEntityInstanceFromStatic(host, entry, 0, 1, 0);
    if (auto* monster = dynamic_cast<Monster*>(made.get())) {
      monster->name = monster->getMonsterStatic()->getDefaultName(chance);
      monster->setLevel(chance.rand(1, host.info.level + 1));
    }
    made->internalSetPosition(island, gridId, x, y, false);
    return host.addInstanceItem(made);
  }
}

}  // namespace

std::span<const Neighbour> neighbours() { return all; }

const Neighbour* findNeighbour(std::string_view userId) {
  const auto found = std::ranges::find(all, userId, &Neighbour::userId);
  return found == all.end() ? nullptr : &*found;
}

std::shared_ptr<PlayerInfo> profileOf(const Neighbour& neighbour) {
  auto info = std::make_shared<PlayerInfo>();
  info->userId = neighbour.userId;
  info->friendCode = neighbour.friendCode;
  info->displayName = neighbour.name;
  info->displayMessage = neighbour.message;
  info->displayImage = imageOf(neighbour);
  info->level = neighbour.level;
  info->tutorialComplete = true;
  info->airshipShippingTickets = 9 * neighbour.level;  // some pack, others rather help
  info->monthlyShippingTickets = 2 * neighbour.level;
  info->airshipAssistTickets = 60 / neighbour.level;
  info->monthlyAssistTickets = 12 / neighbour.level;
  return info;
}

std::shared_ptr<Friend> friendOf(const Neighbour& neighbour) {
  const auto info = profileOf(neighbour);
  auto made = std::make_shared<Friend>();
  made->userId = info->userId;
  made->friendCode = info->friendCode;
  made->displayName = info->displayName;
  made->displayMessage = info->displayMessage;
  made->displayImage = info->displayImage;
  made->level = info->level;
  return made;
}

std::shared_ptr<PlayerState> homeOf(const Neighbour& neighbour) {
  const auto host = std::make_shared<PlayerState>();
  const ReplayScope scope(host);
  setupServerStateForNewPlayer(host);
  host->info = *profileOf(neighbour);
  for (const auto& [id, land] : coreIsland()->grids) {
    if (neighbour.level >= land->UnlockAtLevel && !host->hasGrid(coreIslandId(), id))
      host->addGridPopulated(coreIslandId(), id, ServerTime());
  }
  RNG chance = RNG::create(static_cast<std::int32_t>(neighbour.likes));
  for (const MonsterStatic* kind : choirOf(neighbour, coreIslandId())) {
    if (countEntities(*host, *kind) == 0) place(*host, *kind, coreIslandId(), chance);
  }
  for (const auto& decoration : catalogue().itemsOfType(EntityType::DECORATION)) {
    if (decoration->level <= neighbour.level)
      place(*host, dynamic_cast<const DecorationStatic&>(*decoration), coreIslandId(), chance);
  }
  loadAirshipOf(neighbour, *host, GameServerState::Instance().getTime());
  for (const IslandStatic* island : furtherIslandsOf(neighbour)) {
    host->addIslandPopulated(island->databaseId, GameServerState::Instance().getTime());
    for (const MonsterStatic* kind : choirOf(neighbour, island->databaseId))
      place(*host, *kind, island->databaseId, chance);
  }
  return host;
}

}  // namespace quav
