#include "menus/market/modify_listing_manager.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/toggle.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "menus/market/market_roads.h"
#include "menus/market/market_tile.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/market/stall.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/choosing/item_quantity_slider.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

void ModifyListingManager::describe(TypeBuilder<ModifyListingManager>& type) {
  using Flow = ModifyListingManager;
  type.base<Component>();
  type.needs<&Flow::itemDisplay_, &Flow::modifyTab_, &Flow::delistTab_, &Flow::trashTab_,
             &Flow::modifyContent_, &Flow::delistContent_, &Flow::trashContent_, &Flow::quantitySlider_,
             &Flow::cannotIncreasePopup_, &Flow::advertiseInMarket_, &Flow::delistCostLabel_,
             &Flow::timerLabel_, &Flow::waiting_>();
  type.operation("SubmitListingModification", &Flow::SubmitListingModification);
  type.operation("DelistItem", &Flow::DelistItem);
  type.operation("ConfirmTrashSlot", &Flow::ConfirmTrashSlot);
}

void ModifyListingManager::Init(const MarketListing& listed) {
  listing_ = listed;
  const auto connect = [this](Toggle& tab, SceneObject& content) {
    tab.changed.subscribe(this, [&content](bool on) { content.setActive(on); });
    content.setActive(tab.value());
  };
  connect(*modifyTab_, *modifyContent_);
  connect(*delistTab_, *delistContent_);
  connect(*trashTab_, *trashContent_);
  modifyTab_->setValue(true);

  const std::int32_t least = GameMarketSell::minPrice(listed.itemId, listed.count);
  const std::int32_t allowed = GameMarketSell::maxPrice(listed.itemId, listed.count);
  const std::int32_t most = std::min(listed.price, allowed);  // which may have sunk since
  quantitySlider_->Init(least, allowed);
  quantitySlider_->ApplyBounds(least, most);
  quantitySlider_->ToEnd();
  quantitySlider_->SetEnabled(least < most);
  listing_.price = most;
  itemDisplay_->Show(listing_);
  cannotIncreasePopup_->setActive(false);
  quantitySlider_->QuantityChanged.subscribe(this, [this, most](int price) {
    listing_.price = price;
    itemDisplay_->Show(listing_);
    cannotIncreasePopup_->setActive(price == most && secondsToWait() <= 0);
  });
  advertiseInMarket_->setValue(listed.advertise >= 0);
  delistCostLabel_->setText(groupedNumber(GameMarketDelist::buybackCoinCost(listed)));
  OnFrame();
}

std::int64_t ModifyListingManager::secondsToWait() const {
  const GameServerState& game = GameServerState::Instance();
  const auto& stall = game.activePlayer->market;
  if (!stall || !stall->lastModified.isValid()) return 0;
  return tuning().marketModifyTimer - stall->lastModified.elapsedSeconds(game.getTime());
}

// It can be sold at any moment, and then there is money in its place, which must not be thrown away.
bool ModifyListingManager::isGone() const {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  return !findListing(player, listing_.marketSlot) || player.market->isSold(listing_.marketSlot);
}

void ModifyListingManager::OnFrame() {
  if (object().isLeaving()) return;
  if (!waiting_->isActive() && isGone()) return Complete();
  const std::int64_t left = std::max<std::int64_t>(secondsToWait(), 0);
  if (left > 0) cannotIncreasePopup_->setActive(false);
  timerLabel_->object().setActive(left > 0 && !trashTab_->value());
  timerLabel_->setText(delayText());
}

std::string ModifyListingManager::delayText() const {
  const std::int64_t left = std::max<std::int64_t>(secondsToWait(), 0);
  return VykLocalization::getString("MODIFY_TIMER_DELAY", {{"{TIMER}", Utils::FormatTimeHours(left)}});
}

// --- what the buttons do

void ModifyListingManager::SubmitListingModification() {
  const std::int32_t advertise = advertiseInMarket_->value() ? 0 : -1;
  const auto tellDelay = [this](ValidationCode code) {
    const bool isTooEarly = code == ValidationCode::TIMER_DELAYED;
    if (isTooEarly) UIManager::Instance()->DisplayNotification(delayText());
    return isTooEarly;
  };
  if (act<GameMarketModifyListing>({.refused = tellDelay}, listing_.marketSlot, listing_.price, advertise))
    Complete();
}

void ModifyListingManager::DelistItem() {
  if (!waiting_->isActive()) startRoutine(delist());
}

// It is on the stall until the server has taken it off.
Routine<> ModifyListingManager::delist() {
  GameServerState& game = GameServerState::Instance();
  const std::string self = game.activePlayer->info.userId;
  const ActionOptions options{.showsGains = false, .refused = tellsFullVault};
  const ActionResult done = act<GameMarketDelist>(options, self, listing_.marketSlot);
  if (!done) co_return;
  waiting_->setActive(true);
  act<GameMarketView>({.showsError = false}, self);
  while (!isGone()) {
    if (!co_await heard(game.marketupdated)) break;
  }
  if (!findListing(*game.activePlayer, listing_.marketSlot))
    HudPort::current().ItemsGained({{done.rewards, &itemDisplay_->object()}});
  Complete();
}

void ModifyListingManager::ConfirmTrashSlot() {
  ask(Localize_Get("CONFIRMATION_TRASH_SLOT"), this, [this] {
    if (act<GameMarketTrash>({}, listing_.marketSlot)) Complete();
  });
}

}  // namespace quav
