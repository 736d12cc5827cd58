#include <set>

#include "app/game_fixture.h"
#include "client/local/local_data.h"
#include "client/neighbours/made_up_quests.h"
#include "client/server/command_sender.h"
#include "menus/goals/goal_list_entry.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/goals/level_up_menu_script.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "ui/core/hud_port.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

class GoalsTest : public MenuFixture {
 public:
  GoalsTest() {
    constexpr std::int32_t firstMango = 1, firstEgg = 2;
    for (const std::int32_t id : {firstMango, firstEgg}) add(*catalogue().quest(id));
    ui->hud->SyncXPAndCurrencies();
    ui->hud->ShowFeature(HudFeature::goals, true);
    run(1);
  }

  static const GameStaticState& catalogue() { return *game().getStaticData(); }
  static void add(const QuestStatic& quest) {
    QuestManager::Instance().addQuest(player(), Quest::Create(quest), false);
  }
  static void happens(QuestEventName event, std::int64_t value, int count) {
    QuestManager::Instance().triggerEvent(player(), game().getTime(), {{event, value, count}});
  }

  static constexpr std::int32_t mango = 50;
};

TEST_F(GoalsTest, WhatIsDoneIsToldAndPaid) {
  happens(QuestEventName::CRAFT_ITEM, mango, 1);
  play(R"(
expect "goals/New quest notification/Count" "2"
click "Left menu bar/goals"
expect "QUEST_FIRST_MANGO/Objective/Text" "*1/2*"
expect "QUEST_FIRST_MANGO/New quest"
expect no "Collect reward button"
click "QUEST_FIRST_MANGO/Details"
expect "menu_quest_details/Objective"
wait 0.3)");
  shoot("quest_details");
  play(R"(
click "menu_quest_details/Close"
wait no "menu_quest_details")");
  engine.scene().first<GoalMenuScript>()->UpdateList();
  run(0.1);
  EXPECT_EQ(find("New quest")->transform().scale(), Vec3(1)) << "it came long ago";
  play(R"(
click "menu_goals/Close"
wait no "menu_goals")");

  happens(QuestEventName::CRAFT_ITEM, mango, 1);
  play(R"(
expect no "goals/New quest notification"
expect "goals/Updated quest notification"
wait 1.2)");
  shoot("quest_toast");
  const std::int64_t coins = count(CoinsID());
  play(R"(
expect "Quest name" "Breakfast for Two"
click "Left menu bar/goals"
wait 0.7)");
  shoot("goals");
  play(R"(
click "menu_goals/Close"
wait no "menu_goals"
wait 1.2
expect no "goals/Updated quest notification"
click "Left menu bar/goals"
wait 0.7
expect "QUEST_FIRST_MANGO/Objective/Text" "* (2/2*"
expect "QUEST_FIRST_MANGO/Reward/Amount[1]" "+ 30"
click "Collect reward button"
expect "QUEST_FIRST_EGG"
expect no "QUEST_FIRST_MANGO"
wait 0.3)");
  shoot("goals_collected");
  EXPECT_GT(count(CoinsID()), coins);

  constexpr std::int32_t firstEgg = 2;
  const QuestPtr egg = player().getQuest(firstEgg);
  egg->recursivelyComplete();
  const auto tell = [&](const QuestGoal& goal) {
    QuestManager::Instance().QuestUpdate(egg, &goal);
    run(1.2);
  };
  tell(QuestGoal());
  EXPECT_GT(find("Quest notification")->transform().position().y, 0) << "there are no words for that goal";
  tell(egg->data->goals.goals.front());
  EXPECT_LT(find("Quest notification")->transform().position().y, 0) << "it is told above the list, too";
  play(R"(expect "QUEST_FIRST_EGG/Collect reward button")");
}

TEST_F(GoalsTest, GoalsOfTheDayCanBeExchangedAndEnd) {
  player().info.level = 6;
  player().inventory.internalSetItem({CoinsID(), 100});
  RNG dice = RNG::create(1);
  std::set<std::int64_t> wanted;  // each something else
  for (int i = 0; i < 3; ++i) {
    const QuestPtr quest = makeDailyQuests(player(), 1, game().getTime(), dice).front();
    const QuestGoal& goal = quest->data->goals.goals.front();
    EXPECT_EQ(quest->data->Title(), goal.countable()->entityName) << "or all would be called the same";
    wanted.insert(goal.value);
    QuestManager::Instance().addQuest(player(), quest, false);
  }
  EXPECT_EQ(wanted.size(), 3u);
  const QuestPtr done = player().activeQuests.back();
  done->recursivelyComplete();
  const auto dailies = [] { return QuestManager::Instance().getNumDailyQuests(player()); };
  play(R"(
click "Left menu bar/goals"
expect 1 "Collect reward button"
expect 2 "Daily cancel button"
wait 0.7)");
  shoot("goals_daily");
  auto rows = engine.scene().all<QuestListEntryScript>();
  std::ranges::sort(rows, std::greater(),
                    [](const auto* row) { return row->object().transform().worldPosition().y; });
  std::string kinds;
  for (const auto* row : rows) kinds += row->quest->isGenerated() ? 'd' : 'a';
  EXPECT_TRUE(kinds.starts_with("ddda")) << "those of the day come first, but " << kinds;
  play(R"(
click "Daily cancel button[1]"
expect "menu_popup_buy_materials"
expect no "menu_goals"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials"
click "Left menu bar/goals"
wait 0.7)");
  EXPECT_EQ(dailies(), 3);

  player().addItem(PlayerState::InventoryType::Default, CoinsID(), 400);
  play(R"(
click "Daily cancel button[1]"
expect "menu_popup_login_confirmation/Text" "*200*"
click "menu_popup_login_confirmation/Yes"
wait no "menu_popup_login_confirmation")");
  EXPECT_EQ(dailies(), 2);
  EXPECT_EQ(count(CoinsID()), 300);

  // Nobody can collect it any more, so it makes room for others, whoever opens the list or not.
  play(R"(click "menu_goals/Close")");
  ServerTime yesterday = game().getTime();
  yesterday.addSeconds(-86400);
  for (const QuestPtr& quest : player().activeQuests) {
    if (quest->isGenerated()) quest->timer = {yesterday, yesterday};
  }
  play(R"(
wait 1.5
expect no "goals/Updated quest notification")");
  EXPECT_EQ(dailies(), 0);
  play(R"(
click "Left menu bar/goals"
expect no "Daily cancel button"
expect "QUEST_FIRST_MANGO")");
}

TEST_F(GoalsTest, GoalsOfTheDayAndAirshipsAskForWhatThePlayerHasComeTo) {
  for (const std::int32_t level : {12, 20, 30}) {
    player().info.level = level;
    for (std::int32_t seed = 1; seed <= 20; ++seed) {
      RNG dice = RNG::create(seed);
      const auto quests = makeDailyQuests(player(), 3, game().getTime(), dice);
      ASSERT_EQ(quests.size(), 3u);
      for (const QuestPtr& quest : quests)
        EXPECT_GE(quest->data->goals.goals.front().countable()->level, level / 2) << level << " " << seed;
      for (const auto& [id, part] : makeAirshipOrder(level, 0, game().getTime(), dice)) {
        if (id != 0) EXPECT_GE(part->data->goals.goals.front().countable()->level, level - 20) << seed;
      }
    }
  }
}

TEST_F(GoalsTest, AnExchangeMayCostNothing) {
  auto& price = game().staticData->dailyStaticState->replacementRequirements;
  const auto usual = std::exchange(price, {});
  player().info.level = 6;
  RNG dice = RNG::create(1);
  QuestManager::Instance().addQuest(player(), makeDailyQuests(player(), 1, game().getTime(), dice).front(),
                                    false);
  play(R"(
click "Left menu bar/goals"
click "Daily cancel button"
expect no "Daily cancel button")");
  price = usual;
}

TEST_F(GoalsTest, WhatIsDoneLeavesAMarkUntilTheGoalsAreOpened) {
  play(R"(click "Left menu bar/goals")");
  happens(QuestEventName::CRAFT_ITEM, mango, 3);
  play(R"(
click "Achievements button"
click "Quests button"
click "Collect reward button"
click "menu_goals/Close"
wait no "menu_goals")");
  add(*catalogue().quest(6));
  play(R"(
expect "goals/Updated quest notification"
expect no "goals/New quest notification"
click "Left menu bar/goals"
expect no "goals/Updated quest notification"
click "menu_goals/Close"
wait no "menu_goals"
expect no "goals/Updated quest notification")");
  add(*catalogue().quest(7));
  run(0.1);
  EXPECT_NE(find("New quest notification")->transform().scale(), Vec3(1)) << "it grows as it comes";
}

TEST_F(GoalsTest, AchievementsFollowOneAnother) {
  constexpr std::int32_t choir = 1001, gardener = 1003, clover = 52;
  for (const std::int32_t id : {choir, gardener}) {
    QuestManager::Instance().addQuest(player(), Quest::Create(*catalogue().achievement(id)), true);
  }
  happens(QuestEventName::MONSTER_HATCH, 201, 10);
  happens(QuestEventName::CRAFT_ITEM, clover, 5);
  play(R"(
click "Left menu bar/goals"
click "Achievements button"
expect "ACHIEVEMENT_GARDENER/Progress bar text" "5 / 25"
expect "ACHIEVEMENT_GARDENER/Reward/Amount" "5"
wait 0.7)");
  shoot("achievements");
  play(R"(
click "ACHIEVEMENT_CHOIR/Collect reward button"
expect "ACHIEVEMENT_BIG_CHOIR/Progress bar text" "0 / 50"
expect no "ACHIEVEMENT_CHOIR")");
  happens(QuestEventName::MONSTER_HATCH, 201, 50);
  play(R"(
click "Quests button"
expect "Achievement notification"
click "Achievements button"
click "ACHIEVEMENT_BIG_CHOIR/Collect reward button"
expect no "Collect reward button"
expect no "ACHIEVEMENT_BIG_CHOIR/Progress bar"
wait 0.5)");
  shoot("achievements_done");
}

// Four monsters are wanted there after the first one: that counts among them.
TEST_F(GoalsTest, TheFirstTravellerIsOneOfTheChoir) {
  using enum QuestEventName;
  constexpr std::int32_t ring = 353, wisplet = 202, hushAtoll = 2, first = 9;
  QuestManager& quests = QuestManager::Instance();
  add(*catalogue().quest(first));
  quests.triggerEvent(player(), game().getTime(), {{STRUCTURE_OWNED, ring}});
  quests.triggerEvent(player(), game().getTime(),
                      {{TELEPORT_MONSTER_STATIC, wisplet}, {TELEPORT_ISLAND_STATIC, hushAtoll}});
  play(R"(
click "Left menu bar/goals"
click "QUEST_HUSH/Collect reward button"
expect "QUEST_HUSH_CHOIR" "*(1/4)*")");
}

TEST_F(GoalsTest, WhoComesAndGrowsCountsAndWhoIsSoldDoesNot) {
  using enum QuestEventName;
  constexpr std::int32_t wisplet = 202, suvi = 207, farm = 320;
  const QuestPtr invite = Quest::Create(*catalogue().quest(5)), care = Quest::Create(*catalogue().quest(12)),
                 improve = Quest::Create(*catalogue().quest(68));
  const auto tell = [&](const QuestEventBatch& events) {
    const QuestGoal* completed = nullptr;
    for (const QuestPtr& quest : {invite, care, improve}) quest->processEvent(events, completed);
  };
  for (const std::int32_t kind : {wisplet, suvi}) tell({{ENTITY_SELL, 0}, {MONSTER_STATIC, kind}});
  for (int i = 0; i < 3; ++i) tell({{ENTITY_SELL, 0}, {STRUCTURE_STATIC, farm}});
  EXPECT_FALSE(invite->IsDone() || care->IsDone() || improve->IsDone());
  tell({{MONSTER_HATCH, wisplet}, {ISLAND_STATIC, 1}});
  EXPECT_TRUE(invite->IsDone());
  tell({{MONSTER_STATIC, suvi}, {MONSTER_LEVEL, 2}, {ISLAND_STATIC, 1}});
  EXPECT_TRUE(care->IsDone());
  for (int level = 2; level <= 4; ++level) tell({{STRUCTURE_STATIC, farm}, {STRUCTURE_LEVEL, level}});
  EXPECT_TRUE(improve->IsDone());
}

// What can be grown or made comes last there, and would be missed behind the edge.
TEST_F(GoalsTest, EachLevelBringsSomethingAndAllOfItIsSeen) {
  constexpr std::size_t inSight = 3;
  for (std::int32_t level = 2; level <= tuning().maxPlayerLevel; ++level) {
    const auto unlocks = unlocksOf(level);
    EXPECT_FALSE(unlocks.empty()) << level;
    if (unlocks.size() <= inSight) continue;
    EXPECT_NE(unlocks.back()->getType(), EntityType::GENERIC)
        << level << " hides " << unlocks.back()->entityName << " behind " << unlocks[inSight - 1]->entityName;
  }
}

TEST_F(GoalsTest, ARowSaysWhatToDoAndHasRoomForTheRewards) {
  constexpr std::size_t lines = 3;
  for (const auto& quest : catalogue().quests.GetList())
    EXPECT_LE(quest->rewards.size(), lines) << quest->Title();
  constexpr std::int32_t inn = 33;
  add(*catalogue().quest(inn));
  play(R"(
click "Left menu bar/goals"
expect "QUEST_INN/Objective/Text" "Build the Drowsy Inn")");
}

TEST_F(GoalsTest, ANewLevelIsCelebratedBeforeTheGameGoesOnWithIt) {
  std::vector<std::int32_t> told;
  ui->hud->PlayerLevelUp.subscribe(ui, [&](std::int32_t level) { told.push_back(level); });
  play(R"(click "Left menu bar/goals")");
  // As after a start, when the last one ended before the player saw it.
  PlayerOptions& options = game().local->playerOptions;
  for (const std::int32_t level : {2, 9}) options.SetUncelebrated(level, true);
  player().info.level = 9;
  ui->hud->level->SetXpImmediate();
  play(R"(
expect no "menu_levelup"
wait 0.5
click "menu_goals/Close"
wait "menu_levelup"
expect "menu_levelup/Level label" "2"
expect "Unlock grid/WISPLET"
wait 0.1)");
  const auto firstUnlock = [this] {
    return find("Unlock grid")->children().front()->find("Animation object")->transform().position();
  };
  EXPECT_GT(firstUnlock().x, 500) << "it slides in";
  run(1.1);
  EXPECT_EQ(firstUnlock(), Vec3(0));
  shoot("level_up");
  play(R"(
at 0.1 press 536 342
wait 0.8
expect "Info popup")");
  shoot("level_up_info");
  play(R"(
at 0.1 release
wait 0.3
expect no "Info popup")");
  EXPECT_EQ(told, std::vector<std::int32_t>());
  play(R"(
click "menu_levelup/Done"
expect "menu_levelup/Level label" "9")");
  EXPECT_GT(firstUnlock().x, 500) << "also after it has waited for the other";
  run(2);
  EXPECT_EQ(told, std::vector<std::int32_t>{2});
  play(R"(
click "menu_levelup/Done"
wait no "menu_levelup")");
  EXPECT_EQ(told, (std::vector<std::int32_t>{2, 9}));
  EXPECT_TRUE(options.uncelebratedLevels.empty());
}

}  // namespace
}  // namespace quav
