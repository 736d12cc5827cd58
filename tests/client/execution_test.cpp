#include "client/served_game.h"
#include "commands/every_command.h"
#include "model/ports/interface_port.h"
#include "model/rules/levels.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

struct Menus : InterfacePort {
  void QueueMenu(const std::string& name) override { queued.push_back(name); }
  bool hasStorePage() const override { return true; }
  std::vector<std::string> queued;
};

struct ExecutionTest : ServedTest, ServedGame {
  ExecutionTest() {
    startPlaying();
    InterfacePort::install(menus);
  }
  ~ExecutionTest() override { InterfacePort::install(nullptr); }
  std::shared_ptr<Menus> menus = std::make_shared<Menus>();
};

TEST_F(ExecutionTest, ANewLevelIsToldAtOnceAndEachFifthOneAsksForARating) {
  std::vector<std::int32_t> asked;
  while (player().info.level < 11) {
    game().currentQueue->immediateCommands = 0;
    menus->queued.clear();
    play<GainCommand>(xp, xpToLevel(player()));
    EXPECT_GT(game().currentQueue->immediateCommands, 0);
    if (menus->queued == std::vector<std::string>{"menu_rategame"}) asked.push_back(player().info.level);
  }
  EXPECT_EQ(asked, (std::vector{5, 10}));
}

// Menus ask with these, and give up when no answer comes for some seconds.
using Awaited =
    CommandList<AccountDelete, GameAddFacebookFriends, GameAddFriend, GameBonusNewBoard, GameCheckForRewards,
                GameGetFriends, GameIslandLeaderboardView, GameLeaderboardView, GameLogout, GameMailRefresh,
                GameMakePurchase, GameMarketBuy, GameMarketBuy_v2, GameMarketPaper, GameMarketView,
                GameOrderHelpFriend, GameOrderRequestHelp, GameReplaceDailyQuest, GameRequestQuests,
                GameVerifyPurchase, GameVisitFriend>;
// What a friend's island offers to visitors.
using OfVisitors =
    CommandList<GameDiamondsBuyMissing, GameEscrowCollect, GameGetFriends, GameIslandLeaderboardView,
                GameIslandVote, GameMailCollect, GameMailRefresh, GameMakePurchase, GameMarketBuy,
                GameMarketBuy_v2, GameMarketView, GameOrderHelpFriend, GameVerifyPurchase, GameVisitFriend>;

TEST_F(ExecutionTest, WhatSomebodyWaitsForLeavesAtOnce) {
  Awaited::visit([]<class Kind> { EXPECT_TRUE(Kind().isAwaited()) << Kind().commandName(); });
  const auto hurries = [&](const std::shared_ptr<ServerCommand>& command) {
    game().currentQueue->immediateCommands = 0;
    game().commandExecute(command);
    return game().currentQueue->immediateCommands > 0;
  };
  const std::shared_ptr<ServerCommand> gain = game().command<GainCommand>(mango, 1),
                                       question = game().command<GameMailRefresh>();
  EXPECT_FALSE(hurries(gain));
  EXPECT_TRUE(hurries(question));
  EXPECT_FALSE(hurries(game().command<GameDiamondsBuyMissing>(gain)));
  EXPECT_TRUE(hurries(game().command<GameDiamondsBuyMissing>(question)));
}

TEST_F(ExecutionTest, VisitorsChangeNothingAtHome) {
  OfVisitors::visit([]<class Kind> { EXPECT_TRUE(Kind().worksOnVisits()) << Kind().commandName(); });
  game().uiPlayer = std::make_shared<PlayerState>();
  EXPECT_EQ(game().tryCommand(game().command<GameMailRefresh>()), ValidationCode::SUCCESS);
  const std::int64_t before = count(mango);
  EXPECT_EQ(game().tryCommand(game().command<GainCommand>(mango, 1)), ValidationCode::IS_VISITING);
  play<GainCommand>(mango, 1);
  EXPECT_EQ(count(mango), before);
}

TEST_F(ExecutionTest, ACommandThatFailsHalfWayLeavesNoTrace) {
  struct Half : Command<9100, "half"> {
    ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
    void internalProcess(PlayerState& player, MetricsData&) override {
      player.addItem(PlayerState::InventoryType::Default, coins, 100);
      throw NotFoundError("the rest");
    }
  };
  play<GainCommand>(coins, 5);
  const std::int64_t before = count(coins);
  EXPECT_THROW(play<Half>(), ArgumentError) << "no save could hold it";
  game().commandClasses.add<Half>();
  EXPECT_THROW(play<Half>(), NotFoundError);
  frame();
  EXPECT_EQ(count(coins), before);
  EXPECT_EQ(game().currentQueue->commandCount(), 1);
}

// Quests that players do not see are collected for them, with those that this brings.
TEST_F(ExecutionTest, InvisibleQuestsCollectThemselves) {
  constexpr std::int32_t firstMango = 1, firstEgg = 2, clearBeach = 3;
  for (const std::int32_t id : {firstMango, firstEgg}) {
    QuestStatic& quest = *catalogue().quest(id);
    quest.goals = QuestGoal(QuestEventName::IN_INVENTORY, QuestGoal::OperatorType::OpEqual, mango, {});
    quest.properties = QuestStatic::PROP_PASSTHROUGH;
  }
  std::vector<std::int32_t> executed;
  const Tracked listener;
  game().CommandExecuted.subscribe(
      &listener, [&](const ServerCommand& command) { executed.push_back(command.commandType()); });
  play<GainCommand>(mango, 1);
  EXPECT_EQ(executed, (std::vector{1503, 1503, 9901}));
  EXPECT_FALSE(player().getQuest(firstMango) || player().getQuest(firstEgg));
  EXPECT_TRUE(player().getQuest(clearBeach));
}

TEST_F(ExecutionTest, CommandsOfAnOlderCatalogueGoFirst) {
  server.respond([](const ServerRequest&) { return ServerAnswer{"", 500}; });
  play<GainCommand>(coins, 5);
  restart(17832);
  EXPECT_FALSE(game().ready());
  server.respond([this](const ServerRequest& request) { return usual(request); });
  for (int i = 0; i < 10 && !game().ready(); ++i) wait(6);
  std::vector<std::int32_t> versions;
  for (const ServerRequest& request : server.requests()) {
    if (request.isAuth() && request.auth().getInt("request") == 10) {
      versions.push_back(request.auth().getInt("previous_static_data_version"));
    }
  }
  EXPECT_EQ(versions, (std::vector{0, 17831, 0}));
  EXPECT_EQ(server.batches().size(), 1u);
  EXPECT_EQ(player().info.staticDataVersion, 17832);
}

}  // namespace
}  // namespace quav
