#include "menus/market/market_roads.h"

#include "client/game_server_state.h"
#include "commands/market/views.h"
#include "engine/scene/scene_object.h"
#include "island/entities/ui_game_entity.h"
#include "island/popups/notification_no_space.h"
#include "menus/context/contextbar_functions.h"
#include "menus/market/market_menu_script.h"
#include "menus/market/market_menu_user.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {

MenuScript* followWith(MenuScript& menu, std::string_view nextMenu) {
  auto* view = menu.target ? menu.target->get<UIGameEntity>() : nullptr;
  UIManager::Instance()->PopSpecificMenu(&menu.object());
  return view ? view->openMenu(nextMenu) : openMenu(nextMenu);
}

bool tellsFullVault(ValidationCode code) {
  const bool isFull = code == ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
  if (isFull) UIManager::Instance()->DisplayNotification(NotificationNoSpace::SoundVaultFull());
  return isFull;
}

Routine<std::shared_ptr<NewsPaper>> latestPaper() {
  GameServerState& game = GameServerState::Instance();
  const ServerTime before = game.activePlayer->latestPaper;
  // Whoever asks twice gets the second paper too early, and the server refuses all that comes with it.
  const bool isAsked = countOutstanding<GameMarketPaper>() > 0;
  if (isAsked || act<GameMarketPaper>({.showsError = false})) {
    // An answer about somebody's stall may come first, and one without offers leaves the last paper.
    while (!game.activePlayer->latestPaper.isAfter(before) && co_await heard(game.marketupdated)) continue;
  }
  co_return game.lastViewed->paper;
}

void visitSeller(MenuScript& menu, const PaperListing& offer, const std::vector<std::int32_t>& soughtItems) {
  auto* stall = dynamic_cast<MarketMenuUser*>(followWith(menu, "menu_market_user"));
  if (!stall) return;
  stall->soughtItems = soughtItems;
  stall->FetchMarket(offer.owner.user, offer.listing);
}

void showSellersOf(std::vector<std::int32_t> items) {
  auto* offers = UIManager::Instance()->PushMenu<MarketMenuScript>("menu_market");
  if (!offers) return;
  offers->soughtItems = std::move(items);
  offers->Init();
}

std::vector<PaperListing*> offersTo(NewsPaper& paper) {
  const PlayerInfo& player = GameServerState::Instance().activePlayer->info;
  std::vector<PaperListing*> found;
  for (PaperListing& ad : paper.ads) {
    const auto* item = findDefinition<EntityStatic>(ad.listing.itemId);
    if (item && player.level >= item->level && ad.owner.user != player.userId) found.push_back(&ad);
  }
  return found;
}

}  // namespace quav
