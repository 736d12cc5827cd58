#pragma once

#include <array>
#include <string>

#include "base/type.h"
#include "model/json_keys.h"

namespace quav {

enum class PlatformEnum : int { iOS = 0, Google = 1, Amazon = 2 };
constexpr auto enumNames(PlatformEnum) { return std::array{"iOS", "Google", "Amazon"}; }

// What a quest is called in a platform's own list of achievements.
struct AchievementStatic {
  void jsonKeys(JsonKeys& json) {
    json.key("platform", platforms);
    json.key("achievement_id", id);
  }
  static void describe(TypeBuilder<AchievementStatic>& type);

  PlatformEnum platforms = PlatformEnum::iOS;
  std::string id;
};

}  // namespace quav
