#include "engine/platform/desktop_timers.h"

#include <fcntl.h>
#include <fmt/chrono.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <vector>

extern char** environ;

namespace quav {
namespace {

// Finds the program as a shell does, but nothing in the words means anything to one.
void runQuietly(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (const int output : {1, 2}) {
    posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
  }
  pid_t child = 0;
  const bool runs = posix_spawnp(&child, arguments[0], &files, nullptr, arguments.data(), environ) == 0;
  posix_spawn_file_actions_destroy(&files);
  if (runs) waitpid(child, nullptr, 0);
}

}  // namespace

void notifyAt(int id, std::int64_t millis, const std::string& text) {
  const std::chrono::sys_seconds time{std::chrono::seconds(millis / 1000)};
  runQuietly({"systemd-run", "--user", "--collect", fmt::format("--unit=quav-notification-{}", id),
              fmt::format("--on-calendar={:%Y-%m-%d %H:%M:%S} UTC", time), "--timer-property=AccuracySec=1s",
              "notify-send", "--app-name=Quav", "--", text});
}

void forgetNotifications() { runQuietly({"systemctl", "--user", "stop", "quav-notification-*.timer"}); }

}  // namespace quav
