#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/levels.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr std::int32_t token = 483, tokenOffer = 4;

// Gives an item.
struct Gain : ServerCommand {
  static constexpr std::int32_t commandCode = 90001;
  Gain() = default;
  Gain(ServerTime when, std::int32_t item, std::int32_t count)
      : ServerCommand(when), item(item), count(count) {}
  std::int32_t commandType() const override { return commandCode; }
  std::string commandName() const override { return "gain"; }
  void ownKeys(JsonKeys& json) override {
    json.key("item", item);
    json.key("count", count);
  }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData&) override { player.addItem(inventory, item, count); }

  std::int32_t item = 0, count = 0;
};

// Takes note of the time at which it runs.
struct Watch : ServerCommand {
  using ServerCommand::ServerCommand;
  std::int32_t commandType() const override { return 90002; }
  std::string commandName() const override { return "watch"; }
  void internalProcess(PlayerState&, MetricsData&) override { time = GameServerState::Instance().getTime(); }

  ServerTime time;
};

TEST(CommandRegistryTest, RefusesANumberThatIsTaken) {
  CommandRegistry registry;
  registry.add<Gain>();
  EXPECT_THROW(registry.add<Gain>(), ArgumentError);
}

struct EngineTest : testing::Test, ContentGame {
  EngineTest() {
    game().commandClasses.add<Gain>();
    game().fromJson(0, JsonObject());
  }
  PlayerState& player() { return *game().activePlayer; }
  std::int64_t held(const PlayerState& who, std::int32_t item = coins) { return who.inventory.count(item); }

  void gain(std::int32_t item, std::int32_t count) {
    Gain command(game().getTime(), item, count);
    game().processGameCommand(command);
  }
};

TEST_F(EngineTest, ExperienceTurnsIntoLevels) {
  const auto everyLevel = QuestStatic::Create();
  everyLevel->databaseId = -9;
  everyLevel->goals = {
      QuestEventName::PLAYER_LEVEL, QuestGoal::OperatorType::OpAny, 0, {QuestGoal::CounterType::Unique, 99}};
  const QuestPtr levels = Quest::Create(everyLevel);
  player().activeQuests.push_back(levels);
  const std::int32_t toSecond = xpToLevel(player());
  player().info.level = 2;
  const std::int32_t toThird = xpToLevel(player());
  player().info.level = 1;
  const std::int64_t saved = held(player(), piggybankCoin);
  const XPTable* credit = tuning().getCommandPiggybankXP(CommandXPEnum::LEVEL_UP);

  gain(xp, toSecond + toThird + 5);
  EXPECT_EQ(held(player(), piggybankCoin), saved + credit->tableLong(2) + credit->tableLong(3));
  EXPECT_EQ(player().info.level, 3);
  EXPECT_EQ(held(player(), xp), 5);
  EXPECT_EQ(levels->log->uniques, (std::vector<std::int64_t>{2, 3}));
  gain(xp, 2'000'000'000);
  EXPECT_EQ(player().info.level, tuning().maxPlayerLevel);
  EXPECT_EQ(held(player(), xp), 0);
}

TEST_F(EngineTest, LateCommandsRunAndMoveNoClock) {
  const ServerTime before = game().getTime();
  gain(coins, 1);
  Gain late(ServerTime(start - 2500), coins, 1);
  const std::int64_t coinsBefore = held(player());
  game().processGameCommand(late);
  EXPECT_EQ(held(player()), coinsBefore + 1);
  EXPECT_EQ(player().info.lastBatch, before);
}

TEST_F(EngineTest, ACommandRunsAtItsOwnTime) {
  const ServerTime frame = game().getTime();
  Watch early(ServerTime(start - 2500));
  game().processGameCommand(early);
  EXPECT_EQ(early.time, early.when);
  EXPECT_EQ(game().getTime(), frame);
}

TEST_F(EngineTest, OffersCostTheirToken) {
  player().addItem(inventory, token, 2);
  Gain command(game().getTime(), coins, 1);
  game().processGameCommand(command);
  EXPECT_EQ(held(player(), token), 2);
  command.setOffer(getCoupon(tokenOffer));
  game().processGameCommand(command);
  EXPECT_EQ(held(player(), token), 1);
  struct Purchase : Gain {
    using Gain::Gain;
    std::int32_t commandType() const override { return 502; }
  } purchase(game().getTime(), coins, 1);
  purchase.setOffer(getCoupon(tokenOffer));
  game().processGameCommand(purchase);
  EXPECT_EQ(held(player(), token), 1);
}

TEST_F(EngineTest, UnknownCommandsKeepTheirPlace) {
  const char* text =
      R"({"session":"s", "sessIndex":2, "seq":3, "commands":[{"command":1, "x":2}, {"command":90001}, )"
      R"({"command":90001, "when":5, "item":4, "count":7}]})";
  ServerCommandQueue queue(readJson(text));
  const std::int64_t before = held(player());
  game().processCommandQueue(queue);
  EXPECT_EQ(held(player()), before + 7);
  EXPECT_EQ(queue.commands()[0], nullptr);
  EXPECT_EQ(queue.toJson().ToString(), text);
  EXPECT_EQ(queue.commands()[2]->toJson().ToString(), R"({"command":90001, "when":5, "item":4, "count":7})");
  queue.commands()[2]->when = ServerTime(6);
  queue.UpdateJson();
  EXPECT_TRUE(queue.toJson().ToString().starts_with(
      R"({"session":"s", "sessIndex":2, "seq":3, "commands":[{"command":1, "x":2}, )"));
  EXPECT_TRUE(queue.toJson().ToString().ends_with(R"({"command":90001, "when":6, "item":4, "count":7}]})"));
}

TEST_F(EngineTest, OnlyTheVeryCommandIsOnItsWay) {
  const auto sent = std::make_shared<Gain>(game().getTime(), coins, 1),
             waiting = std::make_shared<Gain>(*sent);
  EXPECT_FALSE(game().isCommandInFlight(*sent));
  game().lastSavedQueue = std::make_shared<ServerCommandQueue>();
  game().lastSavedQueue->Add(sent);
  EXPECT_FALSE(game().isCommandInFlight(*waiting));
  game().currentQueue->Add(waiting);
  EXPECT_TRUE(game().isCommandInFlight(*sent));
  EXPECT_TRUE(game().isCommandInFlight(*waiting));
  // What a save brings back are others.
  game().lastSavedQueue = std::make_shared<ServerCommandQueue>(game().lastSavedQueue->toJson());
  EXPECT_FALSE(game().isCommandInFlight(*sent));
}

TEST_F(EngineTest, VisitsShowSomebodyElse) {
  player().cheatTime = 3600;
  game().setPlayer(game().activePlayer);
  EXPECT_EQ(game().now().elapsedSeconds(game().getTime()), 3600);
  game().uiPlayer = std::make_shared<PlayerState>();
  EXPECT_TRUE(game().isVisiting());
  game().setPlayer(std::make_shared<PlayerState>());
  EXPECT_FALSE(game().isVisiting());
  EXPECT_EQ(game().now(), game().getTime());
}

TEST(CommandAttributes, OnlyGetStricter) {
  CommandAttributes attributes, purchase;
  purchase.targetQueue = 0;
  purchase.warnDelay = 10;
  purchase.altersPlayer = false;
  attributes.setDebugSetting("old", 1);
  attributes.combineAttributes(purchase);
  EXPECT_EQ(attributes.targetQueue, 0);
  EXPECT_EQ(attributes.warnQueue, 25);
  EXPECT_TRUE(attributes.altersPlayer);
  EXPECT_EQ(attributes.getDebugSetting("old"), 0);
  attributes.setDebugSetting("a", 2);
  EXPECT_EQ(CommandAttributes(0, attributes.toJson().build()).toJson().build().ToString(),
            attributes.toJson().build().ToString());
  CommandAttributes usual;
  usual.combineAttributes(PurchaseCommandAttributes());
  EXPECT_EQ(usual.toJson().build().ToString(),
            R"({"targetQueue":0, "targetDelay":0, "warnQueue":1, "warnDelay":10, "maxQueue":200, )"
            R"("maxDelay":3600, "repeatLimit":100, "readOnly":false, "altersPlayer":true, )"
            R"("requiresInOrder":true, "requireSync":false, "requireServer":false})");
}

}  // namespace
}  // namespace quav
