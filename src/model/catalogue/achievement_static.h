#pragma once

#include "model/json_keys.h"

namespace quav {

enum class PlatformEnum : int { iOS = 0, Google = 1, Amazon = 2 };

// What a quest is called in a platform's own list of achievements.
struct AchievementStatic {
  void jsonKeys(JsonKeys& json) {
    json.key("platform", platforms);
    json.key("achievement_id", id);
  }

  PlatformEnum platforms = PlatformEnum::iOS;
  std::string id;
};

}  // namespace quav
