#include <cstdlib>
#include <limits>

#include "commands/entities/favorites.h"
#include "commands/exploring/teleporting.h"
#include "commands/framework/buying_missing.h"
#include "commands/mail/mail.h"
#include "commands/star_chart/star_chart.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"
#include "ui/hud/hud_script.h"
#include "views/entities/ui_game_entity.h"
#include "world/game_state_manager.h"
#include "world/grid.h"

namespace quav {
namespace {

std::int32_t currentIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

// Shows the island, and gives it once it stands; none when it cannot be shown.
Routine<Ref<Grid>> goTo(std::int32_t islandId) {
  GameStateManager& world = GameStateManager::Instance();
  struct Arrival : Tracked {
    bool isOver = false;
  } arrival;
  world.IslandLoadComplete.subscribe(&arrival, [&arrival] { arrival.isOver = true; });
  world.LoadIsland(islandId, true);
  co_await until([&] { return arrival.isOver || !world.isLoading(); });
  co_return islandId == 0 || currentIsland() == islandId ? world.grid : nullptr;
}

// Where it can stand, as near as possible to where the player looks first.
IVec2 freeCell(const EntityStatic& entry, const GridChunk& chunk) {
  constexpr IVec2 wanted(5, 5);
  IVec2 best = wanted;
  int shortest = std::numeric_limits<int>::max();
  for (int y = 0; y < chunk.gridHeight(); ++y) {
    for (int x = 0; x < chunk.gridWidth(); ++x) {
      const int away = std::abs(x - wanted.x) + std::abs(y - wanted.y);
      if (away >= shortest || canPlaceItem(*GameServerState::Instance().activePlayer, &entry, currentIsland(),
                                           chunk.chunkId(), x, y, false) != ValidationCode::SUCCESS) {
        continue;
      }
      shortest = away;
      best = {x, y};
    }
  }
  return best;
}

// Puts something that has just arrived into the player's hand. None when it cannot be shown.
Routine<UIGameEntity*> take(Ref<Grid> grid, const EntityStatic* entry, bool needsPlaceholder) {
  const auto first = std::ranges::min_element(grid->chunks, {},
                                              [](const Ref<GridChunk>& chunk) { return chunk->chunkId(); });
  if (!entry || first == grid->chunks.end()) co_return nullptr;
  co_return co_await grid->CreateEntityAt(*entry, first->get(), freeCell(*entry, **first), true,
                                          needsPlaceholder);
}

// It stays in the hand until the command takes a place, or the player gives up.
Routine<std::shared_ptr<WorldEntity>> settle(Ref<Grid> grid,
                                             std::function<ActionResult(const ObjectPlacementArgs&)> place) {
  for (;;) {
    const ObjectPlacementArgs placed = co_await grid->placement();
    if (!placed.Confirmed || !placed.Chunk) {
      grid->CancelPlaceGameEntity();
      co_return nullptr;
    }
    const ActionResult done = place(placed);
    if (!done) continue;
    if (placed.Ent && done.command->placed) placed.Ent->setInstanceItem(done.command->placed);
    grid->PlaceGameEntity();
    co_return done.command->placed;
  }
}

// Every new monster may become somebody's favourite.
void refreshFavorite(const WorldEntity* arrived) {
  if (!arrived || arrived->staticData->getType() != EntityType::MONSTER) return;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameEntityRefreshFavorite>(arrived->instanceId));
}

Routine<> placeTraveller(Ref<Grid> grid, std::int32_t teleporterId, std::int32_t monsterId) {
  if (UIGameEntity* here = grid->view(monsterId)) {
    grid->LiftGameEntity(*here, true);
  } else {
    const auto monster = GameServerState::Instance().activePlayer->findItemInstance(monsterId);
    UIGameEntity* view = monster ? co_await take(grid, monster->staticData, false) : nullptr;
    if (!view) co_return;
    view->setInstanceItem(monster);
  }
  co_await settle(grid, [teleporterId](const ObjectPlacementArgs& placed) {
    return act<GameTeleportCollect2>({}, teleporterId, currentIsland(), placed.Chunk->chunkId(),
                                     placed.cell.x, placed.cell.y, placed.Flipped);
  });
}

Routine<> placeGift(Ref<Grid> grid, std::string mailId, std::string attachmentId, std::int32_t entryId) {
  const auto* entry = findDefinition<EntityStatic>(entryId);
  if (!co_await take(grid, entry, entry->getType() != EntityType::MONSTER)) co_return;
  UIManager::Instance()->PopAll();
  const auto gift = co_await settle(grid, [&](const ObjectPlacementArgs& placed) {
    return act<GameMailCollect>({}, mailId, attachmentId, currentIsland(), placed.Chunk->chunkId(),
                                placed.cell.x, placed.cell.y, placed.Flipped);
  });
  refreshFavorite(gift.get());
}

Routine<> placeStarPrize(Ref<Grid> grid, std::int32_t boardId, std::int32_t slot, const EntityStatic* entry,
                         bool isBought) {
  if (!co_await take(grid, entry, true)) co_return;
  GameServerState& game = GameServerState::Instance();
  const auto prize = co_await settle(grid, [&](const ObjectPlacementArgs& placed) {
    const auto collect =
        game.command<GameBonusCollect>(boardId, slot, currentIsland(), placed.Chunk->chunkId(), placed.cell.x,
                                       placed.cell.y, placed.Flipped);
    return isBought ? act<GameDiamondsBuyMissing>({}, collect) : act(collect);
  });
  if (!prize) co_return void(UIManager::Instance()->DisplayNotification("NOTIFICATION_STAR_PRIZE_WAITS"));
  refreshFavorite(prize.get());
  const auto* board = findDefinition<SpinnerBoardStatic>(boardId);
  if (board && slot + 1 == board->boardLength) game.tryCommand(game.command<GameBonusNewBoard>(0));
}

}  // namespace

void HUDScript::TeleportMonster(std::int32_t teleporterId, std::int32_t monsterId, std::int32_t islandId) {
  arrival_.stop();
  journey_.stop();
  journey_ = startRoutine(
      travel(islandId, [=](Ref<Grid> grid) { return placeTraveller(grid, teleporterId, monsterId); }));
}

void HUDScript::BeginPlaceGiftOnIsland(const std::string& mailId, const std::string& attachmentId,
                                       std::int32_t entryId, std::int32_t islandId) {
  startRoutine(
      travel(islandId, [=](Ref<Grid> grid) { return placeGift(grid, mailId, attachmentId, entryId); }));
}

void HUDScript::PlaceStarPrize(std::int32_t boardId, std::int32_t slot, const EntityStatic& prize,
                               bool isBought) {
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  if (grid) arrival_ = grid->startRoutine(placeStarPrize(grid, boardId, slot, &prize, isBought));
}

Routine<> HUDScript::travel(std::int32_t islandId, std::function<Routine<>(Ref<Grid>)> place) {
  if (const auto& grid = GameStateManager::Instance().grid) grid->DeselectEntity();
  const Ref<Grid> grid = co_await goTo(islandId);
  if (!grid) co_return;
  arrival_ = grid->startRoutine(place(grid));  // which ends with the island
  co_await arrival_;
  checkForNewRift();
}

}  // namespace quav
