#include "ui/core/menu_interface.h"

#include "ui/core/ui_manager.h"
#include "ui/hud/hud_script.h"
#include "ui/popups/notification_script.h"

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

void MenuInterface::showGained(const InventoryEntity& item) {
  const auto manager = UIManager::Instance();
  if (manager && manager->hud) manager->hud->ItemGained(nullptr, {std::make_shared<InventoryEntity>(item)});
}

void MenuInterface::showRemoved(const InventoryEntity& item) {
  const auto manager = UIManager::Instance();
  if (manager && manager->hud) manager->hud->ItemRemoved({std::make_shared<InventoryEntity>(item)});
}

}  // namespace quav
