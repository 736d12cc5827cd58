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

// The process's one log. Every line goes to everybody who listens; to the standard error stream go those that
// tell of something unusual, and the others only on request. Any thread may write, but `onLog` is only raised
// on the main thread: what others wrote waits there for the next chance.
class Log {
 public:
  static void write(LogKind kind, std::string text) { write(kind, std::move(text), kind == LogKind::log); }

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
  // A warning by its kind, though a healthy game writes it all the time.
  template <class... Args>
  static void routineWarning(fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::warning, fmt::format(format, std::forward<Args>(args)...), true);
  }
  // Writes the exception that is being handled, so call it inside a catch block.
  static void currentException(std::string_view where);

  static Event<const LogRecord&>& onLog();
  // For the main thread: tells the listeners of what other threads wrote.
  static void tellWaiting();
  // Off in tests and tools that only want the listeners.
  static void setPrinted(bool printed);
  // Prints what is routine, too.
  static void setVerbose(bool verbose);

 private:
  static void write(LogKind kind, std::string text, bool isRoutine);
};

}  // namespace quav
