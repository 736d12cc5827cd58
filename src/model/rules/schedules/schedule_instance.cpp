#include "model/rules/schedules/schedule_instance.h"

#include <algorithm>

#include "model/game/game_server_state_base.h"

namespace quav {
namespace {

ServerTime now() { return GameServerStateBase::Instance().getTime(); }

template <class Condition>
const EventTimer* firstWindow(const std::vector<EventTimer>& windows, Condition fits) {
  const auto found = std::ranges::find_if(windows, fits);
  return found == windows.end() ? nullptr : &*found;
}

}  // namespace

void ScheduleInstance::jsonKeys(JsonKeys& json) {
  json.key("id", id);
  json.key("schedule_id", schedule_id);
  json.key("client_version", client_version);
  json.key("start_time", start_time);
  json.key("name", name);
  json.key("type", type);
  json.key("event_start_times", eventStartTimes);
}

const EventTimer* ScheduleInstance::openWindow() const {
  return firstWindow(eventStartTimes, [](const EventTimer& window) { return window.isActiveAt(now()); });
}

bool ScheduleInstance::isActive() const { return openWindow(); }
bool ScheduleInstance::isActiveAt(ServerTime when) const {
  return firstWindow(eventStartTimes, [when](const EventTimer& window) { return window.isActiveAt(when); });
}

std::int64_t ScheduleInstance::timeRemaining() const {
  const EventTimer* window = openWindow();
  return window ? window->secondsRemaining() : 0;
}

std::int64_t ScheduleInstance::TimeUntilOpen() const {
  const ServerTime next = NextStartTime();
  return next.isValid() ? now().elapsedSeconds(next) : 0;
}

ServerTime ScheduleInstance::NextStartTime() const {
  const EventTimer* window =
      firstWindow(eventStartTimes, [](const EventTimer& one) { return one.start.isAfter(now()); });
  return window ? window->start : ServerTime();
}

ServerTime ScheduleInstance::CurrentStartTime() const {
  const EventTimer* window = firstWindow(eventStartTimes, [](const EventTimer& one) {
    return now().isAfter(one.start) && one.end.isAfter(now());
  });
  return window ? window->start : ServerTime();
}

std::string ScheduleInstance::timeToExpiry() const {
  const EventTimer* window = openWindow();
  return window ? window->TimespanToExpiry() : "EXPIRED";
}

}  // namespace quav
