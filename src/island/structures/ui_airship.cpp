#include "island/structures/ui_airship.h"

#include "client/game_server_state.h"
#include "client/server/command_sender.h"
#include "commands/crafting/collecting.h"
#include "commands/market/views.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "engine/animator/animator.h"
#include "engine/scene/template.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/levels.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/core/hud_port.h"
#include "ui/popups/confirmation_script.h"

namespace quav {
namespace {

ServerTime now() { return GameServerState::Instance().getTime(); }

bool isFirst(const Structure* airship, const RecipeStaticDbRef& recipe) {
  const CraftingQueuedItem* first = airship ? airship->craftingQueue.peek() : nullptr;
  return first && first->recipeId == recipe.Id();
}

}  // namespace

void UIAirship::describe(TypeBuilder<UIAirship>& type) {
  type.base<UIStructure>();
  type.needs<&UIAirship::ship_>();
  type.fields<&UIAirship::arrivalSfx_, &UIAirship::departureSfx_>();
  type.operation("SkyboatArrived", &UIAirship::SkyboatArrived);
  type.operation("SkyboatDeparted", &UIAirship::SkyboatDeparted);
}

// --- the order

const QuestPtr& UIAirship::ActiveOrder() {
  if (!activeOrder_) UpdateActiveOrder();
  return activeOrder_;
}

// One that is over is nothing to its owner, but friends may still look at it.
void UIAirship::UpdateActiveOrder() {
  activeOrder_ = InstanceItem() ? getUIOrder(*InstanceItem()) : nullptr;
  if (!activeOrder_) return;
  const bool isOver = !activeOrder_->timer.isActiveAt(now()) && !GameServerState::Instance().isVisiting();
  if (isOver || !activeOrder_->data) activeOrder_ = nullptr;
}

bool UIAirship::HasActiveOrder() const {
  return activeOrder_ && activeOrder_->timer.isActiveAt(now()) &&
         isFirst(structure(), tuning().airshipRecipeDeparting);
}

bool UIAirship::AirshipDocking() const { return isFirst(structure(), tuning().airshipRecipeDocking); }

void UIAirship::RequestNewOrder() { startRoutine(askForNewOrder()); }

Routine<> UIAirship::askForNewOrder() {
  if (!co_await confirm(VykLocalization::getString("CONFIRMATION_RESET_SKYBOAT_ORDER"))) co_return;
  if (act<GameOrderCancel>({.showsError = false}, InstanceId())) UpdateActiveOrder();
}

// --- its phases

void UIAirship::InitOnGrid(GridObject& place) {
  UIStructure::InitOnGrid(place);
  UpdateActiveOrder();
  Poll();
}

void UIAirship::Poll() {
  UIStructure::Poll();
  auto& path = object().require<Animator>();
  if ((!initialLoad_ && path.boolean("InitialLoad")) || (grid && grid->SyncToGridComplete))
    path.setBool("InitialLoad", false);
  GameServerState& game = GameServerState::Instance();
  const auto turn = game.command<GameCraftQueueCollect>(InstanceId(), 0);
  game.applyBestOffer(*turn);
  const bool turns = game.commandValidate(*turn) == ValidationCode::SUCCESS && !awaitsHelp();
  if (turns) knowsHelp_ = false;
  // It leaves, but what is packed is paid, also to who has not opened the chest yet.
  const bool isPaid = turns && !AirshipDocking() &&
                      act<GameOrderComplete>({.source = &object(), .showsError = false}, InstanceId());
  if (isPaid) CloseActiveMenu();
  if (isPaid || (turns && act(turn, {.showsError = false, .showsGains = false})))
    game.sender->internalForceCommandsNow();
  // The server may have sent another one, or none is left after it was packed.
  UpdateActiveOrder();
  const bool hasEnd = activeOrder_ && activeOrder_->timer.end.isValid();
  path.setInteger("OrderSecondsRemaining",
                  hasEnd ? static_cast<int>(activeOrder_->timer.secondsRemaining()) : -1);
  // The first one comes with the level, once the dock has been shown.
  const bool isAwaited = looksLocked() || (isLocked() && !game.isVisiting());
  path.setBool("HasActiveOrder", HasActiveOrder() && !isAwaited);
  initialLoad_ = false;
}

// Before it leaves, friends may have brought what was missing.
bool UIAirship::awaitsHelp() {
  const auto& market = GameServerState::Instance().activePlayer->market;
  if (knowsHelp_ || AirshipDocking() || !market || market->boatRequests.empty()) return false;
  if (!takingHelp_.running()) takingHelp_ = startRoutine(takeHelp());
  return !knowsHelp_;
}

// Only the server knows, and it may be out of reach.
Routine<> UIAirship::takeHelp() {
  GameServerState& game = GameServerState::Instance();
  if (act<GameMarketView>({.showsError = false}, game.activePlayer->info.userId))
    co_await heard(game.marketupdated, 3);
  std::vector<std::int32_t> brought;
  if (const auto& market = game.activePlayer->market) {
    for (const auto& [part, helper] : market->boatAssists) brought.push_back(part);
  }
  for (const std::int32_t part : brought) act<GameOrderCollectHelp>({.showsError = false}, part);
  knowsHelp_ = true;
}

void UIAirship::UpdateCraftingProgress() {
  UIStructure::UpdateCraftingProgress();
  if (IsSelected()) HudPort::current().SetButtonEnabled("ContextButton_ResetOrder", HasActiveOrder());
}

std::shared_ptr<ContextStatic> UIAirship::SelectedContext() const {
  if (GameServerState::Instance().isVisiting()) return nullptr;  // the way home stays on the bar
  return AirshipDocking() ? selectedContext : activeContext;
}

// --- what a tap opens

void UIAirship::Select() {
  if (!GameServerState::Instance().isVisiting() || HasMenu()) return UIStructure::Select();
  if (!AllowTouch) return;
  const bool hasNoneYet = GameServerState::Instance().uiPlayer->info.level < staticData->level;
  if (isLocked() || hasNoneYet) {
    DisplayUnlockTooltip();
  } else {
    DisplayMenu();
  }
}

void UIAirship::DisplayMenu() {
  GameServerState& game = GameServerState::Instance();
  const auto completion = game.command<GameOrderComplete>(InstanceId());
  const bool isPacked = game.commandValidate(*completion) == ValidationCode::SUCCESS;
  openMenu(isPacked ? "menu_airship_collectreward" : "menu_airship");
}

// --- how it looks

void UIAirship::SkyboatArrived() {
  setFlying(false);
  AudioManager::PlaySound(arrivalSfx_, AudioManager::SoundContext::ANY);
}

void UIAirship::SkyboatDeparted() {
  setFlying(true);
  AudioManager::PlaySound(departureSfx_, AudioManager::SoundContext::ANY);
}

// In the air it covers everything, at the dock only that.
void UIAirship::setFlying(bool flying) {
  isFlying_ = flying;
  const AnimRenderer2D& dock = *GetAnimRenderer();
  ship_->setSortingLayerName(flying ? SortingLayer::movingObjects : dock.SortingLayerName());
  ship_->setSortingLayerOrder(dock.SortingLayerOrder() + 1);
}

void UIAirship::SetAnimSortingLayer(SortingLayer layer) {
  UIStructure::SetAnimSortingLayer(layer);
  setFlying(isFlying_);
}

void UIAirship::UpdateAnimSortOrder() {
  UIStructure::UpdateAnimSortOrder();
  setFlying(isFlying_);
}

void UIAirship::UpdateAnimFlip() {
  UIStructure::UpdateAnimFlip();
  ship_->setFlipped(Flipped());
}

}  // namespace quav
