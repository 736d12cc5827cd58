#pragma once

#include "model/game/server_command.h"

namespace quav {

enum class QuestEventName : std::int32_t;

// What is done pays, and makes place for what follows. In all of these, and in those next to them, the entity
// is the id of the quest's definition.

struct GameQuestCollect : Command<1503, "quest_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct GameAchievementCollect : Command<1504, "achievement_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// A quest that only waits for something in a menu is collected by just that.
struct GameFreeQuestCollect : Command<1505, "free_quest_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, trigger); }
  void ownKeys(JsonKeys& json) override { json.key("free_quest_trigger_id", trigger); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  QuestEventName trigger{};
};

}  // namespace quav
