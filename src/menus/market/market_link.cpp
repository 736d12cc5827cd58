#include "menus/market/market_link.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "client/local/permission_manager.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "menus/market/market_roads.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/market/stall.h"
#include "ui/core/permissions.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/buy_materials_confirmation_script.h"

namespace quav {

void MarketLink::describe(TypeBuilder<MarketLink>& type) {
  type.base<Component>();
  type.needs<&MarketLink::marketButton_>();
  type.operation("SeeOffers", &MarketLink::SeeOffers);
}

void MarketLink::OnStarted() {
  const GameServerState& game = GameServerState::Instance();
  for (const auto& [item, count] : object().require<BuyMaterialsConfirmationScript>().items) {
    if (item->marketVisible && item->getCount() < count) missing_.push_back(item->databaseId);
  }
  if (!missing_.empty() && !game.isVisiting() && isMarketOpen(*game.activePlayer))
    startRoutine(findSellers());
}

Routine<> MarketLink::findSellers() {
  const auto paper = co_await latestPaper();
  if (!paper) co_return;
  const bool isSold = std::ranges::any_of(offersTo(*paper), [this](const PaperListing* ad) {
    return ad->status != ListingStatus::SOLD && contains(missing_, ad->listing.itemId);
  });
  marketButton_->setActive(isSold);
  marketButton_->parent()->require<Layout>().reposition();
}

void MarketLink::SeeOffers() {
  object().require<BuyMaterialsConfirmationScript>().Cancel();
  whenPermitted(PermissionManager::marketPlaceKey, "PERMISSION_SOCIAL_MENU",
                [missing = missing_] { showSellersOf(missing); });
}

}  // namespace quav
