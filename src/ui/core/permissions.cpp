#include "ui/core/permissions.h"

#include "client/local/permission_manager.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/notification_script.h"

namespace quav {

void whenPermitted(std::string_view permissionName, const std::string& noticeKey,
                   std::function<void()> feature) {
  if (PermissionManager::Instance().hasPermission(permissionName)) return feature();
  const auto manager = UIManager::Instance();
  NotificationScript* notice = manager ? manager->DisplayNotification(noticeKey) : nullptr;
  if (!notice) return;
  notice->NotificationDismissed.subscribe(
      notice, [name = std::string(permissionName), feature = std::move(feature)](NotificationScript& notice) {
        if (!notice.wasRead()) return;
        PermissionManager::Instance().setPermission(name, true);
        feature();
      });
}

}  // namespace quav
