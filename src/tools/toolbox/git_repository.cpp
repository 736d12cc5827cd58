#include "tools/toolbox/git_repository.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <utility>

#include "base/error.h"
#include "base/log.h"

namespace quav::Git {
namespace {

struct Pipe {
  Pipe() {
    if (pipe2(ends, O_CLOEXEC) != 0) throw quav::Error("no pipe");
  }
  Pipe(const Pipe&) = delete;
  ~Pipe() {
    closeWriting();
    close(ends[0]);
  }
  void closeWriting() {
    if (ends[1] >= 0) close(std::exchange(ends[1], -1));
  }
  int ends[2];
};

// Both at once: a program that nobody reads from stands still.
void readBoth(const Pipe& first, std::string& firstText, const Pipe& second, std::string& secondText) {
  std::array<pollfd, 2> ends{{{first.ends[0], POLLIN, 0}, {second.ends[0], POLLIN, 0}}};
  const std::array texts{&firstText, &secondText};
  while (ends[0].fd >= 0 || ends[1].fd >= 0) {
    if (poll(ends.data(), ends.size(), -1) < 0 && errno != EINTR) throw quav::Error("git cannot be read");
    for (std::size_t i = 0; i < ends.size(); ++i) {
      if (ends[i].fd < 0 || !ends[i].revents) continue;
      char part[4096];
      const ssize_t size = read(ends[i].fd, part, sizeof part);
      if (size > 0) texts[i]->append(part, static_cast<std::size_t>(size));
      if (size == 0 || (size < 0 && errno != EINTR)) ends[i].fd = -1;
    }
  }
}

std::string machineName() {
  char name[256] = "";
  gethostname(name, sizeof name - 1);
  return name;
}

}  // namespace

// Without a shell, so that a text stays the one argument that it is.
GitResponse run(std::string command, std::vector<std::string> arguments) {
  arguments.insert(arguments.begin(), "git");
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);

  Pipe output, error;
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, output.ends[1], STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&actions, error.ends[1], STDERR_FILENO);
  pid_t program = 0;
  const int failure = posix_spawnp(&program, "git", &actions, nullptr, words.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  if (failure != 0) throw quav::Error(fmt::format("git does not start: {}", std::strerror(failure)));
  output.closeWriting();
  error.closeWriting();

  GitResponse response{std::move(command), 0, {}, {}};
  readBoth(output, response.Output, error, response.Error);
  int status = 0;
  while (waitpid(program, &status, 0) < 0 && errno == EINTR) {
  }
  response.ReturnCode = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  if (!response.Output.empty()) Log::info("OUTPUT: {}", response.Output);
  if (!response.Error.empty()) Log::info("ERROR: {}", response.Error);
  return response;
}

GitResponse Repository::Clone(const std::string& target) const {
  return run("clone", {"clone", "--", target, localDirectory_});
}
GitResponse Repository::Commit(const std::string& message) const {
  const std::string text = "Automatted server data commit from " + machineName() + ": " + message;
  return run("commit", {"-C", localDirectory_, "commit", "-a", "-m", text});
}
GitResponse Repository::Push() const { return run("push", {"-C", localDirectory_, "push"}); }

}  // namespace quav::Git
