#include "client/local/session_metrics.h"

#include "base/log.h"
#include "model/player/player_state.h"
#include "model/ports/metrics_port.h"

namespace quav {
namespace {

constexpr std::int64_t pauseTimeThreshold = 30'000;  // the longest pause within a session

}  // namespace

void SessionMetrics::fromJson(const JsonObject& json) {
  JsonKeys keys(json, 0);
  keys.key("session_start", sessionStart, sessionStart);
  keys.key("last_tick", sessionEnd, sessionEnd);
  keys.key("time_between", timeBetweenSessions, timeBetweenSessions);
  keys.key("total_logins_10", ahead_.logins10, ahead_.logins10);
  keys.key("total_logins_30", ahead_.logins30, ahead_.logins30);
  keys.key("total_logins_100", ahead_.logins100, ahead_.logins100);
  keys.key("login_day_7", ahead_.day7, ahead_.day7);
}

JsonObject SessionMetrics::toJson(ServerTime now) const {
  return JsonObjectBuilder()
      .add("session_start", sessionStart.getLong())
      .add("last_tick", now.getLong())
      .add("time_between", timeBetweenSessions)
      .add("total_logins_10", ahead_.logins10)
      .add("total_logins_30", ahead_.logins30)
      .add("total_logins_100", ahead_.logins100)
      .add("login_day_7", ahead_.day7)
      .build();
}

void SessionMetrics::tick(const PlayerState& player, ServerTime now) {
  const std::int64_t pause = sessionEnd.elapsedTime(now);
  const bool isNewSession = sessionEnd.isValid() && pause > pauseTimeThreshold;
  if (isNewSession) {
    Log::info("new session");
    timeBetweenSessions = pause;
    sendSessionEvent(player, now);
    sessionStart = now;
  }
  sessionEnd = now;
  if (isNewSession) Changed();
}

void SessionMetrics::tellMilestones(std::int32_t logins, ServerTime dateCreated, ServerTime now) {
  const auto tell = [](bool& isAhead, const char* event) {
    if (std::exchange(isAhead, false)) MetricsPort::current().LogEvent(event, {});
  };
  if (logins >= 100) {
    tell(ahead_.logins100, "login_100");
  } else if (logins >= 30) {
    tell(ahead_.logins30, "login_30");
  } else if (logins >= 10) {
    tell(ahead_.logins10, "login_10");
  }
  if (dateCreated.isValid() && dateCreated.elapsedTime(now) >= millisPerWeek)
    tell(ahead_.day7, "login_day_7");
}

void SessionMetrics::sendSessionEvent(const PlayerState& player, ServerTime now) const {
  const PlayerInfo& info = player.info;
  MetricsPort::current().LogEvent("session_finished",
                                  {{"session_start", std::to_string(sessionStart.getLong())},
                                   {"session_length", std::to_string(sessionStart.elapsedTime(sessionEnd))},
                                   {"between_sessions_length", std::to_string(timeBetweenSessions)},
                                   {"vyk_id", info.userGameId},
                                   {"user_game_id", info.userGameId},
                                   {"level", std::to_string(player.info.level)},
                                   {"active_time", std::to_string(player.activeTime)},
                                   {"date_created", std::to_string(info.dateCreated.getLong())},
                                   {"when", std::to_string(now.getLong())}});
}

}  // namespace quav
