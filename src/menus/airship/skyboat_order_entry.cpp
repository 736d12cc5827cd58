#include "menus/airship/skyboat_order_entry.h"

#include "client/game_server_state.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/social/player_names.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_static_representation.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

std::shared_ptr<const PlayerMarket> shownMarket() {
  const GameServerState& game = GameServerState::Instance();
  if (!game.isVisiting()) return game.activePlayer->market;
  const auto& viewed = game.lastViewed->market;
  return viewed && viewed->owner && viewed->owner->user == game.uiPlayer->info.userId ? viewed : nullptr;
}

bool isFilled(const Quest& part) {
  const auto market = shownMarket();
  if (part.IsDone() || (market && market->boatAssists.contains(part.getDatabaseID()))) return true;
  // The host has not heard yet of what the player has sent.
  return isOutstanding<GameOrderHelpFriend>([id = part.getDatabaseID()](const auto& help) {
    return help.slot == id && help.user == GameServerState::Instance().uiPlayer->info.userId;
  });
}

void SkyboatOrderEntry::describe(TypeBuilder<SkyboatOrderEntry>& type) {
  using Entry = SkyboatOrderEntry;
  type.base<Component>();
  type.needs<&Entry::itemSprite, &Entry::rewardGrid_, &Entry::requestHelpButton_, &Entry::helpRequested_,
             &Entry::backingSprite_, &Entry::itemName_, &Entry::orderRequirements_,
             &Entry::rewardTemplate_>();
  type.fields<&Entry::completeBackingColor_, &Entry::helpRequestedBackingColor_>();
  type.operation("ToggleHelpRequest", &Entry::ToggleHelpRequest);
}

void SkyboatOrderEntry::Init(QuestPtr part) {
  order_ = std::move(part);
  const EntityStatic* item = entityStatic();
  if (!item) return;
  object().setName(item->entityName);
  itemName_->setText(nameOf(*item));
  showPicture(itemSprite->object().require<SpriteWidget>(), item->IconRef);
  itemSprite->object().getOrAdd<EntityStaticRepresentation>().entityStatic = item;
  showRewards(*rewardGrid_, *rewardTemplate_, order_->data->rewards, "+");
  itemSprite->ElementGrabbed.subscribe(this, [this](auto&) {
    isHeld_ = true;
    HudPort::current().Hide();
  });
  itemSprite->ElementDropped.subscribe(this, [this](auto&) {
    isHeld_ = false;
    OrderDropped(*this);
    HudPort::current().Show();
  });
  if (const auto manager = UIManager::Instance(); manager && manager->hud) {
    manager->hud->ItemQuantityModified.subscribe(this, [this](const auto&) {
      if (getCommand()) UpdateRequirementCount();
    });
  }
  UpdateStatus();
}

// It may be elsewhere, being dragged, and then nobody hears of its end.
void SkyboatOrderEntry::OnDestroyed() {
  if (isHeld_) HudPort::current().Show();
  if (itemSprite) itemSprite->object().destroy();
}

const EntityStatic* SkyboatOrderEntry::entityStatic() const {
  const auto& goals = order_->data->goals.goals;
  return goals.empty() ? nullptr : goals.front().countable();
}

// --- what there is to do

bool SkyboatOrderEntry::RequestingHelp() const {
  const auto market = shownMarket();
  return market && market->boatRequests.contains(order_->getDatabaseID());
}

std::shared_ptr<ServerCommand> SkyboatOrderEntry::getCommand() const {
  const GameServerState& game = GameServerState::Instance();
  if (complete_) return nullptr;
  if (!game.isVisiting()) return game.command<GameOrderComplete>(order_->getDatabaseID());
  const auto market = shownMarket();
  if (!RequestingHelp()) return nullptr;
  const MarketListing& wanted = market->boatRequests.at(order_->getDatabaseID());
  return game.command<GameOrderHelpFriend>(market->owner->user, wanted.marketSlot, wanted.itemId,
                                           wanted.count, wanted.price);
}

void SkyboatOrderEntry::UpdateStatus() {
  const bool isVisiting = GameServerState::Instance().isVisiting(), isAsked = RequestingHelp();
  requestHelpButton_->setActive(!isVisiting && !isAsked && !complete_);
  helpRequested_->object().setActive(isAsked && !complete_);
  helpRequested_->setText(Localize_Get(isVisiting ? "AIRSHIP_HELP_WANTED" : "AIRSHIP_FRIENDS_ASKED"));
  if (isAsked) backingSprite_->setColor(helpRequestedBackingColor_);
  UpdateRequirementCount();
  if (CollectHelp()) return;
  if (isFilled(*order_)) return SetOrderComplete();
  if (isVisiting && !isAsked) {
    itemSprite->object().require<Collider>().setEnabled(false);
    constexpr Color dim{0.5f, 0.5f, 0.5f, 1};
    for (Widget* part : object().allInChildren<Widget>(Inactive::include)) {
      part->setColor(part->color() * dim);
      if (auto* label = dynamic_cast<Label*>(part)) label->setEffectColor(label->look().effectColor * dim);
    }
  }
}

void SkyboatOrderEntry::UpdateRequirementCount() {
  if (complete_ || !entityStatic()) return;
  const std::int64_t owned = entityStatic()->getCount(),
                     needed = order_->data->goals.goals.front().count.count;
  orderRequirements_->setText(std::to_string(owned) + "/" + std::to_string(needed));
  constexpr Color missing{1, 0.48f, 0.42f, 1};
  orderRequirements_->setColor(owned < needed ? missing : Color());
}

void SkyboatOrderEntry::SetOrderComplete() {
  if (std::exchange(complete_, true)) return;
  backingSprite_->setColor(completeBackingColor_);
  requestHelpButton_->setActive(false);
  helpRequested_->object().setActive(false);
  itemSprite->object().require<Collider>().setEnabled(false);
  std::string text = VykLocalization::getString("LABEL_SKYBOAT_ORDER_FILLED");
  const auto market = shownMarket();
  const auto helper =
      market ? market->boatAssists.find(order_->getDatabaseID()) : MarketSales::const_iterator();
  if (market && helper != market->boatAssists.end()) {
    const std::string& name = helper->second.playerName;
    text = VykLocalization::getString("LABEL_SKYBOAT_COMPLETED_BY",
                                      {{"{USER}", playerName(name, "LABEL_NEW_PLAYER")}});
  }
  orderRequirements_->setColor({});
  orderRequirements_->setText(text);
}

// --- help

bool SkyboatOrderEntry::CollectHelp() {
  if (GameServerState::Instance().isVisiting()) return false;
  if (!act<GameOrderCollectHelp>({.source = &object(), .showsError = false}, order_->getDatabaseID()))
    return false;
  SetOrderComplete();
  OrderHelpAccepted();
  return true;
}

Routine<> SkyboatOrderEntry::requestHelp() {
  GameServerState& game = GameServerState::Instance();
  const std::int32_t part = order_->getDatabaseID();
  const ValidationCode code = game.commandValidate(*game.command<GameOrderRequestHelp>(part));
  if (code == ValidationCode::LIMIT_EXCEEDED) {
    UIManager::Instance()->DisplayNotification(
        VykLocalization::getString("NOTIFICATION_SKYBOAT_TOO_MANY_HELP_REQUESTS",
                                   {{"{MAX_REQUESTS}", std::to_string(tuning().airshipMaxHelpRequests)}}));
  }
  if (code != ValidationCode::SUCCESS) co_return;
  if (!co_await confirm(VykLocalization::getString("CONFIRMATION_SKYBOAT_ALLOW_HELP"))) co_return;
  if (act<GameOrderRequestHelp>({.showsError = false}, part)) UpdateStatus();
}

}  // namespace quav
