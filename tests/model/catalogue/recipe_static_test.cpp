#include "model/catalogue/recipes/recipe_static.h"

#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_book_static.h"
#include "model/rng.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(RecipeStatic, YieldsWhatThePlayerMayHave) {
  TestCatalogue catalogue;
  catalogue.add(3).level = 3;
  catalogue.add(4).level = 4;
  catalogue.add<LootTableStatic>(10).items = {{EntityStaticDbRef(3), 1}};
  RecipeStatic recipe;
  for (const std::int32_t id : {10, 4, 99})
    recipe.rewards.push_back(std::make_shared<InventoryEntity>(id, id));

  RNG rng, twin;
  const auto rewards = [&](bool prune) {
    const InventoryEntityList list = recipe.internalFindReward(prune, rng, 3);
    return listToString(&list);
  };
  EXPECT_EQ(rewards(false), "[[3, 10], [4, 4]]");
  twin.rand();
  twin.rand();
  EXPECT_EQ(rng, twin);
  EXPECT_EQ(rewards(true), "[[3, 10]]");
}

TEST(RecipeBookStatic, KnowsItsRecipes) {
  const RecipeBookStatic book{{RecipeStaticDbRef(11), RecipeStaticDbRef(12)}};
  RecipeStatic recipe;
  recipe.databaseId = 12;
  EXPECT_TRUE(book.containsRecipe(&recipe));
  recipe.databaseId = 13;
  EXPECT_FALSE(book.containsRecipe(&recipe));
  EXPECT_FALSE(book.containsRecipe(nullptr));
}

}  // namespace
}  // namespace quav
