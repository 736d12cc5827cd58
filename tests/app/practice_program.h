#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "base/error.h"

namespace quav {

// The practice server as players start it, with players of its own. It ends with this.
class PracticeProgram {
 public:
  PracticeProgram() {
    const std::string program =
        (std::filesystem::path(QUAV_CONTENT).parent_path() / "practice_server").string();
    int ends[2];
    if (pipe(ends) != 0) throw Error("no pipe");
    child_ = fork();
    if (child_ == 0) {
      dup2(ends[1], STDOUT_FILENO);
      execl(program.c_str(), program.c_str(), "--port", "0", "--data", data_.c_str(), nullptr);
      _exit(EXIT_FAILURE);
    }
    close(ends[1]);
    for (char letter; read(ends[0], &letter, 1) == 1 && letter != '\n';) address += letter;
    output_ = ends[0];
  }
  PracticeProgram(const PracticeProgram&) = delete;
  ~PracticeProgram() {
    kill(child_, SIGKILL);
    waitpid(child_, nullptr, 0);
    close(output_);
    std::filesystem::remove_all(data_);
  }

  std::string address;

 private:
  std::string data_ = std::filesystem::temp_directory_path() / ("quav_practice_" + std::to_string(getpid()));
  pid_t child_ = 0;
  int output_ = -1;
};

}  // namespace quav
