#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/quests/quest_validation.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

using enum QuestEventName;
using Goal = QuestGoal;

Goal leaf(QuestEventName event, std::int64_t value, Goal::Counter count = {}) {
  return {event, Goal::OperatorType::OpEqual, value, count};
}
Goal node(Goal::GoalType type, std::vector<Goal> goals, std::int64_t count = 1) {
  Goal made;
  made.goalType = type;
  made.goals = std::move(goals);
  made.count.count = count;
  return made;
}

struct QuestTest : testing::Test, ContentGame {
  QuestPtr quest(Goal goals, std::int32_t properties = QuestStatic::PROP_VISIBLE) {
    const auto definition = QuestStatic::Create();
    definition->databaseId = -5;
    definition->goals = std::move(goals);
    definition->properties = properties;
    return Quest::Create(definition);
  }
  bool process(Quest& one, const QuestEventBatch& events) {
    const QuestGoal* completed = nullptr;
    return one.processEvent(events, completed);
  }
  QuestPtr again(const Quest& one) { return Quest::Create(-1, readJson(one.toJson().ToString()), false); }
};

TEST_F(QuestTest, TreesCountWhatTheyWait) {
  const Goal hatch = leaf(MONSTER_HATCH, 7), onIsland = leaf(ISLAND_STATIC, 2);
  const QuestEvent seven(MONSTER_HATCH, 7), island(ISLAND_STATIC, 2);
  const Goal atLeastTen(PLAYER_LEVEL, Goal::OperatorType::OpGreaterEqual, 10, {});
  struct Case {
    const char* what;
    Goal goals;
    std::vector<QuestEventBatch> batches;
    std::size_t doneAfter;  // 0 for never
  };
  for (const Case& one : std::initializer_list<Case>{
           {"adds up",
            leaf(CRAFT_ITEM, 55, {Goal::CounterType::Count, 3}),
            {{{CRAFT_ITEM, 55}}, {{CRAFT_ITEM, 56}}, {{CRAFT_ITEM, 55}}, {{CRAFT_ITEM, 55}}},
            4},
           {"counts of events",
            leaf(CRAFT_ITEM, 55, {Goal::CounterType::Count, 3}),
            {{{CRAFT_ITEM, 55, 3}}},
            1},
           {"compares", atLeastTen, {{{PLAYER_LEVEL, 9}}, {{PLAYER_LEVEL, 10}}}, 2},
           {"different ones",
            {HATCH_ELEMENT, Goal::OperatorType::OpAny, 0, {Goal::CounterType::Unique, 2}},
            {{{HATCH_ELEMENT, 1}}, {{HATCH_ELEMENT, 1}}, {{HATCH_ELEMENT, 3}}},
            3},
           {"together",
            node(Goal::GoalType::BooleanAND, {hatch, onIsland}),
            {{seven}, {island}, {seven, island}},
            3},
           {"one by one", node(Goal::GoalType::CompleteAll, {hatch, onIsland}), {{seven}, {island}}, 2},
           {"again and again",
            node(Goal::GoalType::CompleteAll, {hatch, onIsland}, 3),
            {{seven}, {island}, {seven}, {island}},
            4},
           {"either", node(Goal::GoalType::BooleanOR, {hatch, onIsland}), {{island}}, 1},
           {"none of none", node(Goal::GoalType::CompleteAny, {}), {{seven}}, 0},
       }) {
    const QuestPtr played = quest(one.goals);
    std::size_t doneAfter = 0;
    for (std::size_t i = 0; i < one.batches.size() && !doneAfter; ++i) {
      const std::string before = played->toJson().ToString();
      const bool wouldComplete = played->wouldComplete(one.batches[i]);
      EXPECT_EQ(played->toJson().ToString(), before) << one.what;
      process(*played, one.batches[i]);
      EXPECT_EQ(played->IsDone(), wouldComplete) << one.what;
      if (played->IsDone()) doneAfter = i + 1;
    }
    EXPECT_EQ(doneAfter, one.doneAfter) << one.what;
    EXPECT_EQ(again(*played)->toJson().ToString(), played->toJson().ToString()) << one.what;
  }
}

TEST_F(QuestTest, CollectingAsksWhatThePlayerHolds) {
  game().setPlayer(std::make_shared<PlayerState>());
  const std::int64_t held = game().activePlayer->inventory.count(coins);
  const QuestPtr rich = quest(leaf(IN_INVENTORY, coins, {Goal::CounterType::Collect, held + 5}));
  game().activePlayer->activeQuests.push_back(rich);
  game().activePlayer->addItem(PlayerState::InventoryType::Default, coins, 5);
  EXPECT_FALSE(rich->IsDone());  // quests hear of it before it is counted
  game().activePlayer->addItem(PlayerState::InventoryType::Default, coins, 1);
  EXPECT_TRUE(rich->IsDone());
}

TEST_F(QuestTest, GoalsReadAsTheyWereWritten) {
  const char* text = R"({"goalType":3, "count":1, "goals":[)"
                     R"({"goalType":0, "count":2, "unique":true, "event":3, "op":1, "value":"12"}, )"
                     R"({"goalType":0, "description":"D", "count":7, "collect":true, "event":5, "op":0, )"
                     R"("value":"-9223372036854775808"}]})";
  const Goal goal(readJson(text));
  EXPECT_EQ(goal.toJson().ToString(), text);
  EXPECT_EQ(goal.goals[0].quantity(), 2);
  std::vector<QuestEventName> events;
  goal.CollectEvents(events);
  EXPECT_EQ(events, (std::vector{MONSTER_HATCH, MONSTER_FEED_ORDER}));

  EXPECT_EQ(leaf(CHROMATIC_RIFT, 200).Type(), Goal::EventType::NoneType);
  EXPECT_EQ(leaf(MONSTER_HATCH, 200).Type(), Goal::EventType::DataType);

  std::string deep = R"({"goalType":1, "goals":[]})";
  for (int i = 0; i < 20; ++i) deep = R"({"goalType":1, "goals":[)" + deep + "]}";
  int depth = 1;
  const Goal read(readJson(deep));
  for (const Goal* one = &read; !one->goals.empty(); one = &one->goals[0]) ++depth;
  EXPECT_EQ(depth, Goal::deepest);

  EXPECT_THROW(Goal(readJson(R"({"goalType":0})")), NullAccessError);
  EXPECT_THROW(Goal(readJson(R"({"goalType":0, "value":"x"})")), FormatError);
  EXPECT_THROW(Goal(readJson(R"({"goalType":1})")), Error);
}

TEST_F(QuestTest, DescriptionsAreFilled) {
  game().setPlayer(std::make_shared<PlayerState>());
  game().activePlayer->inventory.internalSetItem({coins, 1234});
  Goal all = node(Goal::GoalType::CompleteAll, {leaf(MONSTER_STATIC, 200), leaf(MONSTER_STATIC, 201)}, 0);
  all.description = "{MONSTER_STATIC} and {MONSTER_STATIC}";
  EXPECT_EQ(all.Description(), "{200} and {201}");
  Goal collect = leaf(IN_INVENTORY, coins, {Goal::CounterType::Collect, 5000});
  collect.description = "{count} of {total}";
  EXPECT_EQ(collect.Description(), "1,234 of 5,000");
}

TEST_F(QuestTest, WhatTheCatalogueDroppedIsKeptUntouched) {
  const char* retired = R"({"quest_id":4711, "log":{"result":false, "goals":[]}, "isNew":false})";
  const QuestPtr quest = Quest::Create(-1, readJson(retired), false);
  EXPECT_EQ(quest->getStaticQuest(), nullptr);
  EXPECT_FALSE(process(*quest, {{COUNT, 1}}));
  EXPECT_EQ(quest->toJson().ToString(), retired);
}

TEST_F(QuestTest, ValuesAreSavedOnlyWhereTheQuestSaysSo) {
  for (const bool areSaved : {true, false}) {
    const auto definition = QuestStatic::Create();
    definition->databaseId = -1;
    definition->goals = {HATCH_ELEMENT, Goal::OperatorType::OpAny, 0, {Goal::CounterType::Unique, 9}};
    definition->genericDataType =
        areSaved ? QuestGenericDataType::TYPE_UNIQUE : QuestGenericDataType::TYPE_NONE;
    const QuestPtr quest = Quest::Create(definition);
    process(*quest, {{HATCH_ELEMENT, 5}});
    EXPECT_EQ(again(*quest)->log->uniques,
              areSaved ? std::vector<std::int64_t>{5} : std::vector<std::int64_t>());
  }
}

TEST_F(QuestTest, EventsThatAdvancedItGoOnToWhatFollows) {
  const QuestPtr kept = quest(leaf(COUNT, 1), QuestStatic::PROP_PASSTHROUGH);
  EXPECT_FALSE(process(*kept, {{TELEPORT, 0}}));
  EXPECT_TRUE(process(*kept, {{TELEPORT, 0}, {COUNT, 1}}));
  const std::vector<QuestEventBatch> passed = {{{TELEPORT, 0}, {COUNT, 1}}};
  EXPECT_EQ(again(*kept)->passedEvents, passed);
}

TEST_F(QuestTest, TimedOnesOpenLater) {
  const auto definition = QuestStatic::Create();
  definition->startTime = 10;
  definition->endTime = 3600;
  const EventTimer timer = Quest::Create(definition)->timer;
  EXPECT_EQ(timer.start.getLong(), start + 10'000);
  EXPECT_EQ(timer.end.getLong(), start + 3'610'000);
}

TEST_F(QuestTest, TwoOrdersOfOneEntityCannotBeRead) {
  const std::string order = R"({"monster":3, "quest":)" + quest(leaf(COUNT, 1))->toJson().ToString() + "}";
  EXPECT_EQ(jsonToDict(-1, readJson("{\"a\":[" + order + "]}").getJsonArray("a")).size(), 1u);
  EXPECT_THROW(jsonToDict(-1, readJson("{\"a\":[" + order + "," + order + "]}").getJsonArray("a")),
               ArgumentError);
}

// --- the manager

struct QuestManagerTest : QuestTest {
  QuestManagerTest() { game().setPlayer(player); }
  QuestPtr addQuest(std::int32_t properties = 0, bool isAchievement = false) {
    const QuestPtr made = quest(leaf(COUNT, 1), properties);
    quests.addQuest(*player, made, isAchievement);
    return made;
  }
  bool trigger() { return quests.triggerEvent(*player, game().getTime(), {{COUNT, 1}}); }

  std::shared_ptr<PlayerState> player = std::make_shared<PlayerState>();
  QuestManager& quests = QuestManager::Instance();
  Tracked listener;
};

TEST_F(QuestManagerTest, EventsReachWhoeverMayHear) {
  const QuestPtr open = addQuest(), disabled = addQuest(QuestStatic::PROP_DISABLED), late = addQuest(),
                 achievement = addQuest(0, true), order = quest(leaf(COUNT, 1));
  late->timer = order->timer = EventTimer(ServerTime(start + 1), {});
  quests.addDynamicOrder(*player, order, 9);
  quests.active = false;
  EXPECT_FALSE(trigger());
  quests.active = true;
  EXPECT_TRUE(trigger());
  EXPECT_TRUE(open->IsDone() && achievement->IsDone() && order->IsDone());
  EXPECT_FALSE(disabled->IsDone() || late->IsDone());
}

TEST_F(QuestManagerTest, ListenersMayChangeTheLists) {
  const QuestPtr first = addQuest(), second = addQuest();
  QuestPtr added;
  quests.QuestUpdate.subscribe(&listener, [&](const QuestPtr& done, const QuestGoal* goal) {
    EXPECT_EQ(done, first);
    EXPECT_EQ(goal, &first->data->goals);
    quests.collectQuest(*player, first);
    quests.collectQuest(*player, second);
    added = addQuest();
  });
  trigger();
  EXPECT_FALSE(second->IsDone());
  EXPECT_FALSE(added->IsDone());
  EXPECT_EQ(player->activeQuests, std::vector{added});
  EXPECT_TRUE(player->collectedQuests.empty());  // made-up quests are not remembered
}

TEST_F(QuestManagerTest, ObsoleteQuestsAreNotHandedOut) {
  const auto definition = QuestStatic::Create();
  definition->isObsolete = true;
  for (const int version : {10632, 10631}) {
    game().staticDataVersion = version;
    quests.addQuest(*player, Quest::Create(definition), false);
    EXPECT_EQ(player->activeQuests.size(), version == 10632 ? 0u : 1u);
  }
}

TEST_F(QuestManagerTest, SavedQuestsFollowTheCatalogue) {
  const QuestPtr retired = Quest::Create(-1, readJson(R"({"quest_id":4711})"), false);
  const QuestPtr daily = addQuest();
  player->activeQuests.push_back(retired);
  player->activeAchievements.push_back(retired);
  player->collectedQuests = {1, 3};
  EXPECT_TRUE(validateQuests(player, game().getTime()));
  EXPECT_TRUE(validateAchievements(player));
  EXPECT_EQ(player->activeQuests[0], daily);
  EXPECT_TRUE(player->getQuest(10)) << "it follows the third one";
  EXPECT_FALSE(player->getQuest(4711));
  EXPECT_FALSE(player->getAchievement(4711));
  EXPECT_FALSE(validateQuests(player, game().getTime()));
  EXPECT_FALSE(validateAchievements(player));
}

}  // namespace
}  // namespace quav
