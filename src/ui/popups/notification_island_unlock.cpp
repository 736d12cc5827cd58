#include "ui/popups/notification_island_unlock.h"

#include "engine/scene/template.h"

namespace quav {

void NotificationIslandUnlock::describe(TypeBuilder<NotificationIslandUnlock>& type) {
  type.base<NotificationScript>();
  type.fields<&NotificationIslandUnlock::lookup_>();
}

void NotificationIslandUnlock::SetBackground(FogOwner owner) {
  const Ref<SceneObject>* background = owner == FogOwner::None ? nullptr : lookup_.find(owner);
  if (!background || !*background) return PopQuietly();
  (*background)->setActive(true);
}

}  // namespace quav
