#include "menus/purchases/iap_purchase_entry.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/purchases/purchases.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/purchases/buying_products.h"
#include "menus/purchases/iap_handler.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

// How long the sale goes on, or what its token says of that.
std::string timeText(const Offer& offer) {
  const auto* token = dynamic_cast<const TokenStatic*>(offer.getRepresentativeEntity());
  if (token && !token->description.empty()) return VykLocalization::getString(token->description);
  const EventTimer window = offer.PersonalValidTime();
  return window.end.isValid() ? window.TimeLeft() : "";
}

}  // namespace

void IAPPurchaseEntry::describe(TypeBuilder<IAPPurchaseEntry>& type) {
  type.base<Component>();
  type.needs<&IAPPurchaseEntry::itemName_, &IAPPurchaseEntry::currencyAmount_,
             &IAPPurchaseEntry::currencyAmountOriginal_, &IAPPurchaseEntry::costLabel_,
             &IAPPurchaseEntry::saleText_, &IAPPurchaseEntry::saleTime_,
             &IAPPurchaseEntry::currencyPackSprite_, &IAPPurchaseEntry::currencySprite_,
             &IAPPurchaseEntry::saleWidget_, &IAPPurchaseEntry::buy_>();
  type.operation("clicked", &IAPPurchaseEntry::clicked);
}

void IAPPurchaseEntry::Init(const PurchasableItem& item) {
  itemData = &item;
  object().setName(item.name());
  itemName_->setText(VykLocalization::getString(item.name()));
  showPicture(*currencyPackSprite_, item.display);
  if (const EntityStatic* currency = item.goods()->entity) showPicture(*currencySprite_, currency->IconRef);
  Refresh();
}

bool IAPPurchaseEntry::IsSaleWidgetVisible() const { return saleWidget_->activeSelf(); }

void IAPPurchaseEntry::OnFrame() {
  if (itemData && engine().time() >= nextRefresh_) Refresh();
}

void IAPPurchaseEntry::Refresh() {
  nextRefresh_ = engine().time() + 0.5;
  const auto purchase = IAPHandler::purchaseOf(*itemData);
  const InventoryEntityList goods = purchase->reward(*GameServerState::Instance().activePlayer);
  const std::int64_t usual = itemData->amount, amount = goods.empty() ? usual : goods.front()->count;
  currencyAmount_->setText(groupedNumber(amount));
  const bool isOnSale = amount > usual;
  saleWidget_->setActive(isOnSale);
  currencyAmountOriginal_->object().setActive(isOnSale);
  if (isOnSale) {
    currencyAmountOriginal_->setText("[s]" + groupedNumber(usual) + "[/s]");
    saleText_->setText(VykLocalization::getString(
        "LABEL_SALE_PERCENT_MORE", {{"{BONUS_PERCENT}", std::to_string((amount - usual) * 100 / usual)}}));
    saleTime_->setText(timeText(purchase->offer()));
  }
  showPrice(*itemData, *buy_, *costLabel_);
}

}  // namespace quav
