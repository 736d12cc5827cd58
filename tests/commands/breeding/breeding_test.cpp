#include "commands/breeding/breeding.h"

#include "commands/command_test.h"
#include "commands/crafting/collecting.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t eggRecipe = 1220, hatchRecipe = 1240;

struct BreedingTest : CommandTest {
  BreedingTest() {
    for (const std::int32_t parent : {pipfrond, bombu}) entity(parent)->setLevel(2);
    constexpr std::int32_t tokk = 206;
    catalogue().lootTable(510)->items = {
        {EntityStaticDbRef(tokk), 70}, {EntityStaticDbRef(200), 15}, {EntityStaticDbRef(201), 15}};
  }
  std::function<void()> seed(std::int32_t seed) {
    return [=] {
      queueOf(breeder).internalClearQueue();
      queueOf(breeder).useSeed(seed);
    };
  }
  std::function<void()> done(std::int32_t structure, std::int32_t recipe) {
    return [=, this] {
      queueOf(structure).addQueue(recipe, 60, game().getTime());
      pass(60'000);
    };
  }
};

TEST_F(BreedingTest, PairsGetEggs) {
  run({
      {"of a new kind", seed(1), command<GameBreederBreed>(breeder, pipfrond, bombu),
       "player_info last_breeding_combos 0 breeding_structure_id: none -> 2; player_info "
       "last_breeding_combos 0 monster_1: none -> 7; player_info last_breeding_combos 0 monster_2: none -> "
       "8; structure 2 craft queue 0: none -> 1226 for 45 s since 1704121200000; structure 2 craft rng "
       "drawn; structure 2 craft specialized: none -> 200, 201; structure 2 craft start: 0 -> 1704121200000"},
      {"of a parent's kind", seed(3), command<GameBreederBreed>(breeder, bombu, pipfrond),
       "player_info last_breeding_combos 0 breeding_structure_id: none -> 2; player_info "
       "last_breeding_combos 0 monster_1: none -> 8; player_info last_breeding_combos 0 monster_2: none -> "
       "7; structure 2 craft queue 0: none -> 1221 for 30 s since 1704121200000; structure 2 craft rng "
       "drawn; structure 2 craft specialized: none -> 201, 200; structure 2 craft start: 0 -> 1704121200000"},
      {"of their own kind", seed(1), command<GameBreederBreed>(breeder, bombu, bombu),
       "player_info last_breeding_combos 0 breeding_structure_id: none -> 2; player_info "
       "last_breeding_combos 0 monster_1: none -> 8; player_info last_breeding_combos 0 monster_2: none -> "
       "8; structure 2 craft queue 0: none -> 1221 for 30 s since 1704121200000; structure 2 craft rng "
       "drawn; structure 2 craft specialized: none -> 201, 201; structure 2 craft start: 0 -> 1704121200000"},
      {"too young", [] { entity(bombu)->setLevel(1); }, command<GameBreederBreed>(breeder, pipfrond, bombu),
       REQUIREMENTS_NOT_MET},
      {"with a tree", {}, command<GameBreederBreed>(breeder, pipfrond, tree), REQUIREMENTS_NOT_MET},
      {"one pair too many", done(breeder, eggRecipe), command<GameBreederBreed>(breeder, pipfrond, bombu),
       INSUFFICIENT_CRAFTING_SLOTS},
      {"on a farm", {}, command<GameBreederBreed>(farm, pipfrond, bombu), INCORRECT_OBJECT_TYPE},
  });
  EXPECT_EQ(game().command<GameBreederBreed>(breeder, pipfrond, bombu)->getTargetEntityIDs(),
            (std::vector{301, 1200, 206, 200, 201, 510}));
}

// With all kinds locked that could come of it, the child takes after a parent.
TEST_F(BreedingTest, LockedKindsDoNotComeOfIt) {
  const auto lock = [](std::int32_t kind) { catalogue().getItemByID(kind)->isLocked = true; };
  lock(206);
  run({{"but the parents' kinds", seed(1), command<GameBreederBreed>(breeder, pipfrond, bombu),
        "player_info last_breeding_combos 0 breeding_structure_id: none -> 2; player_info "
        "last_breeding_combos 0 monster_1: none -> 7; player_info last_breeding_combos 0 monster_2: none -> "
        "8; structure 2 craft queue 0: none -> 1221 for 30 s since 1704121200000; structure 2 craft rng "
        "drawn; structure 2 craft specialized: none -> 200, 201; structure 2 craft start: 0 -> "
        "1704121200000"}});
  LootTableStatic* chances = catalogue().lootTable(510);
  chances->items.resize(1);
  run({{"nothing is left to draw", seed(1), command<GameBreederBreed>(breeder, pipfrond, bombu),
        "structure 2 craft queue 0: none -> 1220 for 20 s since 1704121200000; structure 2 craft rng "
        "drawn"}});
}

TEST_F(BreedingTest, EggsGoToTheHatchery) {
  run({
      {"when they are done", done(breeder, eggRecipe), command<GameBreederCollect>(breeder, nursery),
       "item 3: none -> 1; structure 2 craft queue 0: 1220 for 60 s since 1704121200000 -> none; structure 2 "
       "craft start: 1704121200000 -> 1704121260000; structure 3 craft queue 0: none -> 1240 for 10 s since "
       "1704121260000; structure 3 craft start: 0 -> 1704121260000"},
      {"too early", [] { queueOf(breeder).addQueue(eggRecipe, 60, game().getTime()); },
       command<GameBreederCollect>(breeder, nursery), NO_ITEMS_FOUND},
      {"when it is full", [&] { done(breeder, eggRecipe)(), done(nursery, hatchRecipe)(); },
       command<GameBreederCollect>(breeder, nursery), INSUFFICIENT_CRAFTING_SLOTS},
      {"when nothing hatches them any more",
       [&] {
         done(breeder, eggRecipe)();
         catalogue().recipe(hatchRecipe)->rewards.clear();
       },
       command<GameBreederCollect>(breeder, nursery), RECIPE_NOT_FOUND},
      {"or to a farm", done(breeder, eggRecipe), command<GameBreederCollect>(breeder, farm),
       INCORRECT_OBJECT_TYPE},
      {"not to where harvests go",
       [&] { done(breeder, eggRecipe)(), queueOf(breeder).specializedData = {200, 201}; },
       command<GameCraftQueueCollect>(breeder, 0), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(BreedingTest, HatchingNeedsASpot) {
  const auto hatched = done(nursery, hatchRecipe);
  run({
      {"too early", [] { queueOf(nursery).addQueue(hatchRecipe, 60, game().getTime()); },
       command<GameHatcherCollect>(nursery, 0, 0, 5, false, 0), NO_ITEMS_FOUND},
      {"another egg", hatched, command<GameHatcherCollect>(nursery, 0, 0, 5, false, 1), NO_ITEMS_FOUND},
      {"nowhere", hatched, command<GameHatcherCollect>(nursery, 0, -1, -1, false, 0), INVALID_LOCATION},
      {"on the castle", hatched, command<GameHatcherCollect>(nursery, 0, 7, 7, false, 0), INVALID_GRID_SPACE},
      {"by a tree", {}, command<GameHatcherCollect>(tree, 0, 0, 5, false, 0), INCORRECT_OBJECT_TYPE},
      {"without a bed", [&] { hatched(), catalogue().monster(200)->beds = 100; },
       command<GameHatcherCollect>(nursery, 0, 0, 5, false, 0), INSUFFICIENT_BEDS},
      {"as if it were a harvest", hatched, command<GameCraftQueueCollect>(nursery, 0), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(BreedingTest, MonstersHatchAtTheLevelOfTheirEgg) {
  using enum QuestEventName;
  listen(MONSTER_HATCH, 200);
  listen(HATCH_ELEMENT, 20);
  const JsonObject begin = player().toJson();
  for (const int count : {2, 5}) {
    catalogue().recipe(hatchRecipe)->rewards[0]->count = count;
    game().resetPlayerState(game().clientVersion, begin);
    done(nursery, hatchRecipe)();
    const auto hatch = game().command<GameHatcherCollect>(nursery, 0, 0, 5, true, 0);
    ASSERT_EQ(hatch->valid(player()), SUCCESS);
    runOnBoth(hatch);
    const auto monster = std::dynamic_pointer_cast<Monster>(hatch->placed);
    ASSERT_TRUE(monster);
    EXPECT_EQ(player().findGridItem(homeIsland, 0, 0, 5), monster);
    EXPECT_TRUE(monster->getFlip());
    EXPECT_EQ(monster->getLevel(), count - 1);
    EXPECT_EQ(getOrder(player(), monster->instanceId)->timer.start, hatch->when);
    for (const QuestEventName event : {MONSTER_HATCH, HATCH_ELEMENT})
      EXPECT_EQ(player().getQuest(-static_cast<int>(event))->log->count, count == 2 ? 1 : 0);
  }
}

}  // namespace
}  // namespace quav
