#include "ui/core/menu_interface.h"

#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "foundation/settings/project_settings.h"
#include "model/rules/mail/mailbox.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/already_logged_in_popup_script.h"
#include "ui/popups/notification_script.h"
#include "ui/popups/tapjoy_notification_script.h"

namespace quav {

bool MenuInterface::DisplayNotification(const std::string& text, const Dismissed& dismissed) {
  const auto manager = UIManager::Instance();
  NotificationScript* popup = manager ? manager->DisplayNotification(text) : nullptr;
  if (popup && dismissed) {
    popup->NotificationDismissed.subscribe(popup, [dismissed](NotificationScript&) { dismissed(); });
  }
  return popup != nullptr;
}

void MenuInterface::QueueMenu(const std::string& name) {
  if (const auto manager = UIManager::Instance()) manager->QueueMenu(name);
}

void MenuInterface::showInFront(const std::string& menu) {
  if (const auto manager = UIManager::Instance()) manager->PushMenu(menu, manager->frontPopupRoot.get());
}

void MenuInterface::closeAllMenus() {
  if (const auto manager = UIManager::Instance()) manager->PopAll();
}

bool MenuInterface::askToKickOtherDevice(const std::function<void(bool kick)>& answered) {
  constexpr std::string_view name = "menu_popup_already_logged", early = "menu_popup_login_already_logged";
  const auto manager = UIManager::Instance();
  if (!manager) return false;
  auto* question = manager->PushMenu<AlreadyLoggedInPopupScript>(manager->HasMenu(name) ? name : early,
                                                                 manager->frontPopupRoot.get());
  if (!question) return false;
  question->Init();
  question->OptionSubmission.subscribe(question, answered);
  return true;
}

namespace {

std::string storePage() { return ProjectSettings::GlobalSettings().getSetting("Store.page", ""); }

}  // namespace

bool MenuInterface::hasStorePage() const { return !storePage().empty(); }

void MenuInterface::openStorePage() {
  if (hasStorePage()) {
    Engine::current().platform().links().open(storePage());
  } else {
    DisplayNotification("STORE_PAGE_MISSING", {});
  }
}

void MenuInterface::showOfferWallRewards(const std::shared_ptr<Mailbox>& rewards) {
  const auto manager = UIManager::Instance();
  if (!manager || rewards->mail().empty()) return;
  SceneObject* notice = manager->QueueMenu("menu_popup_tapjoy_rewards");
  if (notice) notice->require<TapjoyNotificationScript>().mailbox = rewards;
}

void MenuInterface::showGained(const InventoryEntity& item) {
  HudPort::current().ItemsGained({{{std::make_shared<InventoryEntity>(item)}}});
}

void MenuInterface::showRemoved(const InventoryEntity& item) {
  HudPort::current().ItemRemoved({std::make_shared<InventoryEntity>(item)});
}

}  // namespace quav
