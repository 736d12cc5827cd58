#pragma once

#include <cstdint>
#include <string>

namespace quav {

// Notifications that the desktop shows at a time, whether or not the program still runs by then. Where there
// is no systemd, or nobody who shows them, nothing happens.

void notifyAt(int id, std::int64_t millis, const std::string& text);  // since 1970 in UTC
void forgetNotifications();                                           // all that are still to come

}  // namespace quav
