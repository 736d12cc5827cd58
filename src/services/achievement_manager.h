#pragma once

#include <cstdint>
#include <set>

#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class QuestStatic;

// Tells the device's own account for games what the player has achieved: when it happens, and all of it once
// the player has signed in there, so that the account catches up.
class AchievementManager : public SingletonBehaviour<AchievementManager> {
 public:
  static void describe(TypeBuilder<AchievementManager>& type) { type.base<Component>(); }
  void OnCreated() override;

 private:
  void ValidateAchievements();
  void ReportAchievement(const QuestStatic& achievement);

  std::set<std::int32_t> reported_;  // by this run
};

}  // namespace quav
