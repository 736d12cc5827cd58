#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/ordered_map.h"

namespace quav {

// Small sets of texts that are nobody else's business, by name. Kept by the device's own secure store.
class SecureStorage {
 public:
  static constexpr std::string_view SECURE = "KQ.Secure";
  using Properties = OrderedMap<std::string, std::string>;

  // True too when there is something that cannot be read, so that nobody takes its place by mistake.
  static bool hasProperties(const std::string& name);
  // Empty when nothing is stored; none, and a line in the log, when what is stored cannot be read.
  static std::optional<Properties> getProperties(const std::string& name);
  // Storing an empty set removes it. Says whether it was done.
  static bool setProperties(const std::string& name, const Properties& properties);
  static void removeProperties(const std::string& name);
};

}  // namespace quav
