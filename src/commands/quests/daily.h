#pragma once

#include "model/game/server_command.h"

namespace quav {

class Quest;

// Daily quests, which the server makes. They are collected like all others.

struct GameRequestQuests : Command<1508, "request_quest", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(requestAllDailies); }
  void ownKeys(JsonKeys& json) override { json.key("request_all_daily_quests", requestAllDailies, false); }
  ValidationCode checkValidity(PlayerState& player) override;

  bool requestAllDailies = false;
};

// Each takes the place of the one with its id. There are never more than the player may have.
struct ResponseRequestQuests : Command<1509, "request_quest_response", ServerCommandResponse> {
  auto fields() { return std::tie(quests); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::vector<std::shared_ptr<Quest>> quests;
};

// The player pays to be rid of one, and gets another.
struct GameReplaceDailyQuest : Command<1510, "daily_quest_replace", ServerEntityCommand> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct ResponseReplaceDailyQuest : Command<1511, "replace_daily_quest_response", ServerCommandResponse> {
  auto fields() { return std::tie(newDailyQuest); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<Quest> newDailyQuest;  // may be none
};

}  // namespace quav
