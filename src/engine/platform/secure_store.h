#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace quav {

// Keeps small texts that are nobody else's business, each in a file that only its owner can read. Never logs
// what they say. Without a folder they last as long as the program.
class SecureStore {
 public:
  enum class State { found, absent, unreadable };
  struct Entry {
    State state = State::absent;
    std::string text{};
  };

  explicit SecureStore(std::filesystem::path folder) : folder_(std::move(folder)) {}

  Entry get(const std::string& name) const;
  // Each says whether it was done.
  bool set(const std::string& name, std::string_view text);
  bool remove(const std::string& name);
  bool setAside(const std::string& name);  // its file stays beside the others, for whoever can mend it

 private:
  std::filesystem::path file(std::string_view name) const;

  std::filesystem::path folder_;
  std::map<std::string, std::string> unkept_;  // only without a folder
};

}  // namespace quav
