#pragma once

#include <filesystem>
#include <string_view>

#include "base/value.h"

namespace quav {

// Small settings by name. They are written at the end of each frame that changed some, and when that fails
// again after a while.
class Preferences {
 public:
  explicit Preferences(std::filesystem::path file);
  Preferences(const Preferences&) = delete;
  ~Preferences() { save(); }

  bool has(std::string_view name) const { return settings_.contains(name); }
  // The fallback too when the setting is of another kind, so that what comes back always reads as it does.
  Value get(std::string_view name, const Value& fallback) const;
  void set(std::string_view name, Value value);
  void erase(std::string_view name);

  void step();
  void save();  // at once

 private:
  std::filesystem::path file_;  // none when nothing is kept
  Table settings_;
  bool isChanged_ = false;
  int framesToWait_ = 0;
};

}  // namespace quav
