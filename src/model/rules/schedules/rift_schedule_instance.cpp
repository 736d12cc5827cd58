#include "model/rules/schedules/rift_schedule_instance.h"

#include <algorithm>

#include "base/containers.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

constexpr std::int64_t secondsOfDay = 86400;

// An empty list is not written either, and so comes back as one that lets anything pass. The server does the
// same.
void idsKey(JsonKeys& json, NameView name, RiftBonus::Ids& ids) {
  if (json.reading()) {
    ids.reset();
    if (json.reading()->containsKey(name)) json.key(name, ids.emplace());
  } else if (ids && !ids->empty()) {
    json.key(name, *ids);
  }
}

JsonObjectBuilder oldBonus(std::int32_t type, std::int32_t modifier) {
  return JsonObjectBuilder()
      .add("bonus_type", type)
      .add("dbid", -1)
      .add("modifier", modifier)
      .add("color", 0);
}

IntegerDecimal withBonuses(IntegerDecimal value, const std::vector<RiftBonus>& bonuses,
                           std::int32_t monsterSentId, std::int32_t monsterReturnId, std::int32_t islandId) {
  std::vector<ValueModifier> modifiers;
  for (const RiftBonus& bonus : bonuses) {
    if (!bonus.IsRequirementMet(monsterSentId, monsterReturnId, islandId, -1, -1)) continue;
    modifiers.insert(modifiers.end(), bonus.modifiers.begin(), bonus.modifiers.end());
  }
  return ValueModifier::Modify(modifiers, value);
}

}  // namespace

// --- bonuses

void RiftBonus::jsonKeys(JsonKeys& json) {
  idsKey(json, "monstersSent", monsterSentIds);
  idsKey(json, "monstersReturn", monsterReturnIds);
  idsKey(json, "islands", islandIds);
  idsKey(json, "fragmentsSpent", fragmentSpentIds);
  idsKey(json, "fragmentsReward", fragmentRewardIds);
  json.keyUnlessEmpty("modifiers", modifiers);
}

bool RiftBonus::IsRequirementMet(std::int32_t monsterSentId, std::int32_t monsterReturnId,
                                 std::int32_t islandId, std::int32_t fragmentSpentId,
                                 std::int32_t fragmentRewardId) const {
  const auto passes = [](std::int32_t id, const Ids& ids) { return id == -1 || !ids || contains(*ids, id); };
  return passes(monsterSentId, monsterSentIds) && passes(monsterReturnId, monsterReturnIds) &&
         passes(islandId, islandIds) && passes(fragmentSpentId, fragmentSpentIds) &&
         passes(fragmentRewardId, fragmentRewardIds);
}

// --- the schedule

void RiftScheduleInstance::jsonKeys(JsonKeys& json) {
  ScheduleInstance::jsonKeys(json);
  json.key("monsters", monsters);
  json.key("islands", islands);
  const int version = getStaticDataVersion();
  if (json.writing() && version < dataSince::idleRiftBonuses) {
    json.writing()->add("fragment_bonus", oldBonus(0, 0)).add("time_bonus", oldBonus(2, 1));
    json.writing()->add("monster_bonus", JsonArrayBuilder());
  }
  if (json.writing() || version >= dataSince::riftBonuses) {
    json.keyUnlessEmpty("fragment_amount_bonus_v2", fragmentAmountBonuses);
    json.keyUnlessEmpty("time_bonus_v2", timeBonuses);
  }
  json.key("openSoonSecond", openSoonSecond, secondsOfDay);
  if (json.reading()) UpdateRiftStatus();
}

bool RiftScheduleInstance::activeMonster(std::int32_t monsterId) const {
  return contains(monsters, monsterId);
}
bool RiftScheduleInstance::activeIsland(std::int32_t islandId) const { return contains(islands, islandId); }

IntegerDecimal RiftScheduleInstance::GetFragmentAmountWithBonuses(IntegerDecimal originalAmount,
                                                                  std::int32_t monsterSentId,
                                                                  std::int32_t monsterReturnId,
                                                                  std::int32_t islandId) const {
  return withBonuses(originalAmount, fragmentAmountBonuses, monsterSentId, monsterReturnId, islandId);
}

IntegerDecimal RiftScheduleInstance::GetExplorationTimeWithBonuses(IntegerDecimal originalTime,
                                                                   std::int32_t monsterSentId,
                                                                   std::int32_t monsterReturnId,
                                                                   std::int32_t islandId) const {
  return withBonuses(originalTime, timeBonuses, monsterSentId, monsterReturnId, islandId);
}

void RiftScheduleInstance::UpdateRiftStatus() {
  const RiftStatus before = currentState;
  const std::int64_t untilOpen = TimeUntilOpen();
  currentState = timeRemaining() > 0                             ? RiftStatus::Open
                 : untilOpen >= 1 && untilOpen <= openSoonSecond ? RiftStatus::OpenSoon
                                                                 : RiftStatus::Closed;
  if (before != RiftStatus::None && currentState != before) OnRiftStatusChange(*this, currentState, before);
}

}  // namespace quav
