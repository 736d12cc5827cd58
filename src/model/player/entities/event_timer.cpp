#include "model/player/entities/event_timer.h"

#include <fmt/format.h>

#include <algorithm>

#include "localization/vyk_localization.h"
#include "model/game/game_server_state_base.h"

namespace quav {
namespace {

constexpr std::int64_t day = 86400;

std::string inWords(const char* text, std::int64_t seconds) {
  return VykLocalization::getString(text, {{"{DAYS}", std::to_string(seconds / day)},
                                           {"{HOURS}", std::to_string(seconds / 3600 % 24)},
                                           {"{MINUTES}", std::to_string(seconds / 60 % 60)},
                                           {"{SECONDS}", std::to_string(seconds % 60)}});
}

}  // namespace

bool EventTimer::hasStartedBy(ServerTime when) const {
  return when.isValid() && (!start.isValid() || start.elapsedTime(when) >= 0);
}

bool EventTimer::isActiveAt(ServerTime when, std::int32_t grace) const {
  return hasStartedBy(when) && (!end.isValid() || end.elapsedTime(when) <= grace);
}

bool EventTimer::hasExpired(ServerTime when, std::int32_t grace) const {
  return hasStartedBy(when) && end.isValid() && end.elapsedTime(when) > grace;
}

std::int64_t EventTimer::secondsRemaining() const {
  return GameServerStateBase::Instance().getTime().elapsedSeconds(end);
}

std::string EventTimer::TimespanToExpiry() const {
  if (!end.isValid()) return "";
  const std::int64_t seconds = secondsRemaining();
  const std::int64_t days = seconds / day, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (days >= 1) return inWords("LABEL_SALE_TIME_REMAINING_DAYS", seconds);
  const std::string passedDays = days < 0 ? fmt::format("{}.", -days) : "";
  return fmt::format("{}{}{:02}:{:02}:{:02}", seconds < 0 ? "-" : "", passedDays, std::abs(hours),
                     std::abs(minutes), std::abs(seconds % 60));
}

std::string EventTimer::TimeLeft() const {
  const std::int64_t seconds = std::max<std::int64_t>(secondsRemaining(), 0);
  return inWords(seconds < day ? "LABEL_SALE_TIME_REMAINING_HOURS" : "LABEL_SALE_TIME_REMAINING_DAYS",
                 seconds);
}

}  // namespace quav
