#include "menus/purchases/buying_products.h"

#include "client/local/permission_manager.h"
#include "commands/purchases/purchases.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "menus/purchases/iap_handler.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "ui/actions/player_action.h"
#include "ui/core/permissions.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

void whenMoneyPermitted(std::function<void()> feature) {
  if (IAPHandler::Instance().isPractice()) return feature();
  whenPermitted(PermissionManager::currencyKey, "PERMISSION_IAP", std::move(feature));
}

Routine<> buyForMoney(const PurchasableItem& item, const Offer* offer, bool deepLinked) {
  const IAPHandler& store = IAPHandler::Instance();
  if (const std::int64_t seconds = store.secondsToWait(item); seconds > 0) {
    const std::string text =
        VykLocalization::getString("PRACTICE_SHOP_WAIT", {{"{TIME}", Utils::FormatTimePXNFormat(seconds)}});
    co_return co_await notify(text);
  }
  if (store.isPractice()) {
    const std::string question = VykLocalization::getString(
        "PRACTICE_SHOP_BUY", {{"{NAME}", VykLocalization::getString(item.name())}});
    if (!co_await confirm(question)) co_return;
  }
  const auto purchase = IAPHandler::purchaseOf(item, offer, deepLinked);
  act(purchase, {.promised = purchase, .showsGains = false});  // the goods come by mail
}

void showPrice(const PurchasableItem& item, SpriteWidget& button, Label& price) {
  const IAPHandler& store = IAPHandler::Instance();
  const std::int64_t seconds = store.secondsToWait(item);
  button.setColor(seconds > 0 ? Color{0.72f, 0.72f, 0.78f, 1} : Color());
  price.setText(seconds > 0 ? Utils::FormatTimePXNFormat(seconds) : store.priceOf(item));
}

}  // namespace quav
