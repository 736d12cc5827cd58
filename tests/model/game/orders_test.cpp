#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/played_game.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

struct OrderTest : testing::Test, PlayedGame {};

TEST_F(OrderTest, OrdersFollowTheGenerator) {
  QuestManagerBase& quests = game().getQuestManager();
  player().info.level = 8;
  Monster monster(monsterKind, 77);
  monster.setLevel(9);
  const auto twin = player().deepCopy();
  RNG rng = *player().questRNG;
  const QuestPtr order = quests.createQuestOrder(player(), monster, homeIsland).at(77);
  EXPECT_EQ(quests.createQuestOrder(*twin, monster, homeIsland).at(77)->toJson().ToString(),
            order->toJson().ToString());

  // Fewer goals first, then an item and a count for each, and the reward at last.
  const auto items = GameStaticState::filterOrderFlag(
      GameStaticState::filterLevel(game().getStaticData()->itemsOfType(EntityType::GENERIC), 4, 8), true);
  int goals = 3;
  for (int i = 0; i < 2; ++i) goals -= rng.rand(100) < 40;
  std::vector<std::int64_t> wanted;
  for (int i = 0; i < goals; ++i) {
    std::int32_t id;
    do id = items.at(rng.rand(static_cast<std::int32_t>(items.size())))->getDatabaseID();
    while (std::ranges::count(wanted, id));
    wanted.push_back(id);
    rng.randd();
  }
  rng.randd();
  std::vector<std::int64_t> asked;
  for (const QuestGoal& goal : order->data->goals.goals) asked.push_back(goal.value);
  EXPECT_EQ(asked, wanted);
  EXPECT_EQ(*player().questRNG, rng);
}

TEST_F(OrderTest, EveryMonsterFindsSomethingToWant) {
  for (std::int32_t level = 1; level <= tuning().maxPlayerLevel; ++level) {
    player().info.level = level;
    for (std::int32_t monsterLevel = 1; monsterLevel <= tuning().maxMonsterLevel; ++monsterLevel) {
      Monster monster(monsterKind, 77);
      monster.setLevel(monsterLevel);
      const QuestPtr order = game().getQuestManager().createQuestOrder(player(), monster, homeIsland).at(77);
      EXPECT_FALSE(order->data->goals.goals.empty()) << level << " " << monsterLevel;
    }
  }
}

TEST_F(OrderTest, UpgradesAskForWholeHundredsOfCoins) {
  const auto structure = std::dynamic_pointer_cast<Structure>(player().findEntity(homeIsland, castle));
  const_cast<StructureStatic*>(structure->getStructureStatic())
      ->upgradeRecipe = {};  // so that nothing but coins is asked for
  for (const auto& [cost, asked] : {std::pair{250, 200}, {99, 100}, {100, 100}}) {
    const_cast<XPTable&>(*tuning().structureUpgrade_levelCost).overrideValues[structure->getLevel()] =
        cost * 1000;
    const OrderMap orders = game().getQuestManager().createQuestOrder(player(), *structure, homeIsland);
    const QuestGoal& goal = orders.at(structure->instanceId)->data->goals.goals.back();
    EXPECT_EQ(goal.value, coins);
    EXPECT_EQ(goal.count.count, asked);
  }
}

}  // namespace
}  // namespace quav
