#include "island/landmarks/ui_market.h"

#include "client/game_server_state.h"
#include "commands/market/views.h"
#include "island/overlay/news_icons.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/profile.h"
#include "model/rules/roles.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {

// Without a server its icon asks nobody for news, but the neighbours buy all the same.
void UIMarket::OnStarted() {
  UIStructure::OnStarted();
  GameServerState& game = GameServerState::Instance();
  if (GameServerState::disableServer && !game.isVisiting())
    game.tryCommand(game.command<GameMarketView>(getPlayerUserID()));
}

// Whoever has none yet may still look at what others sell.
void UIMarket::Select() {
  if (!AllowTouch) return;
  const GameServerState& game = GameServerState::Instance();
  const bool isOwn = !game.isVisiting() && !isLocked();
  isOwn ? UIStructure::Select() : DisplayMenu();
}

void UIMarket::DisplayMenu() {
  const GameServerState& game = GameServerState::Instance();
  const EntityStatic* market = tuning().market;
  if (game.isVisiting() && market && game.activePlayer->info.level >= market->level) {
    if (MenuScript* stall = openMenu("menu_market_user"))
      stall->object().send("FetchMarket", getPlayerUserID());
    return;
  }
  const auto menus = UIManager::Instance();
  if (menus && !menus->FindActiveMenuByName("menu_market_selection")) openMenu("menu_market_selection");
}

void UIMarket::UpdateCraftingProgress() {
  const GameServerState& game = GameServerState::Instance();
  if (game.isVisiting() || looksLocked() || !notificationIcon()) return;
  const PlayerMarket* stall = game.uiPlayer->market.get();
  notificationIcon()->require<MarketNotificationIcon>().set(stall && stall->hasSoldItems());
}

}  // namespace quav
