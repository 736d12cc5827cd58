#pragma once

#include <map>
#include <string>

#include "base/ref.h"

namespace quav {

class NotificationIcon;
class ObjectProgressBar;
class UIGameEntity;

// What floats over the views of an island: for each of them one icon and one progress bar at most, of which
// the first stays.
class WorldOverlay {
 public:
  void RegisterNotificationIcon(const UIGameEntity& view, NotificationIcon& icon);
  void DeregisterNotificationIcon(const UIGameEntity& view);
  NotificationIcon* GetNotificationIconForEntity(const UIGameEntity& view) const;

  void RegisterProgressBar(const UIGameEntity& view, ObjectProgressBar& bar);
  void DeregisterProgressBar(const UIGameEntity& view);
  ObjectProgressBar* GetProgressBar(const UIGameEntity& view) const;

  void setOrder(const UIGameEntity& view, int order);  // that of the view itself
  // The reason is the menu that opens; a bar may stay for its own.
  void fade(bool visible, const std::string& reason);
  void ClearAttachedEntities();

 private:
  using View = Ref<const UIGameEntity>;
  bool isVisible_ = true;  // icons that come meanwhile wait as well
  std::map<View, Ref<NotificationIcon>> notificationIcons_;
  std::map<View, Ref<ObjectProgressBar>> progressBars_;
};

}  // namespace quav
