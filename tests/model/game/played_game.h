#pragma once

#include "json/json_serializer.h"
#include "model/catalogue/game_static_state.h"
#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/test_catalogue.h"
#include "tools/compare/deep_object_compare.h"

namespace quav {

// --- what a player does, as plainly as it can be

struct GainCommand : Command<9901, "gain"> {
  auto fields() { return std::tie(item, count); }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void ownKeys(JsonKeys& json) override {
    json.key("item", item);
    json.key("count", count);
  }
  void internalProcess(PlayerState& player, MetricsData&) override { player.addItem(inventory, item, count); }

  std::int32_t item = 0, count = 0;
};

// Something new comes to a spot on an island.
struct BuildCommand : Command<9902, "build", ServerLocationCommand> {
  BuildCommand() { islandId = homeIsland; }
  auto fields() { return std::tie(kind, x, y); }
  ValidationCode checkValidity(PlayerState& player) override {
    GameServerState& game = GameServerState::Instance();
    return canPlaceItem(player, game.getStaticData()->getItemByID(kind), islandId, gridId, x, y, false);
  }
  void ownKeys(JsonKeys& json) override { json.key("kind", kind); }
  void internalProcess(PlayerState& player, MetricsData&) override {
    GameServerState& game = GameServerState::Instance();
    const EntityStatic* entry = game.getStaticData()->getItemByID(kind);
    if (!entry) throw NotFoundError("nobody can build this");
    const WorldEntityPtr made = improvedCreateEntityInstanceFromStatic(player, *entry, 0, 1, 1);
    made->internalSetPosition(islandId, gridId, x, y, false);
    player.addInstanceItem(made);
  }

  std::int32_t kind = 0;
};

// The player comes to a new island, where something is to do from the next day on.
struct SettleCommand : Command<9905, "settle"> {
  auto fields() { return std::tie(islandId); }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void ownKeys(JsonKeys& json) override { json.key("island", islandId); }
  void internalProcess(PlayerState& player, MetricsData&) override {
    player.addIslandPopulated(islandId, when);
    const auto task = QuestStatic::Create();
    task->databaseId = player.generateQuestId();
    task->startTime = 86400;
    player.activeQuests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(task)));
  }

  std::int32_t islandId = 0;
};

// A monster gets what it wants, and wants something new.
struct FeedCommand : Command<9903, "feed", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override {
    const bool isHungry = player.orderMap.contains(instanceId) &&
                          std::dynamic_pointer_cast<Monster>(player.findItemInstance(instanceId));
    return isHungry ? ValidationCode::SUCCESS : ValidationCode::QUEST_INVALID;
  }
  void internalProcess(PlayerState& player, MetricsData&) override {
    GameServerState& game = GameServerState::Instance();
    const auto monster = std::dynamic_pointer_cast<Monster>(player.findItemInstance(instanceId));
    const QuestPtr order = player.orderMap.at(instanceId);
    for (const QuestGoal& goal : order->data->goals.goals) {
      player.removeItem(inventory, {static_cast<std::int32_t>(goal.value), goal.count.count});
    }
    player.addItems(inventory, order->data->rewards);
    registerDynamicQuests(player, game.getQuestManager().createQuestOrder(player, *monster, homeIsland));
  }
};

// A monster leaves its island, or comes back to it.
struct StoreCommand : Command<9904, "store", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData&) override {
    const WorldEntityPtr entity = player.findItemInstance(instanceId);
    if (!entity) throw NotFoundError("nobody can store this");
    player.placeInStorage(entity);
  }
};

// All that a quest waits for happens.
struct ReachCommand : Command<9906, "reach", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override {
    return player.getQuest(instanceId) ? ValidationCode::SUCCESS : ValidationCode::QUEST_INVALID;
  }
  void internalProcess(PlayerState& player, MetricsData&) override {
    const QuestPtr quest = player.getQuest(instanceId);
    if (!quest) return;
    quest->recursivelyComplete();
    if (GameServerState::isForFrontEnd) QuestManager::Instance().QuestUpdate(quest, nullptr);
  }
};

// --- the game around it

// Where two JSON texts part, or nothing.
inline std::string difference(const std::string& left, const std::string& right) {
  if (left == right) return "";
  const std::string found = differences(JsonSerializer::Decode(left), JsonSerializer::Decode(right));
  return found.empty() ? "the same in another order" : found;
}

// A new player of the content, whose commands wait for the server as they do in the client.
struct PlayedGame : ContentGame {
  explicit PlayedGame(EngineOptions options = {}, const std::filesystem::path& ownData = {})
      : ContentGame(std::move(options), ownData) {
    registerCommands();
    startAnew();
  }
  static void startAnew() { game().fromJson(-1, JsonObject()); }
  static void registerCommands() {
    CommandRegistry& classes = game().commandClasses;
    classes.add<GainCommand>();
    classes.add<BuildCommand>();
    classes.add<FeedCommand>();
    classes.add<StoreCommand>();
    classes.add<SettleCommand>();
    classes.add<ReachCommand>();
  }

  static PlayerState& player() { return *game().activePlayer; }
  static std::int64_t count(std::int32_t item) { return player().inventory.count(item); }

  template <class Command, class... Fields>
  static void play(const Fields&... fields) {
    const auto made = game().command<Command>(fields...);
    game().processGameCommand(*made);
    game().currentQueue->Add(made);
  }

  // --- the server
  static void send() {
    game().lastSavedQueue = std::exchange(game().currentQueue, std::make_shared<ServerCommandQueue>());
  }
  static void confirm() {
    game().replayOntoSnapshot({game().lastSavedQueue->toJson()});
    game().lastSavedQueue = nullptr;
  }

  // --- the device, which holds the snapshot and the commands since then
  static std::string save() {
    return JsonObjectBuilder()
        .add("state", game().toJson())
        .add("playerData", game().expectedServerState())
        .build()
        .ToString();
  }
  static void load(const std::string& saved) { game().fromJson(-1, readJson(saved)); }
};

}  // namespace quav
