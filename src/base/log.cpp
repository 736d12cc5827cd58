#include "base/log.h"

#include <atomic>
#include <cstdio>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace quav {
namespace {

std::atomic<bool> printed = true, verbose = false;
const std::thread::id mainThread = std::this_thread::get_id();

struct Waiting {
  std::mutex mutex;
  std::vector<LogRecord> records;
};
Waiting& waiting() {
  static auto* waiting = new Waiting;  // outlives whatever logs at the very end
  return *waiting;
}

const char* label(LogKind kind) {
  switch (kind) {
    case LogKind::log:
      return "";
    case LogKind::warning:
      return "warning: ";
    case LogKind::error:
      return "error: ";
    case LogKind::assertion:
      return "assertion: ";
    case LogKind::exception:
      return "exception: ";
  }
  return "";
}

}  // namespace

Event<const LogRecord&>& Log::onLog() {
  static auto* event = new Event<const LogRecord&>;
  return *event;
}

void Log::setPrinted(bool on) { printed = on; }

void Log::setVerbose(bool on) { verbose = on; }

void Log::write(LogKind kind, std::string text, bool isRoutine) {
  LogRecord record{kind, std::move(text)};
  if (printed && (verbose || !isRoutine)) {
    // What cannot be printed, as on a full disk, must not stop who tells of it.
    const std::string line = fmt::format("{}{}\n", label(kind), record.text);
    std::fwrite(line.data(), 1, line.size(), stderr);
  }
  if (std::this_thread::get_id() == mainThread) {
    tellWaiting();
    return onLog()(record);
  }
  Waiting& others = waiting();
  const std::scoped_lock lock(others.mutex);
  others.records.push_back(std::move(record));
}

void Log::tellWaiting() {
  std::vector<LogRecord> records;
  {
    Waiting& others = waiting();
    const std::scoped_lock lock(others.mutex);
    records.swap(others.records);
  }
  for (const LogRecord& record : records) onLog()(record);
}

void Log::currentException(std::string_view where) {
  try {
    throw;
  } catch (const std::exception& error) {
    write(LogKind::exception, fmt::format("{}: {}", where, error.what()));
  } catch (...) {
    write(LogKind::exception, fmt::format("{}: an unknown exception", where));
  }
}

}  // namespace quav
