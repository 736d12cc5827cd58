#include "engine/platform/notifications.h"

#include <algorithm>

#include "base/clock.h"
#include "engine/platform/desktop_timers.h"

namespace quav {

void Notifications::playerLeaves() const {
  if (!hasDesktop_ || permission_ == Permission::denied) return;
  for (const Notification& one : scheduled_) {
    if (one.due > clock_.calendarMillis()) notifyAt(one.id, one.due, one.title);
  }
}

void Notifications::playerReturns() const {
  if (hasDesktop_) forgetNotifications();
}

void Notifications::addChannel(Channel channel) {
  std::erase_if(channels_, [&](const Channel& other) { return other.id == channel.id; });
  channels_.push_back(std::move(channel));
}

void Notifications::requestPermission() {
  desk_.note("notifications.requestPermission");
  permission_ = Permission::pending;
  const auto [isGranted, delivery] = permissions.take(true);
  desk_.answer([this, isGranted] { permission_ = isGranted ? Permission::granted : Permission::denied; },
               delivery);
}

int Notifications::schedule(Notification notification) {
  notification.id = ++lastId_;
  scheduled_.push_back(std::move(notification));
  return lastId_;
}

void Notifications::cancel(int id) {
  const auto isIt = [id](const Notification& notification) { return notification.id == id; };
  std::erase_if(scheduled_, isIt);
  std::erase_if(shown_, isIt);
}

void Notifications::registerRemote() {
  desk_.note("notifications.registerRemote");
  const auto [token, delivery] = tokens.take("local");
  desk_.answer(
      [this, token, registration = ++registration_] {
        if (registration == registration_) remoteToken_ = token;
      },
      delivery);
}

void Notifications::unregisterRemote() {
  desk_.note("notifications.unregisterRemote");
  ++registration_;
  remoteToken_.clear();
}

void Notifications::step() {
  const auto isDue = [now = clock_.calendarMillis()](const Notification& one) { return one.due <= now; };
  for (const Notification& one : scheduled_) {
    if (isDue(one) && !one.isHiddenInGame) shown_.push_back(one);
  }
  std::erase_if(scheduled_, isDue);
}

}  // namespace quav
