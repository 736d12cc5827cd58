#include "model/player/entities/crafting_queue.h"

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "model/ports/notification_port.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr ServerTime at(std::int64_t seconds) { return ServerTime(1000000000 + seconds * millisPerSecond); }

struct QueueTest : testing::Test {
  RecipeStatic& recipe(std::int32_t id, std::int32_t seconds) {
    auto made = std::make_shared<RecipeStatic>();
    made->databaseId = id;
    made->baseTime = seconds;
    catalogue->addRecipe(made);
    return *made;
  }

  TestCatalogue catalogue;
  CraftingQueue queue;
};

TEST_F(QueueTest, ItemsRunOneAfterAnother) {
  queue.addQueue(1, 60, at(0));
  queue.addQueue(2, 120, at(10));
  EXPECT_EQ(queue.startTime, at(0));
  for (const auto& [elapsed, seconds] : {std::pair{59999, 60}, {60000, 180}, {500000, 180}}) {
    EXPECT_EQ(queue.totalSecondsForNextItem(elapsed), seconds);
  }
  // The second has waited for longer than it takes, but nobody has worked on it yet.
  GameServerState::Instance().updateFrameTime(at(60));
  queue.addQueue(4, 5, at(20));
  EXPECT_EQ(queue.pop().recipeId, 1);
  EXPECT_EQ(queue.startTime, at(60));
  queue.internalCancelItem(1, at(60));
  // What comes when all is done starts at once.
  queue.addQueue(3, 10, at(270));
  EXPECT_EQ(queue.startTime, at(150));
  EXPECT_EQ(queue.pop(5).recipeId, 2);
}

TEST_F(QueueTest, ItemsRunSideBySideInSomeStructures) {
  queue.isSeparateTimer = true;
  queue.addQueue(1, 600, at(0));
  queue.addQueue(2, 60, at(5));
  GameServerState::Instance().updateFrameTime(at(100));
  EXPECT_EQ(queue.pop().recipeId, 2);  // done before the first
  EXPECT_EQ(queue.startTime, at(5));
  GameServerState::Instance().staticDataVersion = 14343;
  queue.pop();
  EXPECT_EQ(queue.startTime, at(605));
}

TEST_F(QueueTest, NoTimeIsLeftBelowNothing) {
  queue.addQueue(1, 60, at(0));
  EXPECT_EQ(queue.remainingTimeAtIndex(0, 70000), 0);
  queue.internalSpeedup(-1000);
  EXPECT_EQ(queue.startTime, at(0));
  GameServerState::Instance().staticDataVersion = 14750;
  EXPECT_EQ(queue.remainingTimeAtIndex(0, 70000), -10000);
  queue.internalSpeedup(-1000);
  EXPECT_EQ(queue.startTime, at(1));
}

TEST_F(QueueTest, TimesAreScaled) {
  queue.internalAddQueue(recipe(10, 100), at(0), 1.5);
  EXPECT_EQ(queue.getTotalSecondsAtIndex(0), 66);
  queue.addQueue(11, 40, at(0));  // a recipe that is gone keeps its time
  queue.internalModifyTotalTime(0);
  EXPECT_EQ(queue.getTotalSecondsAtIndex(0), 100);
  EXPECT_EQ(queue.getTotalSecondsAtIndex(1), 40);

  CraftingQueue whirlpool;
  whirlpool.internalAddCustom(10, at(0), 2);  // 10 seconds, not the recipe 10
  whirlpool.internalModifyTotalTime(1, false);
  EXPECT_EQ(whirlpool.getTotalSecondsAtIndex(0), 10);
}

TEST_F(QueueTest, WhatIsNotThereThrows) {
  EXPECT_THROW(queue.pop(), RangeError);
  EXPECT_THROW(queue.internalCancelItem(0, at(0)), RangeError);
  EXPECT_THROW(queue.getStartTimeAtIndex(-1), RangeError);
  EXPECT_EQ(queue.peek(), nullptr);
}

TEST_F(QueueTest, ReadsBackWhatItWrites) {
  queue.useSeed(9);
  queue.addQueue(1, 60, at(0));
  EXPECT_FALSE(queue.toJson().containsKey("specialized"));
  queue.specializedData = {4, 5};
  CraftingQueue again;
  readRecord(again, -1, queue.toJson());
  EXPECT_EQ(again.toJson().ToString(), queue.toJson().ToString());
  EXPECT_EQ(again.rng, queue.rng);
}

struct Notes : NotificationPort {
  void scheduleLocalNotification(const WorkNotification& note) override { due.push_back(note.due); }
  void cancelFutureLocalNotification(const WorkNotification& note) override { std::erase(due, note.due); }
  std::vector<ServerTime> due;
};

TEST_F(QueueTest, TheDeviceTellsWhenWorkIsDone) {
  const auto notes = std::make_shared<Notes>();
  NotificationPort::install(notes);
  catalogue.add<StructureStatic>(300).isSeparateTimer = true;
  Structure structure(300, 1, 0);
  const RecipeStatic& quick = recipe(10, 60);
  structure.internalQueueRecipe(quick, at(0), 1.0);
  structure.internalQueueRecipe(quick, at(5), 2.0);
  EXPECT_EQ(notes->due, (std::vector{at(60), at(35)}));
  structure.craftingQueue.CancelNotifications(structure);
  EXPECT_TRUE(notes->due.empty());
  // The second began at 5 for 30 seconds.
  structure.craftingQueue.handleNotificationLogic(quick, at(15), 2.0, structure);
  structure.craftingQueue.handleNotificationLogic(quick, at(34), 1.0, structure);
  EXPECT_EQ(notes->due, std::vector{at(25)});
  notes->due.clear();
  GameServerState::isForFrontEnd = false;
  structure.internalQueueRecipe(quick, at(5), 1.0);
  GameServerState::isForFrontEnd = true;
  EXPECT_TRUE(notes->due.empty());
  NotificationPort::install(nullptr);
}

TEST_F(QueueTest, NotificationsNameTheMonsterAndNeverStopTheGame) {
  struct Subjects : NotificationPort {
    void scheduleLocalNotification(const WorkNotification& note) override {
      subjects.push_back(note.subject.getDatabaseID());
      throw Error("the device has had enough");
    }
    std::vector<std::int32_t> subjects;
  };
  const auto notes = std::make_shared<Subjects>();
  NotificationPort::install(notes);
  catalogue->playerStaticState = createFromJson<PlayerStateStatic>(
      -1, readJson(R"({"startingIslands": [], "startingInv": [], "rift": 300})"));
  catalogue.add<StructureStatic>(300);
  catalogue.add<MonsterStatic>(200);
  catalogue.add<MonsterStatic>(220).originalMonsterRef.setId(200);
  catalogue.add<MonsterStatic>(230);
  Structure rift(300, 1, 0);
  for (const std::int32_t result : {220, 230}) {
    rift.craftingQueue.specializedData = {0, result};
    rift.internalQueueRecipe(recipe(10, 60), at(0), 1.0);
  }
  EXPECT_EQ(notes->subjects, (std::vector{200, 230}));
  NotificationPort::install(nullptr);
}

}  // namespace
}  // namespace quav
