#include "menus/starchart/zodiac_mini_game.h"

#include "base/log.h"
#include "client/automatic_commands.h"
#include "client/game_server_state.h"
#include "commands/buying_missing.h"
#include "commands/star_chart/star_chart.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/game_state_manager.h"
#include "island/travelling.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "menus/hud/hud_script.h"
#include "menus/starchart/zodiac_board_buyout_confirmation.h"
#include "menus/starchart/zodiac_star_chart.h"
#include "menus/starchart/zodiac_star_chart_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/player_state.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/placement.h"
#include "model/rules/quests/tutorial_set.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

// The server chooses it, and it is shown as soon as it comes.
Routine<> getNewBoard() {
  GameServerState& game = GameServerState::Instance();
  if (!isNewBoardAwaited()) game.tryCommand(game.command<GameBonusNewBoard>(0));
  if (!co_await heard(game.StarChartBoardUpdated))
    UIManager::Instance()->DisplayNotification("STAR_CHART_LATER");
}

}  // namespace

void ZodiacMiniGame::describe(TypeBuilder<ZodiacMiniGame>& type) {
  type.base<Component>();
  type.fields<&ZodiacMiniGame::chartCompleteSfx_, &ZodiacMiniGame::starChartTutorialSet_>();
  type.operation("DisplayBoardBuyout", &ZodiacMiniGame::DisplayBoardBuyout);
  type.operation("RollDice", &ZodiacMiniGame::RollDice);
  type.operation("GoHome", &ZodiacMiniGame::GoHome);
  type.operation("ReturnTo", &ZodiacMiniGame::ReturnTo);
}

void ZodiacMiniGame::OnStarted() {
  zodiacMenu_ = UIManager::Instance()->PushMenu<ZodiacStarChartMenuScript>("menu_zodiac_star_charts");
  zodiacMenu_->zodiacMinigame = *this;
  zodiacMenu_->Init();
  GameServerState::Instance().StarChartBoardUpdated.subscribe(this, &ZodiacMiniGame::DisplayActiveChart);
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, &ZodiacMiniGame::DisplayActiveChart);
  DisplayActiveChart();
}

void ZodiacMiniGame::OnDestroyed() {
  if (zodiacMenu_) zodiacMenu_->CloseMenu();
}

void ZodiacMiniGame::RollDice() { zodiacMenu_->RollDice(); }
void ZodiacMiniGame::AdvanceSpaces(int numSpaces) {
  if (zodiacStarChart_) zodiacStarChart_->TraversalStepForward(numSpaces);
}

// --- the board

bool ZodiacMiniGame::IsChartExpired(const SpinnerBoardProgress& progress) {
  return progress.boardExpiry.isValid() &&
         GameServerState::Instance().getTime().isAfter(progress.boardExpiry);
}

bool ZodiacMiniGame::IsChartComplete(const SpinnerBoardProgress& progress) {
  return progress.position >= progress.getStaticData()->boardLength - 1;
}

void ZodiacMiniGame::DisplayActiveChart() {
  display_.stop();
  display_ = startRoutine(displayActiveChart());
}

Routine<> ZodiacMiniGame::displayActiveChart() {
  co_await endOfFrame();  // the board may have come in the middle of a command
  GameServerState::Instance().automatics->checkInvisibleQuests();  // some wait for it
  spinnerBoardProgress = GameServerState::Instance().activePlayer->getActiveBoardProgress();
  const SpinnerBoardStatic* board = spinnerBoardProgress ? spinnerBoardProgress->getStaticData() : nullptr;
  // Nobody plays on a board that another is about to replace.
  if (!board || isNewBoardAwaited()) co_return co_await getNewBoard();
  const auto look = co_await WaitForObjLoadRequest(board->InstanceTemplate);
  if (!look) co_return Log::error("The board {} has no star chart", board->getDatabaseID());

  if (zodiacStarChart_) zodiacStarChart_->object().destroy();
  zodiacStarChart_ = look->copy(scene(), &object()).require<ZodiacStarChart>();
  zodiacStarChart_->Init(spinnerBoardProgress);
  if (zodiacStarChart_->IsComplete()) co_return co_await getNewBoard();
  zodiacStarChart_->StarChartComplete.subscribe(this, [this] { display_ = startRoutine(getNewBoard()); });
  zodiacStarChart_->StarChartRewardCollect.subscribe(this, [this](std::int32_t slot) {
    if (!taking_.running()) taking_ = startRoutine(takePrize(slot, false));
  });
  zodiacMenu_->SetStarChart(*zodiacStarChart_);
  TutorialPort::current().LaunchTutorial(starChartTutorialSet_);
}

// --- when its time is over

void ZodiacMiniGame::DisplayBoardBuyout() {
  if (!buyout_.running()) buyout_ = startRoutine(offerBuyout());
}

Routine<> ZodiacMiniGame::offerBuyout() {
  if (isNewBoardAwaited()) co_return co_await getNewBoard();
  GameServerState& game = GameServerState::Instance();
  const std::int32_t last = spinnerBoardProgress->getStaticData()->boardLength - 1;
  const InventoryEntityPtr prize = spinnerBoardProgress->getStaticData()->locationPrize(last);
  if (!prize || !prize->entity) co_return co_await getNewBoard();

  const auto purchase = game.command<GameDiamondsBuyMissing>(
      game.command<GameBonusCollect>(spinnerBoardProgress->currentBoardId, last, 0, 0, -1, -1, false));
  game.applyBestOffer(*purchase);
  const auto manager = UIManager::Instance();
  const Ref<ZodiacBoardBuyoutConfirmation> popup = manager->PushMenu<ZodiacBoardBuyoutConfirmation>(
      "menu_popup_zodiac_buyout_confirmation", manager->frontPopupRoot.get());
  if (popup) popup->Init(*prize->entity, purchase->offerDiamondCost(*game.activePlayer));
  if (co_await answerOf(popup)) {
    if (!isPlaceable(prize->entity)) {
      if (act(purchase, {.source = &zodiacStarChart_->object()})) co_await getNewBoard();
      co_return;
    }
    const ValidationCode code = game.commandValidate(*purchase);
    if (code == ValidationCode::SUCCESS) co_return co_await takePrize(last, true);
    co_return tellRefusal(code, *purchase);
  }
  const std::string question = VykLocalization::getString("CONFIRMATION_ZODIAC_SKIP_MONTH",
                                                          {{"{MONSTER_NAME}", nameOf(*prize->entity)}});
  if (co_await confirm(question)) co_await getNewBoard();
}

// --- leaving

void ZodiacMiniGame::GoHome() {
  UIManager::Instance()->PopAll();
  travelTo(returnTo_);
}

bool ZodiacMiniGame::isLeaving() const {
  return taking_.running() || GameStateManager::Instance().isTransitingIslands();
}

Routine<> ZodiacMiniGame::takePrize(std::int32_t slot, bool isBought) {
  const std::int32_t boardId = spinnerBoardProgress->currentBoardId;
  const EntityStatic& prize = *spinnerBoardProgress->getStaticData()->locationPrize(slot)->entity;
  const std::int32_t island = zodiacIsland()->getDatabaseID();
  if (!co_await openIsland(island)) co_return;
  if (prize.getType() == EntityType::MONSTER) {
    AudioManager::PlaySound(chartCompleteSfx_, AudioManager::SoundContext::ANY);
    co_await zodiacMenu_->Reveal(prize);
  }
  travelTo(island, true, [=, &prize] {
    const auto manager = UIManager::Instance();
    manager->PopAll();
    GameStateManager::Instance().arrivals.PlaceStarPrize(boardId, slot, prize, isBought);
  });
}

}  // namespace quav
