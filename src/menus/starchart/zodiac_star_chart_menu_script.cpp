#include "menus/starchart/zodiac_star_chart_menu_script.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/buying_missing.h"
#include "commands/quests/collecting.h"
#include "commands/star_chart/star_chart.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "menus/starchart/zodiac_dice_roller.h"
#include "menus/starchart/zodiac_login_day_widget.h"
#include "menus/starchart/zodiac_mini_game.h"
#include "menus/starchart/zodiac_star_chart.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/player_state.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/profile.h"
#include "model/rules/roles.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

constexpr std::size_t diceCount = 3;

PlayerState& player() { return *GameServerState::Instance().activePlayer; }
HUDScript* hud() {
  const auto manager = UIManager::Instance();
  return manager ? manager->hud.get() : nullptr;
}

void emphasize(SceneObject& number) {
  Tweens& tweens = number.scene().engine().tweens();
  tweens.completeAll(number);  // a second one would take the size in mid-swing for its own
  tweens.punch(scaleOf(number), {.vibrato = 2, .elasticity = 0.2}, {.duration = 0.75});
}

std::shared_ptr<ServerCommand> nextSpin(std::int32_t boardId) {
  GameServerState& game = GameServerState::Instance();
  const auto spin =
      game.command<GameBonusSpin>(boardId, hasDailySpin() ? GameBonusSpin::FREE : GameBonusSpin::PAID);
  game.applyBestOffer(*spin);
  if (game.commandValidate(*spin) != ValidationCode::INSUFFICIENT_CURRENCY) return spin;
  const auto purchase = game.command<GameDiamondsBuyMissing>(spin);
  game.applyBestOffer(*purchase);
  return purchase;
}

}  // namespace

void ZodiacStarChartMenuScript::describe(TypeBuilder<ZodiacStarChartMenuScript>& type) {
  using Menu = ZodiacStarChartMenuScript;
  type.base<MenuScript>();
  type.fields<&Menu::hideOnLoad_, &Menu::expiredChartContext_>();
  type.needs<&Menu::rollButton, &Menu::diceRoller, &Menu::expiredMessage, &Menu::loginWidget_,
             &Menu::starChartTitleLabel_, &Menu::daysRemainingLabel_, &Menu::dieRollsOwned_,
             &Menu::priceLabel_, &Menu::price_, &Menu::priceSprite_, &Menu::loadingSpinner_,
             &Menu::revealAnimation_, &Menu::revealLabel_, &Menu::revealSprite_>();
  type.operation("RollDice", &Menu::RollDice);
}

void ZodiacStarChartMenuScript::OnCreated() {
  MenuScript::OnCreated();
  idleContext_ = context;
  revealAnimation_->setActive(false);
  expiredMessage->setActive(false);
  rollButton->object().setActive(false);
  startRoutine(fadeIn());
}

void ZodiacStarChartMenuScript::OnStarted() {
  MenuScript::OnStarted();
  if (hud()) hud()->SetHUDComponentsEnabled(false, hud()->zodiacHUDTogglable);
}

void ZodiacStarChartMenuScript::OnDestroyed() {
  MenuScript::OnDestroyed();
  if (!hud()) return;
  hud()->SetHUDComponentsEnabled(true, hud()->zodiacHUDTogglable);
  hud()->SyncXPAndCurrencies();
}

Routine<> ZodiacStarChartMenuScript::fadeIn() {
  for (const auto& widget : hideOnLoad_) widget->setAlpha(0);
  co_await until([this] { return static_cast<bool>(starChart_); });
  loadingSpinner_->setActive(false);
  for (const auto& widget : hideOnLoad_) engine().tweens().to(alphaOf(*widget), 1, {.duration = 0.3});
}

void ZodiacStarChartMenuScript::Init() {
  AnchorToEdges();
  MenuScript::Init();
  diceRoller->OnMoveCollected.subscribe(this, [this](int steps) {
    // A chart that came in the middle of a throw may begin where that has led.
    if (starChart_) starChart_->TraversalStepForward(std::min(steps, starChart_->stepsBehind()));
  });
  loginWidget_->OnFreeSpinActive.subscribe(this, &ZodiacStarChartMenuScript::UpdateSpinCommand);
  // The lesson about the chart brings the next throw for nothing, until it has been learnt.
  GameServerState::Instance().CommandExecuted.subscribe(this, [this](const ServerCommand& command) {
    if (dynamic_cast<const GameFreeQuestCollect*>(&command.inner())) UpdateSpinCommand();
  });
  if (!hud()) return;
  hud()->ItemQuantityModified.subscribe(this, [this](const InventoryEntityList& changed) {
    UpdateSpinCommand();
    const auto isSpin = [](const InventoryEntityPtr& item) {
      return item->getDatabaseID() == SpinnerSpinID();
    };
    if (std::ranges::any_of(changed, isSpin)) emphasize(dieRollsOwned_->object());
  });
  hud()->contextbar_->Enable();
}

void ZodiacStarChartMenuScript::SetStarChart(ZodiacStarChart& chart) {
  starChart_ = chart;
  checkBoardExpiry_ = !chart.ReachedEnd();
  starChartTitleLabel_->setText(nameOf(*zodiacMinigame->spinnerBoardProgress->getStaticData()));
  loginWidget_->SetCurrentDay(ZodiacLoginDayWidget::Streak());
  UpdateSpinCommand();
  if (!roll_.running()) SetRollButtonEnabled(true);
  context = idleContext_;
  if (hud()) hud()->contextbar_->ShowDefault();
}

void ZodiacStarChartMenuScript::AndroidBackPressed() {
  if (!roll_.running() && zodiacMinigame) zodiacMinigame->GoHome();
}

// --- throwing

void ZodiacStarChartMenuScript::UpdateSpinCommand() {
  const auto board = player().getActiveBoardProgress();
  if (!board) return;
  spinCommand = nextSpin(board->currentBoardId);
  const InventoryEntityList cost = spinCommand->cost(player());
  priceSprite_->object().setActive(!cost.empty());
  if (cost.empty()) {
    priceLabel_->setText(VykLocalization::getString("IAP_FREE_COST"));
  } else {
    showPicture(*priceSprite_, *cost.front()->entity);
    priceLabel_->setText(groupedNumber(cost.front()->count));
  }
  price_->reposition();
  dieRollsOwned_->setText(fmt::format("x {}", getPlayerItem(SpinnerSpinID())));
  TriggerSpinCommandUpdated();
}

void ZodiacStarChartMenuScript::TriggerSpinCommandUpdated() { OnSpinCommandUpdated(spinCommand); }

void ZodiacStarChartMenuScript::SetRollButtonEnabled(bool enabled) {
  const auto board = player().getActiveBoardProgress();
  if (!board) return;
  const bool isExpired = ZodiacMiniGame::IsChartExpired(*board);
  canRoll_ = !isExpired && !ZodiacMiniGame::IsChartComplete(*board);
  rollButton->setUsable(enabled && canRoll_, Change::atOnce);
  expiredMessage->setActive(isExpired);
  if (!hud()) return;
  enabled ? hud()->contextbar_->Enable() : hud()->contextbar_->Disable();
  hud()->contextbar_->SetButtonEnabled(rollDiceButton, canRoll_);
  hud()->SetIAPEnabled(enabled);
}

void ZodiacStarChartMenuScript::RollDice() {
  if (!roll_.running()) roll_ = startRoutine(roll());
}

Routine<> ZodiacStarChartMenuScript::roll() {
  const auto board = player().getActiveBoardProgress();
  if (!board || !starChart_) co_return;
  const ActionOptions options{.showsGains = false, .purchaseText = "STAR_CHART_BUY_MISSING"};
  const auto spin = nextSpin(board->currentBoardId);
  const auto* purchase = dynamic_cast<const GameDiamondsBuyMissing*>(spin.get());
  if (purchase) GameServerState::Instance().SendMetricEvent("buy_missing", {{"reason", "spin"}});
  const ActionResult thrown =
      purchase ? co_await buyMissingMaterials(purchase->childCommand, options) : act(spin, options);
  if (!thrown) co_return;

  SetRollButtonEnabled(false);
  if (hud() && !thrown.costs.empty()) hud()->ItemRemoved(thrown.costs);
  InventoryEntityList dice = thrown.rewards;
  dice.resize(std::min(dice.size(), diceCount));  // a full streak has won another throw
  AnimateLoginWidget(ZodiacLoginDayWidget::Streak(), [this] { showNextThrow(); });
  co_await diceRoller->RollDice(dice);
  SetRollButtonEnabled(true);
}

Routine<> ZodiacStarChartMenuScript::animateStreak(int day, std::function<void()> finished) {
  co_await loginWidget_->AnimateToDay(day);
  if (finished) finished();
}
void ZodiacStarChartMenuScript::AnimateDayTo(int day) { AnimateLoginWidget(day, {}); }
void ZodiacStarChartMenuScript::AnimateLoginWidget(int day, std::function<void()> finished) {
  startRoutine(animateStreak(day, std::move(finished)));
}

void ZodiacStarChartMenuScript::showNextThrow() {
  UpdateSpinCommand();
  emphasize(price_->object());
}

// --- the rest of the board

void ZodiacStarChartMenuScript::OnFrame() {
  const auto board = player().getActiveBoardProgress();
  if (!board || !starChart_) return;
  showTimeLeft(*board);
  rollButton->object().setActive(canRoll_ && (!hud() || hud()->contextbar_->isAllowed(rollDiceButton)));
  const int day = ZodiacLoginDayWidget::Streak();
  if (!roll_.running() && loginWidget_->CurrentDay() != day) AnimateDayTo(day);
  // New stars end the claim to all that these still have for the player.
  const bool isBusy = roll_.running() || !starChart_->isSettled() || zodiacMinigame->isLeaving();
  if (!checkBoardExpiry_ || isBusy || !ZodiacMiniGame::IsChartExpired(*board)) return;
  checkBoardExpiry_ = false;
  context = expiredChartContext_;
  SetRollButtonEnabled(true);
  if (hud()) hud()->contextbar_->ShowDefault();
  zodiacMinigame->DisplayBoardBuyout();
}

void ZodiacStarChartMenuScript::showTimeLeft(const SpinnerBoardProgress& board) {
  constexpr std::int64_t day = 24 * 60 * 60;
  if (!board.boardExpiry.isValid()) return daysRemainingLabel_->setText("");
  const std::int64_t left =
      std::max<std::int64_t>(GameServerState::Instance().getTime().elapsedSeconds(board.boardExpiry), 0);
  daysRemainingLabel_->setText(VykLocalization::getString(
      left < day ? "STAR_CHART_LABEL_TIME_REMAINING" : "STAR_CHART_LABEL_DAYS_REMAINING",
      {{"{TIME}", Utils::FormatTimePXNFormat(left)}, {"{DAYS}", std::to_string(left / day + 1)}}));
}

Routine<> ZodiacStarChartMenuScript::Reveal(const EntityStatic& prize) {
  if (hud()) hud()->contextbar_->Disable();
  showPicture(*revealSprite_, prize);
  revealLabel_->setText(nameOf(prize));
  revealAnimation_->setActive(true);
  co_await until([this] { return revealAnimation_->require<Animator>().normalizedTime() >= 1; });
}

}  // namespace quav
