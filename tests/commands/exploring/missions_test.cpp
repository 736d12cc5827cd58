#include "commands/exploring/missions.h"

#include "commands/command_test.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t cave = 304, wishingWell = 3379, deconstructor = 3548;
constexpr std::int32_t shellWish = 1320, mangoWish = 1321, humWish = 1322, drumRecipe = 1125, drum = 72;

TEST_F(CommandTest, MonstersExploreTheCave) {
  const std::int32_t hole = build(cave);
  const auto busy = [=] { queueOf(hole).addQueue(1310, 60, game().getTime()); };
  run({
      {"by their genes",
       {},
       command<GameExploreCave>(hole, pipfrond),
       "monster 7 busy: false -> true; structure 19 craft queue 0: none -> 1310 for 120 s since "
       "1704121200000; structure 19 craft specialized: none -> 1310, 1300, 7; structure 19 craft start: 0 -> "
       "1704121200000"},
      {"one at a time", [=] { busy(), queueOf(hole).slotCount = 2; }, command<GameExploreCave>(hole, bombu),
       INSUFFICIENT_CRAFTING_SLOTS},
      {"of the farm", {}, command<GameExploreCave>(farm, pipfrond), INCORRECT_OBJECT_TYPE},
      {"no trees", {}, command<GameExploreCave>(hole, tree), INCORRECT_OBJECT_TYPE},
  });
  auto& recipes = catalogue().structure(cave)->recipeBook.recipes;
  std::erase(recipes, RecipeStaticDbRef(1300));
  run({{"not when it has nothing for them", {}, command<GameExploreCave>(hole, pipfrond), RECIPE_NOT_FOUND}});
}

TEST_F(CommandTest, WishesCostSomething) {
  const std::int32_t well = build(wishingWell);
  player().info.level = 2;
  run({
      {"coins",
       {},
       command<GameMakeAWish>(well, shellWish),
       "item 4: 250 -> 200; structure 19 craft queue 0: none -> 1320 for 60 s since 1704121200000; structure "
       "19 craft specialized: none -> 1320; structure 19 craft start: 0 -> 1704121200000"},
      {"more than the player has", {}, command<GameMakeAWish>(well, mangoWish), INSUFFICIENT_CURRENCY},
      {"too early", {}, command<GameMakeAWish>(well, humWish), INSUFFICIENT_LEVEL},
      {"of the kitchen", {}, command<GameMakeAWish>(well, 1110), RECIPE_NOT_FOUND},
      {"to a farm", {}, command<GameMakeAWish>(farm, shellWish), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CommandTest, ThingsAreTakenApart) {
  const std::int32_t press = build(deconstructor);
  player().info.level = 8;
  player().inventory.internalSetItem({drum, 1});
  run({
      {"a drum",
       {},
       command<GameDeconstructItem>(press, drumRecipe),
       "item 72: 1 -> none; structure 19 craft queue 0: none -> 3557 for 60 s since 1704121200000; structure "
       "19 craft specialized: none -> 1125; structure 19 craft start: 0 -> 1704121200000"},
      {"which is not there", [] { player().inventory.internalSetItem({drum, 0}); },
       command<GameDeconstructItem>(press, drumRecipe), INSUFFICIENT_CURRENCY},
      {"by a farm", {}, command<GameDeconstructItem>(farm, drumRecipe), INCORRECT_OBJECT_TYPE},
  });
  const auto apart = game().command<GameDeconstructItem>(press, drumRecipe);
  PlayerStateStatic& tuning = *catalogue().playerStaticState;
  const std::int32_t value = apart->diamondCost(player());
  tuning.deconstructorMusicEssenceModifier = 2 * value;  // half an essence is one
  tuning.deconstructorElementalEssenceModifier = 0;
  tuning.deconstructorIngredientRewardChance = 100;
  EXPECT_EQ(apart->musicEssenceReward(player()), 1);
  EXPECT_EQ(apart->elementalEssencesReward(player()), 0);
  const InventoryEntityList shown = apart->reward(player());
  EXPECT_EQ(listToString(&shown), "[[143, 1], [54, 2], [80, 2]]");
}

}  // namespace
}  // namespace quav
