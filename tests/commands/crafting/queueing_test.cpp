#include "commands/crafting/queueing.h"

#include "commands/buying_missing.h"
#include "commands/command_test.h"
#include "commands/entities/buying_entities.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/coupon_list.h"
#include "model/rules/coupons.h"
#include "model/rules/prices.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t diamonds = 2, kitchen = 321, mixer = 305, fireEssence = 114, earthEssence = 15;
constexpr std::int32_t mangoRecipe = 1100, cloverRecipe = 1102, mushroomRecipe = 1104, jamRecipe = 1110;

void hold(std::int32_t item, std::int64_t count) {
  PlayedGame::player().inventory.internalSetItem({item, count});
}

TEST_F(CommandTest, RecipesGoIntoQueues) {
  const std::int32_t stove = build(kitchen);
  player().info.level = 2;
  RecipeStatic* jam = catalogue().recipe(jamRecipe);
  run({
      {"for coins",
       {},
       command<GameCraftQueueAdd>(farm, cloverRecipe),
       "item 4: 250 -> 246; structure 4 craft queue 0: none -> 1102 for 45 s since 1704121200000; structure "
       "4 craft start: 0 -> 1704121200000"},
      {"of ingredients",
       {},
       command<GameCraftQueueAdd>(stove, jamRecipe),
       "item 50: 3 -> 1; structure 19 craft queue 0: none -> 1110 for 45 s since 1704121200000; structure 19 "
       "craft start: 0 -> 1704121200000"},
      {"without them", [] { hold(mango, 1); }, command<GameCraftQueueAdd>(stove, jamRecipe),
       REQUIREMENTS_NOT_MET},
      {"of another structure", {}, command<GameCraftQueueAdd>(farm, jamRecipe), RECIPE_NOT_FOUND},
      {"of a higher level", {}, command<GameCraftQueueAdd>(farm, mushroomRecipe), INSUFFICIENT_LEVEL},
      {"without a slot", [] { queueOf(farm).slotCount = 0; }, command<GameCraftQueueAdd>(farm, mangoRecipe),
       INSUFFICIENT_CRAFTING_SLOTS},
      {"where there is always a slot", {}, command<GameCraftQueueAdd>(1, mangoRecipe), RECIPE_NOT_FOUND},
      {"of no use", {}, command<GameCraftQueueAdd>(farm, mango), INCORRECT_OBJECT_TYPE},
      {"by a tree", {}, command<GameCraftQueueAdd>(tree, mangoRecipe), INCORRECT_OBJECT_TYPE},
  });
  jam->rewardable = true;
  run({{"not learnt", {}, command<GameCraftQueueAdd>(stove, jamRecipe), RECIPE_NOT_FOUND},
       {"learnt", [] { hold(jamRecipe, 1); }, command<GameCraftQueueAdd>(stove, jamRecipe),
        "item 50: 3 -> 1; structure 19 craft queue 0: none -> 1110 for 45 s since 1704121200000; structure "
        "19 craft start: 0 -> 1704121200000"}});
  jam->isLocked = true;
  run({{"locked", {}, command<GameCraftQueueAdd>(stove, jamRecipe), ENTITY_LOCKED}});
}

TEST_F(CommandTest, OffersLowerWhatMaterialsCost) {
  const auto half = Offer::Create(-1, getCoupon(1).toJson().build());
  half->databaseId = 10;
  half->goldMultiplier = half->timeMultiplier = 200;
  game().couponList->addCoupon(half);
  const auto craft = game().command<GameCraftQueueAdd>(farm, mushroomRecipe);
  craft->setOffer(*half);
  EXPECT_EQ(craft->cost(player())[0]->count, 5);
  game().clientVersion = 17577;
  EXPECT_EQ(craft->cost(player())[0]->count, 10);
  EXPECT_EQ(craft->getCraftTimeWithoutCoupon(), 150);
  EXPECT_EQ(craft->getCraftTime(), 75);
  entity(farm)->setLevel(6);
  EXPECT_EQ(craft->getCraftTimeWithoutCoupon(), 100);
}

TEST_F(CommandTest, TwoItemsAreMixed) {
  const std::int32_t pool = build(mixer);
  player().info.level = 3;
  hold(fireEssence, 1);
  hold(earthEssence, 1);
  run({
      {"into a new one",
       {},
       command<GameCraftQueueAddPair>(pool, earthEssence, fireEssence),
       "item 114: 1 -> none; item 15: 1 -> none; structure 19 craft queue 0: none -> 120 for 120 s since "
       "1704121200000; structure 19 craft specialized: none -> 1330, 15, 114; structure 19 craft start: 0 -> "
       "1704121200000"},
      {"for nothing",
       {},
       command<GameCraftQueueAddPair>(pool, fireEssence, mango),
       "item 114: 1 -> none; item 50: 3 -> 2; structure 19 craft queue 0: none -> 3650 for 3650 s since "
       "1704121200000; structure 19 craft specialized: none -> 0, 114, 50; structure 19 craft start: 0 -> "
       "1704121200000"},
      {"a pair",
       {},
       command<GameCraftQueueAddPair>(pool, mango, mango),
       "item 50: 3 -> 1; structure 19 craft queue 0: none -> 3300 for 3300 s since 1704121200000; structure "
       "19 craft specialized: none -> 0, 50, 50; structure 19 craft start: 0 -> 1704121200000"},
      {"only one of a pair",
       {},
       command<GameCraftQueueAddPair>(pool, fireEssence, fireEssence),
       NO_ITEMS_FOUND},
      {"while it mixes",
       [=] {
         queueOf(pool).slotCount = 3;
         queueOf(pool).addQueue(60, 60, game().getTime());
       },
       command<GameCraftQueueAddPair>(pool, mango, mango), INSUFFICIENT_CRAFTING_SLOTS},
      {"too early", [] { player().info.level = 2; }, command<GameCraftQueueAddPair>(pool, mango, mango),
       INSUFFICIENT_LEVEL},
      {"by a farm", {}, command<GameCraftQueueAddPair>(farm, mango, mango), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CommandTest, WorkIsCancelled) {
  const auto twoMangos = [] {
    queueOf(farm).addQueue(mangoRecipe, 60, game().getTime());
    queueOf(farm).addQueue(cloverRecipe, 70, game().getTime());
  };
  run({{"the first", twoMangos, command<GameCraftQueueCancel>(farm, 0),
        "structure 4 craft queue 0: 1100 for 60 s since 1704121200000 -> 1102 for 70 s since 1704121200000; "
        "structure 4 craft queue 1: 1102 for 70 s since 1704121200000 -> none"},
       {"one that is not there", twoMangos, command<GameCraftQueueCancel>(farm, 2), NO_ITEMS_FOUND},
       {"a tree's", {}, command<GameCraftQueueCancel>(tree, 0), INCORRECT_OBJECT_TYPE}});
}

// --- buying what is missing

TEST_F(CommandTest, WhatIsMissingIsBought) {
  const std::int32_t stove = build(kitchen);
  player().info.level = 2;
  hold(mango, 0);
  using Wrapped = std::shared_ptr<ServerCommand>;
  const auto buyFor = [](auto child) {
    return [=] { return game().command<GameDiamondsBuyMissing>(Wrapped(child())); };
  };
  const auto jam = buyFor(command<GameCraftQueueAdd>(stove, jamRecipe));
  run({
      {"and used",
       {},
       jam,
       "item 2: 10 -> 8; structure 19 craft queue 0: none -> 1110 for 45 s since 1704121200000; structure 19 "
       "craft start: 0 -> 1704121200000"},
      {"when nothing is missing", [] { hold(mango, 2); }, jam, INVALID_COST_LIST},
      {"for too much", [] { hold(diamonds, 0); }, jam, INSUFFICIENT_CURRENCY},
      {"for what cannot be done", [=] { queueOf(stove).slotCount = 0; }, jam, INSUFFICIENT_CRAFTING_SLOTS},
      {"for nothing", {}, [] { return game().command<GameDiamondsBuyMissing>(); }, INVALID_COST_LIST},
      {"for an entity, which has a command of its own", [] { hold(coins, 0); },
       buyFor(command<GameEntityBuy>(kitchen, homeIsland, 1, 0, 0, false)), INVALID_COST_LIST},
      {"alone", {}, command<GameCraftBuyMissing>(jamRecipe), "item 2: 10 -> 8; item 50: none -> 2"},
      {"for what is no recipe", {}, command<GameCraftBuyMissing>(diamonds), RECIPE_NOT_FOUND},
      {"alone, for too much", [] { hold(diamonds, 0); }, command<GameCraftBuyMissing>(jamRecipe),
       INSUFFICIENT_CURRENCY},
  });

  hold(diamonds, 10);
  const auto offered = std::static_pointer_cast<GameDiamondsBuyMissing>(jam());
  hold(mango, 1);
  EXPECT_EQ(offered->valid(player()), SUCCESS);
  const InventoryEntityList whole = offered->combinedCost(player());
  ASSERT_EQ(whole.size(), 2u);
  EXPECT_EQ(whole[0]->getDatabaseID(), diamonds);
  EXPECT_EQ(whole[1]->count, 1);  // which the player has
  EXPECT_EQ(offered->valid(player()), SUCCESS);
  hold(mango, 0);
  EXPECT_EQ(offered->valid(player()), COST_MISMATCH);
}

TEST_F(CommandTest, MoreOfAStructureCostMore) {
  const EntityStatic& hut = *catalogue().getItemByID(kitchen);
  const auto price = [&](const EntityStatic& entry) {
    const InventoryEntityList cost = buyCost(player(), entry, homeIsland);
    return std::pair{cost.at(0)->getDatabaseID(), cost[0]->count};
  };
  EXPECT_EQ(price(hut), std::pair(coins, std::int64_t{120}));
  build(kitchen);
  EXPECT_EQ(price(hut), std::pair(diamonds, std::int64_t{20}));  // 10 × 2.06 ^ 1.3
  hold(kitchen, 1);
  EXPECT_EQ(price(hut), std::pair(kitchen, std::int64_t{1}));
}

}  // namespace
}  // namespace quav
