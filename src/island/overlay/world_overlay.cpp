#include "island/overlay/world_overlay.h"

#include <utility>

#include "engine/scene/scene_object.h"
#include "island/entities/ui_game_entity.h"
#include "island/overlay/notification_icon.h"
#include "island/overlay/object_progress_bar.h"

namespace quav {
namespace {

template <class Attached>
using ByView = std::map<Ref<const UIGameEntity>, Ref<Attached>>;

template <class Attached>
void add(ByView<Attached>& all, const UIGameEntity& view, Attached& attached) {
  Ref<Attached>& known = all[view];
  if (!known) known = attached;
}

template <class Attached>
Attached* find(const ByView<Attached>& all, const UIGameEntity& view) {
  const auto found = all.find(view);
  return found == all.end() ? nullptr : found->second.get();
}

template <class Attached>
void destroyAll(ByView<Attached>& all) {
  for (const auto& [view, attached] : std::exchange(all, {})) {
    if (attached) attached->object().destroy();
  }
}

}  // namespace

void WorldOverlay::RegisterNotificationIcon(const UIGameEntity& view, NotificationIcon& icon) {
  add(notificationIcons_, view, icon);
  if (!isVisible_) icon.FadeOut();
}
void WorldOverlay::DeregisterNotificationIcon(const UIGameEntity& view) { notificationIcons_.erase(view); }
NotificationIcon* WorldOverlay::GetNotificationIconForEntity(const UIGameEntity& view) const {
  return find(notificationIcons_, view);
}

void WorldOverlay::RegisterProgressBar(const UIGameEntity& view, ObjectProgressBar& bar) {
  add(progressBars_, view, bar);
}
void WorldOverlay::DeregisterProgressBar(const UIGameEntity& view) { progressBars_.erase(view); }
ObjectProgressBar* WorldOverlay::GetProgressBar(const UIGameEntity& view) const {
  return find(progressBars_, view);
}

void WorldOverlay::setOrder(const UIGameEntity& view, int order) {
  constexpr int iconAbove = 30, barAbove = 1;
  if (NotificationIcon* icon = GetNotificationIconForEntity(view)) icon->SetOrder(order + iconAbove);
  if (ObjectProgressBar* bar = GetProgressBar(view)) bar->setOrderInLayer(order + barAbove);
}

void WorldOverlay::fade(bool visible, const std::string& reason) {
  isVisible_ = visible;
  for (const auto& [view, icon] : notificationIcons_) {
    if (icon) visible ? icon->FadeIn() : icon->FadeOut();
  }
  for (const auto& [view, bar] : progressBars_) {
    if (bar) visible ? bar->FadeIn() : bar->FadeOut(reason);
  }
}

void WorldOverlay::ClearAttachedEntities() {
  destroyAll(progressBars_);
  destroyAll(notificationIcons_);
}

}  // namespace quav
