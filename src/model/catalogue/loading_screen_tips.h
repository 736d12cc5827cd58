#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/util/utils.h"

namespace quav {

// What a player can read while the game loads.
class LoadingScreenTips : public Asset {
 public:
  static void describe(TypeBuilder<LoadingScreenTips>& type) {
    type.base<Asset>();
    type.fields<&LoadingScreenTips::Tips>();
  }

  // Empty when there is no such tip.
  std::string GetTip(std::size_t index) const { return index < Tips.size() ? Tips[index] : ""; }
  std::string RandomTip() const {
    const auto count = static_cast<std::int32_t>(Tips.size());
    // The generator's ends come half as often; here they are the same tip.
    return count == 0 ? "" : GetTip(static_cast<std::size_t>(Utils::RandomInt(0, count) % count));
  }

  std::vector<std::string> Tips;  // localization keys
};

}  // namespace quav
