#include "menus/market/market_selection_menu.h"

#include "client/game_server_state.h"
#include "client/local/permission_manager.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "menus/market/market_menu_user.h"
#include "menus/market/market_roads.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/market/stall.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/permissions.h"

namespace quav {
namespace {

constexpr const char* videoForCoins = "watch_video_earn_coins";

}  // namespace

void MarketSelectionMenu::describe(TypeBuilder<MarketSelectionMenu>& type) {
  using Menu = MarketSelectionMenu;
  type.base<MenuScript>();
  type.needs<&Menu::openContent_, &Menu::lockedContent_, &Menu::offersButton_, &Menu::sellNotification_,
             &Menu::lockedLabel_>();
  type.operation("BuyButtonPressed", &Menu::BuyButtonPressed);
  type.operation("SellButtonPressed", &Menu::SellButtonPressed);
  type.operation("DisplayOffers", &Menu::DisplayOffers);
}

void MarketSelectionMenu::Init() {
  MenuScript::Init();
  HudPort::current().Disable();
  const GameServerState& game = GameServerState::Instance();
  const bool isOpen = isMarketOpen(*game.activePlayer);
  openContent_->setActive(isOpen);
  lockedContent_->setActive(!isOpen);
  if (!isOpen) {
    lockedLabel_->setText(VykLocalization::getString("LABEL_UNLOCKS_AT_LEVEL",
                                                     {{"{LEVEL}", std::to_string(tuning().market->level)}}));
  }
  offersButton_->setActive(MenuSurroundings::current().hasAd(videoForCoins));
  const PlayerMarket* stall = game.uiPlayer->market.get();
  sellNotification_->setActive(stall && stall->hasSoldItems());
}

void MarketSelectionMenu::BuyButtonPressed() {
  whenPermitted(PermissionManager::marketPlaceKey, "PERMISSION_SOCIAL_MENU", [menu = Ref(this)] {
    if (menu && !menu->isClosing()) followWith(*menu, "menu_market_newspaper");
  });
}

void MarketSelectionMenu::SellButtonPressed() {
  if (isClosing()) return;
  auto* stall = dynamic_cast<MarketMenuUser*>(followWith(*this, "menu_market_user"));
  if (stall) stall->FetchMarket(GameServerState::Instance().activePlayer->info.userId);
}

void MarketSelectionMenu::DisplayOffers() { MenuSurroundings::current().showAd(videoForCoins); }

void MarketSelectionMenu::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

}  // namespace quav
