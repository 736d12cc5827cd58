#include "menus/market/market_buy_confirmation_script.h"

#include "client/game_server_state.h"
#include "commands/market/buying_at_the_market.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "menus/market/market_roads.h"
#include "menus/market/market_tile.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "model/game/server_command_queue.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void MarketBuyConfirmationScript::describe(TypeBuilder<MarketBuyConfirmationScript>& type) {
  using Popup = MarketBuyConfirmationScript;
  type.base<MenuScript>();
  type.needs<&Popup::frame_, &Popup::item_, &Popup::sellerPortrait_, &Popup::sellerLabel_, &Popup::choice_,
             &Popup::buy_, &Popup::visit_, &Popup::waiting_>();
  type.operation("BuyItem", &Popup::BuyItem);
  type.operation("VisitMarket", &Popup::VisitMarket);
}

MarketBuyConfirmationScript* MarketBuyConfirmationScript::Push() {
  const auto manager = UIManager::Instance();
  return manager->PushMenu<MarketBuyConfirmationScript>("menu_popup_market_buy",
                                                        manager->frontPopupRoot.get());
}

void MarketBuyConfirmationScript::Init(const PaperListing& offer) {
  MenuScript::Init();
  offer_ = offer;
  item_->Show(offer.listing, true);
  const bool isSold = offer.status == ListingStatus::SOLD;
  if (isSold) item_->SetSold();
  buy_->setActive(!isSold);
  visit_->setActive(VisitUserMarket.hasListeners());
  sellerLabel_->setText(Localize_Get("LABEL_NEWSPAPER_SELLER") + " " + playerName(offer.owner.playerName));
  // Only friends are known by their picture.
  const auto& friends = GameServerState::Instance().activePlayer->friendMap;
  const auto found = friends.find(offer.owner.user);
  sellerPortrait_->object().setActive(found != friends.end());
  if (found != friends.end()) sellerPortrait_->SetImage(found->second->displayImage);
  setBusy(false);
}

// As far as the screen has room.
void MarketBuyConfirmationScript::OnFrame() {
  if (!tile) return;
  const Rect room = UIManager::Instance()->frontPopupBoundsWidget->boundsIn(object());
  const Vec2 place(object().transform().pointToLocal(tile->transform().worldPosition()));
  frame_->transform().setPosition(Vec3(keptWithin(room, Vec2(frame_->require<Widget>().size()), place), 0));
}

void MarketBuyConfirmationScript::setBusy(bool busy) {
  allowPop = !busy;
  choice_->setActive(!busy);
  waiting_->setActive(busy);
}

void MarketBuyConfirmationScript::VisitMarket() {
  if (isClosing()) return;
  CloseMenu();
  VisitUserMarket();
}

void MarketBuyConfirmationScript::BuyItem() {
  if (!isClosing() && allowPop) startRoutine(buy());
}

Routine<> MarketBuyConfirmationScript::buy() {
  GameServerState& game = GameServerState::Instance();
  std::int32_t earlier = countOutstanding<GameMarketBuy_v2>();  // whose answers come late
  const MarketListing& wanted = offer_.listing;
  const ActionOptions options{.rewardsComeLater = true, .refused = tellsFullVault};
  if (!act<GameMarketBuy_v2>(options, offer_.owner.user, wanted.marketSlot, wanted.itemId, wanted.count,
                             wanted.price)) {
    co_return;
  }
  setBusy(true);
  InventoryEntityPtr goods;
  const auto isOwn = [&goods, earlier](const ServerCommand& response) mutable {
    if (!GameServerState::isForFrontEnd || earlier-- > 0) return false;
    const auto& delivery = dynamic_cast<const ResponseMarketBuy_v2&>(response);
    goods = std::make_shared<InventoryEntity>(delivery.item, delivery.count);
    return true;
  };
  const bool isAnswered = co_await heard(game.MarketPurchaseResponseReceived, 15, isOwn);
  const bool isRefunded = isAnswered && goods->getDatabaseID() == CoinsID();  // others were faster
  allowPop = true;
  if (!isAnswered) {
    UIManager::Instance()->DisplayNotification("MARKET_PURCHASE_LATE");
  } else if (isRefunded) {
    UIManager::Instance()->DisplayNotification("NOTIFICATION_MARKET_ITEM_ALREADY_SOLD");
  } else {
    HudPort::current().ItemsGained({{{goods}, &item_->object()}});
  }
  CloseMenu();
  if (isAnswered) Gone(!isRefunded);
}

}  // namespace quav
