#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

#include "base/event.h"

namespace quav {

enum class LogKind { log, warning, error, assertion, exception };

struct LogRecord {
  LogKind kind;
  std::string text;
};

// The process's one log. Lines go to the standard error stream and to everybody who listens. Any thread may
// write, but `onLog` is only raised on the main thread: what others wrote waits there for the next chance.
class Log {
 public:
  static void write(LogKind kind, std::string text);

  template <class... Args>
  static void info(fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::log, fmt::format(format, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void warning(fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::warning, fmt::format(format, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void error(fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::error, fmt::format(format, std::forward<Args>(args)...));
  }
  // Writes the exception that is being handled, so call it inside a catch block.
  static void currentException(std::string_view where);

  static Event<const LogRecord&>& onLog();
  // For the main thread: tells the listeners of what other threads wrote.
  static void tellWaiting();
  // Off in tests and tools that only want the listeners.
  static void setPrinted(bool printed);
};

}  // namespace quav
