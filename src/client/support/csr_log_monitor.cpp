#include "client/support/csr_log_monitor.h"

#include <deque>

#include "base/clock.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "model/json_keys.h"

namespace quav {
namespace {

constexpr std::size_t MAX_LOGS = 100, mostTimes = 100;

// What was logged, how often in a row, and when: the last times of many.
struct Line {
  LogRecord record;
  std::int32_t count = 0;
  std::deque<std::int64_t> times{};
};

std::deque<Line>& lines() {
  static auto& kept = *new std::deque<Line>;
  return kept;
}

const char* nameOf(LogKind kind) {
  switch (kind) {
    case LogKind::log:
      return "Log";
    case LogKind::warning:
      return "Warning";
    case LogKind::error:
      return "Error";
    case LogKind::assertion:
      return "Assert";
    case LogKind::exception:
      return "Exception";
  }
  return "";
}

void report(const LogRecord& record, std::int64_t now) {
  static bool isReporting = false;
  if (isReporting || !GameServerState::InstanceExists()) return;
  isReporting = true;  // what fails in here must not report itself
  GameServerState::Instance().SendMetricEvent(
      "client_exception", {{"time", std::to_string(now)}, {"condition", record.text}, {"stack", ""}});
  isReporting = false;
}

void keep(const LogRecord& record) {
  const std::int64_t now = SystemClock().calendarMillis();
  if (record.kind == LogKind::exception) report(record, now);
  const bool isRepeated = !lines().empty() && lines().back().record.kind == record.kind &&
                          lines().back().record.text == record.text;
  if (!isRepeated) lines().push_back({record});
  Line& line = lines().back();
  ++line.count;
  line.times.push_back(now);
  if (line.times.size() > mostTimes) line.times.pop_front();
  if (lines().size() > MAX_LOGS) lines().pop_front();
}

}  // namespace

void CSRLogMonitor::Initialize() {
  Log::onLog().unsubscribe(&keep);
  Log::onLog().subscribe(&keep);
}

JsonObject CSRLogMonitor::toJson() {
  JsonArrayBuilder logs;
  for (const auto& [record, count, times] : lines()) {
    logs.add(JsonObjectBuilder()
                 .add("type", nameOf(record.kind))
                 .add("condition", record.text)
                 .add("stack", "")
                 .add("count", count)
                 .add("time", asJson(std::vector(times.begin(), times.end()))));
  }
  return JsonObjectBuilder().add("logs", logs).build();
}

}  // namespace quav
