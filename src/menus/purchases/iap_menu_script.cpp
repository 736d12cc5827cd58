#include "menus/purchases/iap_menu_script.h"

#include <tuple>

#include "base/merge_sort.h"
#include "base/text.h"
#include "client/local/permission_manager.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "menus/purchases/buying_products.h"
#include "menus/purchases/iap_handler.h"
#include "menus/purchases/iap_purchase_entry.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/rules/roles.h"
#include "services/ads/ad_network_manager.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/permissions.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {
namespace {

const EntityStatic& currencyOf(bool coins) {
  return *findDefinition<EntityStatic>(coins ? CoinsID() : DiamondsID());
}

// Star Pearls first, of each currency what is on sale, then what costs less.
auto shopOrder(const SceneObject& object) {
  const auto& entry = object.require<IAPPurchaseEntry>();
  return std::tuple(entry.itemData->entity == CoinsID(), !entry.IsSaleWidgetVisible(),
                    entry.itemData->getPriceInCentsUSD());
}

}  // namespace

void IAPMenuScript::describe(TypeBuilder<IAPMenuScript>& type) {
  type.base<IAPMenu>();
  type.fields<&IAPMenuScript::currencyName_>();
  type.needs<&IAPMenuScript::message_, &IAPMenuScript::practiceNote_, &IAPMenuScript::grid_,
             &IAPMenuScript::shelf_, &IAPMenuScript::offerWall_, &IAPMenuScript::offerWallSprite_,
             &IAPMenuScript::iapPurchaseEntryTemplate_>();
  type.operation("OfferWallClicked", &IAPMenuScript::OfferWallClicked);
}

void IAPMenuScript::open(const EntityStatic& currency, const std::string& focusIAP, bool deepLinked) {
  const auto manager = UIManager::Instance();
  auto* menu = manager->FindActiveMenuOfType<IAPMenuScript>();
  if (!menu || menu->isClosing()) {
    manager->PopAll();
    menu = manager->PushMenu<IAPMenuScript>("menu_currency", manager->frontPopupRoot.get());
    if (!menu) return;
    menu->Init();
  }
  menu->DisplayIAPFor(currency, focusIAP, deepLinked);
}

void IAPMenuScript::DisplayIAPFor(const EntityStatic& currency, const std::string& focusIAP,
                                  bool deepLinked) {
  const StoreCatalogConfiguration& catalogue = StoreCatalogConfiguration::Instance();
  const IAPHandler& store = IAPHandler::Instance();
  opening_.stop();
  if (!store.IsInitialized()) opening_ = startRoutine(showOnceOpen(currency, focusIAP, deepLinked));
  grid_->clear();
  for (const bool coins : {false, true}) {
    for (const PurchasableItem* item : catalogue.getItems(currencyOf(coins).entityName)) {
      if (!store.IsInitialized() || !item->goods() || item->amount < 1) continue;
      auto& entry = iapPurchaseEntryTemplate_->copy(scene(), &grid_->object()).require<IAPPurchaseEntry>();
      entry.Init(*item);
      entry.IAPPurchaseAttempt.subscribe(this, [this, deepLinked](const PurchasableItem& wanted) {
        startRoutine(buyForMoney(wanted, nullptr, deepLinked));
      });
    }
  }
  grid_->comparison = comparedBy(shopOrder);
  grid_->reposition();
  message_->object().setActive(grid_->children().empty());
  practiceNote_->object().setActive(store.isPractice());

  const bool areCoins = currency.databaseId == CoinsID();
  shelf_->resetPosition();
  shelf_->moved.unsubscribeAll(this);
  shelf_->moved.subscribe(this, [this] { showPart(shelf_->scrolled().x >= 0.5f); });
  showPart(areCoins);
  const SceneObject* focus = nullptr;
  for (SceneObject* entry : grid_->children()) {
    const PurchasableItem& item = *entry->require<IAPPurchaseEntry>().itemData;
    if (item.Id == focusIAP) {
      scrollTo(*entry);
      engine().tweens().shake(scaleOf(*entry), {.strength = Vec3(0.25f)}, {.duration = 0.75});
      return;
    }
    if (areCoins && !focus && item.entity == CoinsID()) focus = entry;
  }
  if (focus) scrollTo(*focus);
}

Routine<> IAPMenuScript::showOnceOpen(const EntityStatic& currency, std::string focusIAP, bool deepLinked) {
  co_await until([] { return IAPHandler::Instance().IsInitialized(); });
  opening_ = {};  // it is this one
  DisplayIAPFor(currency, focusIAP, deepLinked);
}

void IAPMenuScript::scrollTo(const SceneObject& entry) {
  const float first = grid_->children().front()->transform().position().x;
  shelf_->moveBy({first - entry.transform().position().x, 0});
  shelf_->restrictWithinBounds();
}

void IAPMenuScript::showPart(bool coins) {
  const EntityStatic& currency = currencyOf(coins);
  currencyName_->setText(toUpper(nameOf(currency)));
  ApplyProperties(currency.fontProperties, *currencyName_);
  placement_ = coins ? "offerwall_coins" : "offerwall_diamonds";
  offerWall_->setActive(AdNetworkManager::ads().has(placement_));
  showPicture(*offerWallSprite_, currency.IconRef);
}

void IAPMenuScript::OfferWallClicked() {
  whenPermitted(PermissionManager::offerwallKey, "PERMISSION_OFFERS", [self = Ref(this)] {
    if (self) MenuSurroundings::current().showAd(self->placement_);
  });
}

}  // namespace quav
