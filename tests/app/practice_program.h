#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <utility>

#include "base/error.h"
#include "engine/platform/temporary_folder.h"
#include "json/json_builders.h"
#include "json/json_reader.h"

namespace quav {

// The practice server as players start it, with players of its own. It ends with this.
class PracticeProgram {
 public:
  PracticeProgram() { start(); }
  PracticeProgram(const PracticeProgram&) = delete;
  ~PracticeProgram() { stop(); }

  // Another time it goes on with the same players, but at a new address.
  void start() {
    const std::string program =
        (std::filesystem::path(QUAV_CONTENT).parent_path() / "practice_server").string();
    int ends[2];
    if (pipe(ends) != 0) throw Error("no pipe");
    child_ = fork();
    if (child_ == 0) {
      dup2(ends[1], STDOUT_FILENO);
      execl(program.c_str(), program.c_str(), "--port", "0", "--data", data_.path.c_str(), nullptr);
      _exit(EXIT_FAILURE);
    }
    close(ends[1]);
    address.clear();
    for (char letter; read(ends[0], &letter, 1) == 1 && letter != '\n';) address += letter;
    output_ = ends[0];
  }
  void stop() {
    if (child_ == 0) return;
    kill(child_, SIGKILL);
    waitpid(std::exchange(child_, 0), nullptr, 0);
    close(output_);
  }

  // Before the next start, the one account that it has gets this player, who need not have earned all that.
  void adopt(const JsonObject& player) {
    for (const auto& file : std::filesystem::directory_iterator(data_.path)) {
      if (!file.is_regular_file()) continue;
      std::stringstream text;
      text << std::ifstream(file.path()).rdbuf();
      const JsonObject account = JsonReader(text.str()).readObject();
      JsonObjectBuilder changed;
      for (const auto& key : account.keySet()) {
        changed.add(key, std::string_view(key) == "player" ? Value(player) : account.get(key));
      }
      std::ofstream(file.path()) << changed.build().ToString();
    }
  }

  std::string address;

 private:
  const TemporaryFolder data_;
  pid_t child_ = 0;
  int output_ = -1;
};

}  // namespace quav
