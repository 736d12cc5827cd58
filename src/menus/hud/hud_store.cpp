#include <string>

#include "client/game_server_state.h"
#include "engine/ui/button.h"
#include "menus/hud/hud_sale_sticker.h"
#include "menus/hud/hud_script.h"
#include "menus/purchases/buying_products.h"
#include "menus/purchases/iap_handler.h"
#include "menus/purchases/iap_menu_script.h"
#include "model/rules/roles.h"
#include "services/vyk_social.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/notification_script.h"

namespace quav {

void HUDScript::ShowCoinIAP() {
  if (const auto* coins = findDefinition<EntityStatic>(CoinsID())) ShowStoreFor(*coins);
}
void HUDScript::ShowDiamondIAP() {
  if (const auto* diamonds = findDefinition<EntityStatic>(DiamondsID())) ShowStoreFor(*diamonds);
}

void HUDScript::ShowStoreFor(const EntityStatic& currency, const std::string& linkedIAP) {
  whenMoneyPermitted([self = Ref(this), &currency, linkedIAP] {
    const char* source = linkedIAP.empty() ? "hud_show_coins" : "deep_link";
    GameServerState::Instance().SendMetricEvent("menu_button", {{"source", source}});
    if (self) self->ShowIAPStatic(currency, linkedIAP);
  });
}

void HUDScript::ShowIAPStatic(const EntityStatic& currency, const std::string& linkedIAP) {
  const auto manager = UIManager::Instance();
  const bool isFirst = !IAPHandler::Instance().isPractice() && VykSocial::takeIAPWarning();
  NotificationScript* warning = isFirst ? manager->DisplayNotification("MSG_IAP_WARNING_ANDROID") : nullptr;
  if (!warning) return IAPMenuScript::open(currency, linkedIAP, !linkedIAP.empty());
  warning->NotificationDismissed.subscribe(
      this, [this, &currency, linkedIAP](NotificationScript&) { ShowIAPStatic(currency, linkedIAP); });
}

void HUDScript::SetIAPEnabled(bool enabled) {
  for (const Ref<Button>& button : purchaseButtons_) button->setUsable(enabled);
  for (const Ref<CurrencySaleBanner>& banner : saleBanners_) banner->setEnabled(enabled);
}

}  // namespace quav
