#include "ui/core/permission_manager.h"

#include "base/log.h"
#include "foundation/singletons/per_engine.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

constexpr std::string_view allKeys[] = {PermissionManager::currencyKey,  PermissionManager::displayNameKey,
                                        PermissionManager::friendsKey,   PermissionManager::marketPlaceKey,
                                        PermissionManager::offerwallKey, PermissionManager::messagesKey,
                                        PermissionManager::skyshipKey};

}  // namespace

PermissionManager& PermissionManager::Instance() {
  static auto& instance = *new PerEngine<PermissionManager>;
  return *instance;
}

bool PermissionManager::hasPermission(std::string_view permissionName) {
  if (!MenuSurroundings::current().isChild()) return true;
  if (const bool* granted = permissions_.find(permissionName)) return *granted;
  Log::info("Permission does not exist");
  setDefault();
  return false;
}

void PermissionManager::setPermission(std::string_view permissionName, bool granted) {
  if (!permissions_.find(permissionName)) Log::error("Permission does not exist");
  if (!exist()) return;
  permissions_[std::string(permissionName)] = granted;
  MenuSurroundings::current().savePermissions();
}

void PermissionManager::whenPermitted(std::string_view permissionName, const std::string& noticeKey,
                                      std::function<void()> feature) {
  if (Instance().hasPermission(permissionName)) return feature();
  NotificationScript* notice = UIManager::Instance()->DisplayNotification(noticeKey);
  if (!notice) return;
  notice->NotificationDismissed.subscribe(
      notice, [name = std::string(permissionName), feature = std::move(feature)](NotificationScript&) {
        Instance().setPermission(name, true);
        feature();
      });
}

void PermissionManager::loadDataFromFile(const JsonObject& json) {
  permissions_.clear();
  for (const std::string_view key : allKeys) {
    const Value& stored = json.peek(key);
    permissions_[std::string(key)] = stored.kind() == Value::Kind::boolean && stored.boolean();
  }
}

JsonObject PermissionManager::toJson() const {
  Table table;
  for (const std::string_view key : allKeys) {
    const bool* granted = permissions_.find(key);
    table[std::string(key)] = granted && *granted;
  }
  return JsonObject(std::move(table));
}

void PermissionManager::setDefault() { loadDataFromFile(JsonObject(Table())); }

}  // namespace quav
