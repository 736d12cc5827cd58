#pragma once

#include "model/game/server_command.h"

namespace quav {

enum class QuestEventName : std::int32_t;

// What happens to quests before they are collected.

// The player has opened a menu for which quests wait.
struct GameFreeQuestEvent : Command<1506, "free_quest_event", ServerEntityCommand> {
  auto fields() { return std::tie(trigger); }
  void ownKeys(JsonKeys& json) override { json.key("free_quest_event_trigger_id", trigger); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  QuestEventName trigger{};
};

// It was not done in time.
struct GameQuestExpire : Command<1507, "quest_expire", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The player has seen these, which are no longer marked as new.
struct GameQuestViewed : Command<1513, "quest_viewed"> {
  auto fields() { return std::tie(questIds); }
  void ownKeys(JsonKeys& json) override { json.key("questIds", questIds); }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::vector<std::int32_t> questIds;
};

// The server declares quests done.
struct ResponseQuestComplete : Command<1512, "quest_complete_response", ServerCommandResponse> {
  auto fields() { return std::tie(questIds); }
  void ownKeys(JsonKeys& json) override { json.key("data", questIds); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::vector<std::int32_t> questIds;
};

}  // namespace quav
