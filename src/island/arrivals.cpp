#include "island/arrivals.h"

#include "commands/buying_missing.h"
#include "commands/entities/favorites.h"
#include "commands/exploring/teleporting.h"
#include "commands/mail/mail.h"
#include "commands/star_chart/star_chart.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/landmarks/ui_mailbox.h"
#include "island/placing.h"
#include "island/travelling.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"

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

// For what wants a bed.
ActionOptions explainedBy(Grid& grid) {
  return {.refused = [&grid](ValidationCode code) { return grid.explainsRefusal(code); }};
}

// None when the player gave up, or was refused and has read why.
Routine<std::shared_ptr<WorldEntity>> settle(Ref<Grid> grid,
                                             std::function<ActionResult(const ObjectPlacementArgs&)> place) {
  const ObjectPlacementArgs placed = co_await grid->placement();
  const bool isChosen = placed.Confirmed && placed.Chunk;
  const ActionResult done = isChosen ? place(placed) : ActionResult{ValidationCode::INVALID_LOCATION};
  if (!done) {
    grid->CancelPlaceGameEntity();
    if (isChosen) co_await until([] { return UIManager::Instance()->ActiveMenus() == 0; });
    co_return nullptr;
  }
  if (placed.Ent && done.command->placed) placed.Ent->setInstanceItem(done.command->placed);
  grid->PlaceGameEntity();
  co_return done.command->placed;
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
    UIGameEntity* view = monster ? co_await putIntoHand(*grid, *monster->staticData, false) : nullptr;
    if (!view) co_return;
    view->setInstanceItem(monster);
  }
  co_await settle(grid, [&](const ObjectPlacementArgs& placed) {
    return act<GameTeleportCollect2>(explainedBy(*grid), teleporterId, currentIsland(),
                                     placed.Chunk->chunkId(), placed.cell.x, placed.cell.y, placed.Flipped);
  });
}

// There may be more in the letter.
Routine<> placeGift(Ref<Grid> grid, std::string mailId, std::string attachmentId, std::int32_t entryId) {
  const auto* entry = findDefinition<EntityStatic>(entryId);
  if (!entry || !co_await putIntoHand(*grid, *entry, entry->getType() != EntityType::MONSTER)) co_return;
  UIManager::Instance()->PopAll();
  const auto gift = co_await settle(grid, [&](const ObjectPlacementArgs& placed) {
    return act<GameMailCollect>(explainedBy(*grid), mailId, attachmentId, currentIsland(),
                                placed.Chunk->chunkId(), placed.cell.x, placed.cell.y, placed.Flipped);
  });
  refreshFavorite(gift.get());
  if (gift) co_await seconds(1);        // to be admired
  if (grid->SelectedEntity) co_return;  // the player went to see about beds
  UIMailbox* mailbox = grid->first<UIMailbox>();
  if (!mailbox) co_return;
  grid->AttemptSelectEntity(mailbox, true, false);
  mailbox->DisplayMenu(mailId);
}

Routine<> placeStarPrize(Ref<Grid> grid, std::int32_t boardId, std::int32_t slot, const EntityStatic* entry,
                         bool isBought) {
  if (!co_await putIntoHand(*grid, *entry, true)) co_return;
  GameServerState& game = GameServerState::Instance();
  const auto prize = co_await settle(grid, [&](const ObjectPlacementArgs& placed) {
    const auto collect =
        game.command<GameBonusCollect>(boardId, slot, currentIsland(), placed.Chunk->chunkId(), placed.cell.x,
                                       placed.cell.y, placed.Flipped);
    const auto taking = isBought ? game.command<GameDiamondsBuyMissing>(collect) : nullptr;
    return taking ? act(taking, explainedBy(*grid)) : act(collect, explainedBy(*grid));
  });
  if (!prize) co_return void(UIManager::Instance()->DisplayNotification("NOTIFICATION_STAR_PRIZE_WAITS"));
  refreshFavorite(prize.get());
  const auto* board = findDefinition<SpinnerBoardStatic>(boardId);
  if (board && slot + 1 == board->boardLength && !isNewBoardAwaited())
    game.tryCommand(game.command<GameBonusNewBoard>(0));
}

}  // namespace

Arrivals::~Arrivals() { journey_.stop(); }

void Arrivals::TeleportMonster(std::int32_t teleporterId, std::int32_t monsterId, std::int32_t islandId) {
  arrival_.stop();
  journey_.stop();
  journey_ = Engine::current().routines().start(
      travel(islandId, [=](Ref<Grid> grid) { return placeTraveller(grid, teleporterId, monsterId); }));
}

void Arrivals::BeginPlaceGiftOnIsland(const std::string& mailId, const std::string& attachmentId,
                                      std::int32_t entryId, std::int32_t islandId) {
  const auto place = [=, self = Ref(this)] {
    const Ref<Grid>& grid = GameStateManager::Instance().grid;
    if (!self || !grid) return;
    self->arrival_.stop();  // this may be a second tap, before the letter is gone
    self->arrival_ = grid->startRoutine(placeGift(grid, mailId, attachmentId, entryId));
  };
  islandId == currentIsland() ? place() : travelTo(islandId, true, place);
}

void Arrivals::PlaceStarPrize(std::int32_t boardId, std::int32_t slot, const EntityStatic& prize,
                              bool isBought) {
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  if (grid) arrival_ = grid->startRoutine(placeStarPrize(grid, boardId, slot, &prize, isBought));
}

Routine<> Arrivals::travel(std::int32_t islandId, std::function<Routine<>(Ref<Grid>)> place) {
  if (const auto& grid = GameStateManager::Instance().grid) grid->DeselectEntity();
  const Ref<Grid> grid = co_await goTo(islandId);
  if (!grid) co_return;
  arrival_ = grid->startRoutine(place(grid));  // which ends with the island
  co_await arrival_;
  Arrived();
}

}  // namespace quav
