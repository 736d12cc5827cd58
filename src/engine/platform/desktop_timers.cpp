#include "engine/platform/desktop_timers.h"

#include <fmt/chrono.h>

#include <ctime>

#include "engine/platform/programs.h"

namespace quav {

void notifyAt(int id, std::int64_t millis, const std::string& text) {
  const std::tm time = fmt::gmtime(static_cast<std::time_t>(millis / 1000));
  runQuietly({"systemd-run", "--user", "--collect", fmt::format("--unit=quav-notification-{}", id),
              fmt::format("--on-calendar={:%Y-%m-%d %H:%M:%S} UTC", time), "--timer-property=AccuracySec=1s",
              "notify-send", "--app-name=Quav", "--", text});
}

void forgetNotifications() { runQuietly({"systemctl", "--user", "stop", "quav-notification-*.timer"}); }

}  // namespace quav
