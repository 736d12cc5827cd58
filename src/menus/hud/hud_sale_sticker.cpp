#include "menus/hud/hud_sale_sticker.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "commands/purchases/purchases.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "menus/context/contextbar_functions.h"
#include "menus/hud/hud_script.h"
#include "menus/purchases/iap_handler.h"
#include "menus/purchases/special_iap_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }

// How many percent more of a currency the offer gives.
std::int32_t coinBonus(const Offer& offer) { return offer.applyModGoldUp(100) - 100; }
std::int32_t diamondBonus(const Offer& offer) { return offer.applyModDiamondUp(100) - 100; }

std::string percentText(const Offer& offer) {
  const auto [low, high] = std::minmax({coinBonus(offer), diamondBonus(offer)});
  if (low < 1 || low == high) return std::to_string(high);
  return std::to_string(low) + "%-" + std::to_string(high);
}

std::vector<const Offer*> offersFor(const TokenStatic* token) {
  return token ? findActiveOffersForToken(*token) : std::vector<const Offer*>();
}

// Those of the token, and all others that are for bundles alone.
std::vector<const Offer*> bundleOffers() {
  std::vector<const Offer*> offers = offersFor(tuning().bundlePackToken.Object());
  const auto isBundle = [](const std::string& id) {
    const PurchasableItem* item = StoreCatalogConfiguration::Instance().getItemById(id);
    return item && item->AvailableToPurchase && item->isCalled("bundlepack");
  };
  for (const auto& [id, offer] : game().couponList->coupons) {
    const bool isOpen = !HUDSaleSticker::DetermineOffersToToast({offer.get()}).empty() &&
                        !contains(offers, offer.get()) && offer->validStrings &&
                        !offer->validStrings->empty();
    if (isOpen && std::ranges::all_of(*offer->validStrings, isBundle)) offers.push_back(offer.get());
  }
  return offers;
}

}  // namespace

// --- HUDSaleSticker

void HUDSaleSticker::Kind::describe(TypeBuilder<Kind>& type) {
  type.fields<&Kind::validOffers, &Kind::validStrings, &Kind::label, &Kind::picture, &Kind::store>();
}

bool HUDSaleSticker::Kind::fits(const Offer& offer) const {
  if (contains(validOffers, offer.databaseId)) return true;
  const auto isIn = [](const std::string& goods) {
    return [&goods](const std::string& part) { return goods.find(part) != goods.npos; };
  };
  return offer.validStrings && std::ranges::any_of(*offer.validStrings, [&](const std::string& goods) {
           return std::ranges::any_of(validStrings, isIn(goods));
         });
}

void HUDSaleSticker::describe(TypeBuilder<HUDSaleSticker>& type) {
  type.base<Component>();
  type.fields<&HUDSaleSticker::kinds_, &HUDSaleSticker::allowTouch>();
  type.needs<&HUDSaleSticker::titleLabel_, &HUDSaleSticker::timerLabel_, &HUDSaleSticker::picture_>();
  type.operation("OnClick", &HUDSaleSticker::OnClick);
}

void HUDSaleSticker::OnStarted() {
  game().TokenDataUpdated.subscribe(this, &HUDSaleSticker::QueueToastableOffers);
  game().CommandExecuted.subscribe(this, &HUDSaleSticker::OnCommandExecuted);
  GameStateManager::Instance().IslandLoadComplete.subscribe(
      this, [this] { queueThose(static_cast<int>(ShowOptions::IslandSwitch)); });
  auto& slide = object().require<TweenPosition>();
  slide.onFinished.subscribe(this, [this, &slide] {
    if (!slide.isForward() && !displayedOffer_) DisplayQueuedOffer();
  });
  QueueToastableOffers();
}

// --- which

std::vector<const Offer*> HUDSaleSticker::DetermineOffersToToast(const std::vector<const Offer*>& offers) {
  std::vector<const Offer*> shown;
  std::vector<const EntityStatic*> tokens;
  for (const Offer* offer : offers) {
    const bool isGranted = !offer->disabled && findCoupon(offer->databaseId) == offer;
    if (!isGranted || !offer->PersonalValidTime().isActiveAt(game().getTime())) continue;
    if (const EntityStatic* token = offer->getRepresentativeEntity()) {
      if (game().activePlayer->inventory.count(token->databaseId) < 1 || contains(tokens, token)) continue;
      tokens.push_back(token);
    }
    shown.push_back(offer);
  }
  return shown;
}

void HUDSaleSticker::enqueue(const Offer& offer) {
  if (&offer != displayedOffer_ && !contains(toastQueue_, &offer)) toastQueue_.push_back(&offer);
}

void HUDSaleSticker::QueueToastableOffers() {
  toastQueue_.clear();
  HideOffer();
  if (!game().couponList) return;
  for (const Offer* offer : DetermineOffersToToast(game().couponList->getValidToasts())) enqueue(*offer);
  DisplayQueuedOffer();
}

void HUDSaleSticker::queueThose(int showOption) {
  if (!game().couponList) return;
  for (const Offer* offer : DetermineOffersToToast(game().couponList->getValidToasts())) {
    if (static_cast<int>(offer->showOptions) & showOption) enqueue(*offer);
  }
  if (!displayedOffer_) DisplayQueuedOffer();
}

void HUDSaleSticker::OnAppFocused(bool focused) {
  queueThose(focused ? static_cast<int>(ShowOptions::ResumeGame) : 0);
}

// What it offers may just have been taken.
void HUDSaleSticker::OnCommandExecuted(const ServerCommand& command) {
  if (displayedOffer_ && contains(displayedOffer_->commands, command.commandType())) QueueToastableOffers();
}

// --- one at a time

// While there is one that is always shown, they take turns without end.
void HUDSaleSticker::DisplayQueuedOffer() {
  const auto open = DetermineOffersToToast({toastQueue_.begin(), toastQueue_.end()});
  toastQueue_.assign(open.begin(), open.end());
  if (toastQueue_.empty()) return;
  const bool goesRound = std::ranges::any_of(toastQueue_, &Offer::showAlways);
  const Offer& next = *toastQueue_.front();
  toastQueue_.pop_front();
  if (goesRound) toastQueue_.push_back(&next);
  DisplayOffer(next);
}

void HUDSaleSticker::DisplayOffer(const Offer& offer) {
  const auto kind = std::ranges::find_if(kinds_, [&](const Kind& one) { return one.fits(offer); });
  if (kind == kinds_.end() || offer.isDefaultOffer()) return HideOffer();
  displayedOffer_ = &offer;
  kind_ = &*kind;
  hideAt_ = game().getTime();
  hideAt_.addTime(offer.toastDuration);
  titleLabel_->setText(VykLocalization::getString(kind->label, {{"{PERCENT}", percentText(offer)}}));
  timerLabel_->setText("");
  picture_->setSprite(kind->picture);
  object().require<TweenPosition>().playForward();
}

void HUDSaleSticker::HideOffer() {
  displayedOffer_ = nullptr;
  object().require<TweenPosition>().playBackward();
}

void HUDSaleSticker::OnFrame() {
  if (!displayedOffer_) return;
  const EventTimer window = displayedOffer_->PersonalValidTime();
  const bool isOver = DetermineOffersToToast({displayedOffer_}).empty();
  const bool staysAlone = displayedOffer_->showAlways && toastQueue_.size() == 1;
  if (isOver || (!staysAlone && game().getTime().isAfter(hideAt_))) return HideOffer();
  const auto* token = dynamic_cast<const TokenStatic*>(displayedOffer_->getRepresentativeEntity());
  if (token && !token->description.empty()) {
    timerLabel_->setText(VykLocalization::getString(token->description));
  } else if (window.end.isValid()) {
    timerLabel_->setText(Utils::FormatTimePXNFormat(window.secondsRemaining()));
  }
}

void HUDSaleSticker::OnClick() {
  if (!allowTouch || !displayedOffer_) return;
  switch (kind_->store) {
    case Kind::Store::shop:
      return runContextAction("ShowStore");
    case Kind::Store::starterPacks:
      return SpecialIAPMenuScript::open(offersFor(tuning().starterPackToken.Object()));
    case Kind::Store::bundlePacks:
      return SpecialIAPMenuScript::open(bundleOffers());
    case Kind::Store::currencies: {
      const auto& hud = UIManager::Instance()->hud;
      const bool areCoins = diamondBonus(*displayedOffer_) < coinBonus(*displayedOffer_);
      return areCoins ? hud->ShowCoinIAP() : hud->ShowDiamondIAP();
    }
    case Kind::Store::none:
      return;
  }
}

// --- CurrencySaleBanner

void CurrencySaleBanner::describe(TypeBuilder<CurrencySaleBanner>& type) {
  type.base<Component>();
  type.fields<&CurrencySaleBanner::isForDiamonds_>();
  type.needs<&CurrencySaleBanner::content_>();
}

void CurrencySaleBanner::OnStarted() {
  game().TokenDataUpdated.subscribe(this, &CurrencySaleBanner::UpdateBanner);
}

void CurrencySaleBanner::OnFrame() {
  if (engine().time() >= nextUpdate_) UpdateBanner();
}

void CurrencySaleBanner::OnDeactivated() {
  nextUpdate_ = 0;
  if (content_) content_->setActive(false);
}

void CurrencySaleBanner::UpdateBanner() {
  nextUpdate_ = engine().time() + 1;
  const auto* currency = findDefinition<EntityStatic>(isForDiamonds_ ? DiamondsID() : CoinsID());
  const auto isOnSale = [this](const PurchasableItem* item) {
    const auto purchase = IAPHandler::purchaseOf(*item);
    const Offer& offer = purchase->offer();
    return !offer.isDefaultOffer() && (isForDiamonds_ ? diamondBonus(offer) : coinBonus(offer)) > 0;
  };
  const auto& catalogue = StoreCatalogConfiguration::Instance();
  content_->setActive(currency && std::ranges::any_of(catalogue.getItems(currency->entityName), isOnSale));
}

}  // namespace quav
