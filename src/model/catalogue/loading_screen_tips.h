#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace quav {

// What a player can read while the game loads.
class LoadingScreenTips : public Asset {
 public:
  explicit LoadingScreenTips(std::vector<std::string> tips) : Tips(std::move(tips)) {}

  // Empty when there is no such tip.
  std::string GetTip(std::size_t index) const { return index < Tips.size() ? Tips[index] : ""; }

  std::vector<std::string> Tips;  // localization keys
};

}  // namespace quav
