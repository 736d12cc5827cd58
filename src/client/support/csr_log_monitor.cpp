#include "client/support/csr_log_monitor.h"

#include <deque>

#include "base/clock.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "model/json_keys.h"

namespace quav {
namespace {

constexpr std::size_t MAX_LOGS = 100;

// What was logged, with a time for each time that it came in a row.
struct Line {
  LogRecord record;
  std::vector<std::int64_t> times;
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
  if (!isRepeated) lines().push_back({record, {}});
  lines().back().times.push_back(now);
  if (lines().size() > MAX_LOGS) lines().pop_front();
}

}  // namespace

void CSRLogMonitor::Initialize() {
  Log::onLog().unsubscribe(&keep);
  Log::onLog().subscribe(&keep);
}

JsonObject CSRLogMonitor::toJson() {
  JsonArrayBuilder logs;
  for (const auto& [record, times] : lines()) {
    logs.add(JsonObjectBuilder()
                 .add("type", nameOf(record.kind))
                 .add("condition", record.text)
                 .add("stack", "")
                 .add("count", static_cast<std::int32_t>(times.size()))
                 .add("time", asJson(times)));
  }
  return JsonObjectBuilder().add("logs", logs).build();
}

}  // namespace quav
