#include "menus/airship/skyboat_menu_script.h"

#include <algorithm>

#include "base/merge_sort.h"
#include "client/game_server_state.h"
#include "commands/market/views.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "engine/animator/animator.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "foundation/util/utils.h"
#include "island/structures/ui_airship.h"
#include "localization/vyk_localization.h"
#include "menus/airship/skyboat_help_friend_popup.h"
#include "menus/airship/skyboat_order_entry.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/work.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/actions/server_news.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void SkyboatMenuScript::describe(TypeBuilder<SkyboatMenuScript>& type) {
  using Menu = SkyboatMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::fullOrder_, &Menu::awaitingOrder_, &Menu::receivingOrder_, &Menu::loadingSpinner_,
             &Menu::chest_, &Menu::orderGrid_, &Menu::rewardTable_, &Menu::orderStatusLabel_,
             &Menu::departsLabel_, &Menu::arrivalTimer_, &Menu::orderEntryTemplate_,
             &Menu::rewardTemplate_>();
}

UIAirship& SkyboatMenuScript::airship() const { return target->require<UIAirship>(); }

void SkyboatMenuScript::Init() {
  MenuScript::Init();
  ScaleToScreen();
  orderGrid_->comparison = comparedBy([](const SceneObject& object) {
    const auto& entry = object.require<SkyboatOrderEntry>();
    const bool isLater =
        GameServerState::Instance().isVisiting() ? !entry.RequestingHelp() : isFilled(*entry.Order());
    return std::pair(isLater, entry.entityStatic() ? entry.entityStatic()->getDatabaseID() : 0);
  });
  show(phase());
}

// --- the airship's phases

SkyboatMenuScript::Phase SkyboatMenuScript::phase() const {
  if (airship().AirshipDocking()) return Phase::awaiting;
  const auto* structure = dynamic_cast<const Structure*>(airship().InstanceItem().get());
  if (!structure || !structure->craftingQueue.peek()) return Phase::none;
  return airship().ActiveOrder() ? Phase::order : Phase::receiving;
}

void SkyboatMenuScript::OnFrame() {
  if (!target || isClosing()) return;
  const Phase now = phase();
  if (now != phase_ || (now == Phase::order && airship().ActiveOrder() != order_)) show(now);
  showTimes();
}

void SkyboatMenuScript::show(Phase phase) {
  phase_ = phase;
  fullOrder_->setActive(phase == Phase::order);
  awaitingOrder_->setActive(phase == Phase::awaiting);
  receivingOrder_->setActive(phase == Phase::receiving);
  listing_.stop();
  order_ = phase == Phase::order ? airship().ActiveOrder() : nullptr;
  if (order_) listing_ = startRoutine(DisplayOrder());
}

// Away or at the dock, the first thing in the airship's queue says until when.
void SkyboatMenuScript::showTimes() {
  if (phase_ == Phase::none) return;
  const auto& structure = dynamic_cast<const Structure&>(*airship().InstanceItem());
  const std::int64_t left =
      -structure.craftingQueue.secondsSinceDone(0, GameServerState::Instance().getTime());
  const std::string time = Utils::FormatTimePXNFormat(std::max<std::int64_t>(left, 0));
  arrivalTimer_->setText(time);
  departsLabel_->setText(VykLocalization::getString("LABEL_SKYBOAT_DEPARTS_IN", {{"{TIME}", time}}));
}

// --- the order

// The server knows who has helped. Whoever cannot reach it packs by themselves.
Routine<> SkyboatMenuScript::refreshMarket() {
  GameServerState& game = GameServerState::Instance();
  if (act<GameMarketView>({.showsError = false}, game.uiPlayer->info.userId)) {
    co_await heard(game.marketupdated, 3);
  }
}

Routine<> SkyboatMenuScript::DisplayOrder() {
  for (SkyboatOrderEntry* entry : orderGrid_->object().allInChildren<SkyboatOrderEntry>()) {
    entry->object().destroy();
  }
  rewardTable_->clear();
  showRewards(*rewardTable_, *rewardTemplate_, order_->data->rewards);
  orderStatusLabel_->setText("");
  loadingSpinner_->setActive(true);
  co_await refreshMarket();
  for (const QuestGoal& goal : order_->data->goals.goals) {
    const QuestPtr part = getUIDynamicQuest(static_cast<std::int32_t>(goal.value));
    if (!part || !part->data) continue;
    auto& entry = orderEntryTemplate_->copy(scene(), &orderGrid_->object()).require<SkyboatOrderEntry>();
    entry.itemSprite->reparentTarget = UIManager::Instance()->frontPopupRoot;
    entry.OrderDropped.subscribe(this, &SkyboatMenuScript::orderDropped);
    entry.OrderHelpAccepted.subscribe(this, &SkyboatMenuScript::collectWhenPacked);
    entry.Init(part);
  }
  loadingSpinner_->setActive(false);
  orderGrid_->smooth = false;
  UpdateOrderStatus();
  orderGrid_->smooth = true;
}

int SkyboatMenuScript::OrdersComplete() const {
  return static_cast<int>(std::ranges::count_if(order_->data->goals.goals, [](const QuestGoal& goal) {
    const QuestPtr part = getUIDynamicQuest(static_cast<std::int32_t>(goal.value));
    return part && isFilled(*part);
  }));
}

void SkyboatMenuScript::UpdateOrderStatus() {
  if (!order_) return;
  const std::string text = VykLocalization::getString(
      "LABEL_SKYBOAT_ORDER_COMPLETION", {{"{COMPLETE}", std::to_string(OrdersComplete())},
                                         {"{TOTAL}", std::to_string(order_->data->goals.goals.size())}});
  if (text != orderStatusLabel_->text()) {
    orderStatusLabel_->object().require<TweenScale>().playFromStart();
  }
  orderStatusLabel_->setText(text);
  orderGrid_->reposition();
}

// --- packing

void SkyboatMenuScript::orderDropped(SkyboatOrderEntry& entry) {
  DraggableUIElement& picture = *entry.itemSprite;
  if (!picture.isLifted()) return;
  const bool isOver = picture.IsOver(*chest_);
  picture.ReturnToOrigin(false);
  if (isOver) startRoutine(AttemptCompleteOrder(entry));
}

Routine<> SkyboatMenuScript::AttemptCompleteOrder(Ref<SkyboatOrderEntry> entry) {
  const auto command = entry->getCommand();
  if (!command) co_return;
  const bool isForFriend = command->commandType() == GameOrderHelpFriend::commandCode;
  ActionOptions options{.source = &entry->object(), .showsError = false, .rewardsComeLater = isForFriend};
  ActionResult done = act(command, options);
  if (isMissingSomething(done.code)) {
    GameServerState::Instance().SendMetricEvent("buy_missing", {{"reason", "boat"}});
    options.showsError = true;  // whoever says yes hears why not
    done = co_await buyMissingMaterials(command, options);
  }
  if (!done) co_return;
  if (isForFriend) {
    const Ref<SkyboatHelpFriendPopup> sending =
        SkyboatHelpFriendPopup::open(*this, shownMarket()->owner->playerName, *done.costs.front());
    co_await refreshMarket();
    co_await seconds(1);  // to be read
    if (sending) sending->CloseMenu();
  }
  if (!entry) co_return;
  entry->SetOrderComplete();
  UpdateOrderStatus();
  chest_->require<Animator>().setTrigger("SubOrderComplete");
  co_await seconds(0.8);  // until the crate is away
  collectWhenPacked();
  if (!isClosing()) chest_->require<Animator>().setTrigger("Enter");  // the next one
}

void SkyboatMenuScript::collectWhenPacked() {
  UpdateOrderStatus();
  GameServerState& game = GameServerState::Instance();
  const auto completion = game.command<GameOrderComplete>(airship().InstanceId());
  if (game.commandValidate(*completion) != ValidationCode::SUCCESS) return;
  CloseMenu();
  airship().DisplayMenu();
}

}  // namespace quav
