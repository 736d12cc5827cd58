#include "base/log.h"

#include <atomic>
#include <cstdio>
#include <exception>
#include <mutex>

namespace quav {
namespace {

std::atomic<bool> printed = true;

const char* label(LogKind kind) {
  switch (kind) {
    case LogKind::log: return "";
    case LogKind::warning: return "warning: ";
    case LogKind::error: return "error: ";
    case LogKind::assertion: return "assertion: ";
    case LogKind::exception: return "exception: ";
  }
  return "";
}

}  // namespace

Event<const LogRecord&>& Log::onLog() {
  static auto* event = new Event<const LogRecord&>;  // outlives whatever logs at the very end
  return *event;
}

void Log::setPrinted(bool on) { printed = on; }

void Log::write(LogKind kind, std::string text) {
  static std::recursive_mutex mutex;  // a listener may log
  const std::scoped_lock lock(mutex);
  const LogRecord record{kind, std::move(text)};
  if (printed) fmt::print(stderr, "{}{}\n", label(kind), record.text);
  onLog()(record);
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
