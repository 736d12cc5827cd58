#pragma once

#include <string>
#include <string_view>

#include "base/ordered_map.h"

namespace quav {

// The texts of the player's language by key.
class VykLocalization {
 public:
  static VykLocalization& Instance();

  std::string getString(std::string_view key) const;  // the key itself when it has no text

  OrderedMap<std::string, std::string> texts;
};

inline std::string Localize_Get(std::string_view key) { return VykLocalization::Instance().getString(key); }

}  // namespace quav
