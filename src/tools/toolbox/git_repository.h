#pragma once

#include <string>
#include <vector>

namespace quav::Git {

struct GitResponse {
  std::string Command;
  int ReturnCode = 0;
  std::string Output, Error;
};

// Runs git, and returns when it has ended. One that fails gives a response too; only without git it throws.
GitResponse run(std::string command, std::vector<std::string> arguments);

// A working copy, for machines that commit data by themselves.
class Repository {
 public:
  explicit Repository(std::string directory) : localDirectory_(std::move(directory)) {}
  GitResponse Clone(const std::string& target) const;    // from there
  GitResponse Commit(const std::string& message) const;  // every change of a known file
  GitResponse Push() const;

 private:
  std::string localDirectory_;
};

}  // namespace quav::Git
