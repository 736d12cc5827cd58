#include "commands/command_test.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/rules/quests/quest_manager.h"

namespace quav {
namespace {

using enum ValidationCode;
using enum QuestEventName;
constexpr std::int32_t firstMango = 1, firstEgg = 2, clearBeach = 3, choir = 1001;

struct QuestsTest : CommandTest {
  // Two quests follow the first one.
  QuestsTest() {
    definition(firstMango).next = {&definition(firstEgg), &definition(clearBeach)};
    game().getQuestManager().removeQuest(player(), player().getQuest(firstEgg));
  }
  static void finish(std::int32_t quest) { player().getQuest(quest)->recursivelyComplete(); }
  static QuestStatic& definition(std::int32_t quest) { return *catalogue().quest(quest); }
  static void endIn(const QuestPtr& quest, std::int32_t seconds) {
    quest->timer.end = game().getTime();
    quest->timer.end.addSeconds(seconds);
  }
  static QuestPtr daily(std::int32_t id) {
    const auto made = QuestStatic::Create();
    made->databaseId = id;
    made->goals = {CRAFT_ITEM, QuestGoal::OperatorType::OpAny, 0, {QuestGoal::CounterType::Count, 2}};
    return Quest::Create(std::shared_ptr<const QuestStatic>(made));
  }
};

TEST_F(QuestsTest, QuestsPayAndOthersFollow) {
  const auto done = [] { finish(firstMango); };
  const auto collect = command<GameQuestCollect>(firstMango);
  run({
      {"done", done, collect,
       "item 10: none -> 3; item 3: none -> 10; item 4: 250 -> 280; quest 1: active -> none; quest 2: none "
       "-> active; quest 3: none -> active; quests collected_quests 0: none -> 1"},
      {"not yet", {}, collect, QUEST_INCOMPLETE},
      {"too late", [=] { done(), endIn(player().getQuest(firstMango), -1); }, collect, QUEST_INACTIVE},
      {"nobody's", {}, command<GameQuestCollect>(99), QUEST_INVALID},
      {"one follower is known", [=] { done(), player().collectedQuests.push_back(firstEgg); }, collect,
       "item 10: none -> 3; item 3: none -> 10; item 4: 250 -> 280; quest 1: active -> none; quest 3: none "
       "-> active; quests collected_quests 1: none -> 1"},
      {"one follower is obsolete", [=] { done(), definition(firstEgg).isObsolete = true; }, collect,
       "item 10: none -> 3; item 3: none -> 10; item 4: 250 -> 280; quest 1: active -> none; quest 3: none "
       "-> active; quests collected_quests 0: none -> 1"},
  });
}

TEST_F(QuestsTest, MonstersArePaidToNobody) {
  definition(firstMango).rewards = {std::make_shared<InventoryEntity>(monsterKind, 1),
                                    std::make_shared<InventoryEntity>(decoration, 1)};
  run({{"done", [] { finish(firstMango); }, command<GameQuestCollect>(firstMango),
        "item 400: none -> 1; quest 1: active -> none; quest 2: none -> active; quest 3: none -> active; "
        "quests collected_quests 0: none -> 1"}});
}

TEST_F(QuestsTest, FollowersHearWhatTheyHaveMissed) {
  definition(firstMango).properties |= QuestStatic::PROP_PASSTHROUGH;
  definition(firstMango).endTime = 60;
  const auto waitFor = [](QuestStatic& quest, QuestEventName event, std::int64_t value, std::int64_t count) {
    quest.goals = {
        event, QuestGoal::OperatorType::OpGreaterEqual, value, {QuestGoal::CounterType::Count, count}};
  };
  waitFor(definition(firstEgg), PLAYER_LEVEL, 1, 1);
  waitFor(definition(clearBeach), CRAFT_ITEM, 0, 9);
  const QuestPtr first = player().getQuest(firstMango);
  endIn(first, 60);
  for (int i = 0; i < 2; ++i)
    game().getQuestManager().triggerEvent(player(), game().getTime(), {{CRAFT_ITEM, mango}});
  ASSERT_TRUE(first->IsDone());
  runOnBoth(game().command<GameQuestCollect>(firstMango));
  EXPECT_TRUE(player().getQuest(firstEgg)->IsDone());
  EXPECT_EQ(player().getQuest(clearBeach)->log->count, 2);
  EXPECT_EQ(player().getQuest(clearBeach)->timer.end, first->timer.end);
}

TEST_F(QuestsTest, AchievementsPayToo) {
  const auto done = [] { player().getAchievement(choir)->recursivelyComplete(); };
  run({
      {"done", done, command<GameAchievementCollect>(choir),
       "achievement 1001: active -> none; achievement 1002: none -> active; item 2: 10 -> 15; quests "
       "collected_quests 0: none -> 1001"},
      {"not yet", {}, command<GameAchievementCollect>(choir), QUEST_INCOMPLETE},
      {"nobody's", {}, command<GameAchievementCollect>(99), QUEST_INVALID},
  });
}

TEST_F(QuestsTest, SomeQuestsWaitForAMenuOnly) {
  const auto last = [] { definition(firstMango).next.clear(); };
  run({
      {"seen",
       {},
       command<GameFreeQuestCollect>(firstMango, VIEW_MODE),
       "item 3: none -> 10; item 4: 250 -> 280; quest 1: active -> none; quest 2: none -> active; quest 3: "
       "none -> active; quests collected_quests 0: none -> 1"},
      {"the tutorial ends", last, command<GameFreeQuestCollect>(firstMango, TUTORIAL_COMPLETE),
       "item 3: none -> 10; item 4: 250 -> 280; player_info tutorial_complete: false -> true; quest 1: "
       "active -> none; quests collected_quests 0: none -> 1"},
      {"the credits end nothing", last, command<GameFreeQuestCollect>(firstMango, VIEW_CREDITS),
       "item 3: none -> 10; item 4: 250 -> 280; quest 1: active -> none; quests collected_quests 0: none -> "
       "1"},
      {"not for that",
       {},
       command<GameFreeQuestCollect>(firstMango, USE_BULLETIN_BOARD),
       REQUIREMENTS_NOT_MET},
      {"nobody's", {}, command<GameFreeQuestCollect>(99, VIEW_MODE), QUEST_INVALID},
      {"heard", [] { listen(USE_BULLETIN_BOARD, 0); }, command<GameFreeQuestEvent>(USE_BULLETIN_BOARD),
       "quest -37 log count: 0 -> 1"},
      {"not heard", {}, command<GameFreeQuestEvent>(TUTORIAL_COMPLETE), REQUIREMENTS_NOT_MET},
  });
}

TEST_F(QuestsTest, QuestsAreSeenExpireAndAreDeclaredDone) {
  const auto ids = std::vector{firstMango, 99};
  run({
      {"seen", {}, command<GameQuestViewed>(ids), "quest 1 isNew: true -> false"},
      {"over", [] { endIn(player().getQuest(firstMango), -1); }, command<GameQuestExpire>(firstMango),
       "quest 1: active -> none"},
      {"not over", [] { endIn(player().getQuest(firstMango), 1); }, command<GameQuestExpire>(firstMango),
       QUEST_INVALID},
      {"declared done", {}, command<ResponseQuestComplete>(ids), "quest 1 log result: false -> true"},
  });
}

TEST_F(QuestsTest, DailyQuestsComeFromTheServer) {
  const std::int32_t most = catalogue().dailyStaticState->maxDailyQuests;
  ASSERT_EQ(most, 3);
  const auto two = [] {
    player().info.level = 4;
    for (const std::int32_t id : {-2, -4}) player().activeQuests.push_back(daily(id));
  };
  const auto poor = [=] { two(), player().inventory.internalSetItem({coins, 199}); };
  using Quests = std::vector<QuestPtr>;
  int told = 0;
  const Tracked listener;
  QuestManager::Instance().DailyQuestsUpdated.subscribe(&listener, [&] { ++told; });
  run({
      {"asked for", two, command<GameRequestQuests>(true), ""},
      {"too early", [] { player().info.level = 3; }, command<GameRequestQuests>(true), INSUFFICIENT_LEVEL},
      {"no more than fit", two, command<ResponseRequestQuests>(Quests{daily(-6), daily(-8)}),
       "quest -6: none -> active"},
      {"one comes again", [=] { two(), finish(-4); }, command<ResponseRequestQuests>(Quests{daily(-4)}),
       "quest -4 log result: true -> false"},
      {"replaced", two, command<GameReplaceDailyQuest>(-2), "item 4: 250 -> 50; quest -2: active -> none"},
      {"too dear", poor, command<GameReplaceDailyQuest>(-2), INSUFFICIENT_CURRENCY},
      {"not what is done", [=] { two(), finish(-2); }, command<GameReplaceDailyQuest>(-2),
       DAILY_QUEST_ALREADY_COMPLETED},
      {"not the others", two, command<GameReplaceDailyQuest>(firstMango), QUEST_IS_NOT_GENERATED},
      {"nobody's", two, command<GameReplaceDailyQuest>(-9), QUEST_INVALID},
      {"the new one", two, command<ResponseReplaceDailyQuest>(daily(-6)), "quest -6: none -> active"},
  });
  EXPECT_EQ(told, 3);
}

}  // namespace
}  // namespace quav
