#pragma once

#include <optional>

#include "base/event.h"
#include "model/player/entities/value_modifier.h"
#include "model/rules/schedules/schedule_instance.h"

namespace quav {

enum class RiftStatus { Open, OpenSoon, Closed, None };

// What changes the yield or the time of an exploration, when everything that it asks for fits. A list that is
// not there lets anything pass, an empty one nothing.
class RiftBonus {
 public:
  using Ids = std::optional<std::vector<std::int32_t>>;

  void jsonKeys(JsonKeys& json);

  // -1 stands for what is not asked about.
  bool IsRequirementMet(std::int32_t monsterSentId, std::int32_t monsterReturnId, std::int32_t islandId,
                        std::int32_t fragmentSpentId, std::int32_t fragmentRewardId) const;

  Ids monsterSentIds;
  Ids monsterReturnIds;
  Ids islandIds;
  Ids fragmentSpentIds;
  Ids fragmentRewardIds;
  std::vector<ValueModifier> modifiers;
};

// When the chromatic rift is open, for which monsters, on which islands, and with what bonuses.
class RiftScheduleInstance : public ScheduleInstance {
 public:
  void jsonKeys(JsonKeys& json) override;

  bool activeMonster(std::int32_t monsterId) const;
  bool activeIsland(std::int32_t islandId) const;
  IntegerDecimal GetFragmentAmountWithBonuses(IntegerDecimal originalAmount, std::int32_t monsterSentId,
                                              std::int32_t monsterReturnId, std::int32_t islandId) const;
  IntegerDecimal GetExplorationTimeWithBonuses(IntegerDecimal originalTime, std::int32_t monsterSentId,
                                               std::int32_t monsterReturnId, std::int32_t islandId) const;

  // --- its status, as it was when it was last updated
  RiftStatus GetRiftStatus() const { return currentState; }
  void UpdateRiftStatus();
  // The status that is new, and the one before. The first status is no change.
  Event<RiftScheduleInstance&, RiftStatus, RiftStatus> OnRiftStatusChange;

  std::vector<std::int32_t> monsters;
  std::vector<std::int32_t> islands;
  std::vector<RiftBonus> fragmentAmountBonuses;
  std::vector<RiftBonus> timeBonuses;
  std::int64_t openSoonSecond = 0;  // for how many seconds before a window it counts as opening soon

 private:
  RiftStatus currentState = RiftStatus::None;
};

}  // namespace quav
