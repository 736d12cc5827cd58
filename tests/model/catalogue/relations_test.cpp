#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_data_container.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_static.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

// A catalogue in which coins are 4 and diamonds 2, on island 1.
struct CatalogueTest : testing::Test {
  CatalogueTest() {
    catalogue->playerStaticState = createFromJson<PlayerStateStatic>(
        -1,
        readJson(R"({"startingIslands": [], "startingInv": [], "gold": 4, "diamond": 2, "coreIsland": 1})"));
    catalogue.add(4);
    catalogue.add(2);
  }
  RecipeStatic& recipe(std::int32_t id, std::int32_t level, const InventoryEntityList& needs,
                       const InventoryEntityList& gives) {
    RecipeStatic& made = catalogue.add<RecipeStatic>(id);
    made.level = level;
    made.requirements = needs;
    made.rewards = gives;
    catalogue->addRecipe(std::static_pointer_cast<RecipeStatic>(catalogue->itemList().at(id)));
    return made;
  }
  static InventoryEntityPtr some(std::int32_t id, std::int64_t count = 1) {
    return std::make_shared<InventoryEntity>(id, count);
  }

  TestCatalogue catalogue;
};

TEST_F(CatalogueTest, TheRecipeOfTheLowestLevelMakesAnEntry) {
  catalogue.add(10);
  recipe(100, 999999, {}, {some(10)});
  EXPECT_EQ(catalogue->getRecipeForEntity(10), nullptr);
  recipe(101, 3, {}, {some(10)});
  recipe(102, 3, {}, {some(10)});
  EXPECT_EQ(catalogue->getRecipeForEntity(10)->getDatabaseID(), 101);
  recipe(103, 2, {}, {some(10)});
  EXPECT_EQ(catalogue->getRecipeForEntity(10)->getDatabaseID(), 103);

  // A monster is made by what takes it and gives it back.
  catalogue.add<MonsterStatic>(20);
  recipe(104, 1, {}, {some(20)});
  EXPECT_EQ(catalogue->getRecipeForEntity(20), nullptr);
  recipe(105, 8, {some(20)}, {some(20, 2)});
  recipe(106, 7, {some(20)}, {some(20, 2)});
  EXPECT_EQ(catalogue->getRecipeForEntity(20)->getDatabaseID(), 105);
  GameServerState::Instance().staticDataVersion = 14343;
  EXPECT_EQ(catalogue->getRecipeForEntity(20)->getDatabaseID(), 104);
}

TEST_F(CatalogueTest, Filters) {
  EntityStatic& open = catalogue.add(10);
  open.level = 3;
  open.entityName = "A";
  EntityStatic& locked = catalogue.add(11);
  locked.isLocked = true;
  locked.entityName = "A";
  locked.cost = {some(4, 5), some(4, 70)};
  const GameStaticState::EntityList both{&open, &locked};
  EXPECT_EQ(GameStaticState::filterOrderFlag(both, true), GameStaticState::EntityList{&open});
  EXPECT_EQ(GameStaticState::filterLevel(both, 1, 3), GameStaticState::EntityList{&open});
  EXPECT_EQ(GameStaticState::filterExcludedListRef(both, {EntityStaticDbRef(10)}),
            GameStaticState::EntityList{&locked});
  EXPECT_EQ(GameStaticState::filterExcludedList(both, {&locked}), GameStaticState::EntityList{&open});
  EXPECT_EQ(GameStaticState::filterCoinValue(both, 70, 70, 1), GameStaticState::EntityList{&locked});
  EXPECT_EQ(catalogue->findItem("A"), 10);
  EXPECT_EQ(catalogue->findItem("B"), -1);
  EXPECT_EQ(catalogue->geneIndex(9), -1);
  const auto shard = std::make_shared<ChromaticFragmentStatic>();
  shard->fragmentColor = ChromaticColor::Blue;
  catalogue->fragments.Add(shard);
  EXPECT_EQ(catalogue->GetFragmentByColor(ChromaticColor::Blue), shard.get());
  EXPECT_EQ(catalogue->GetFragmentByColor(ChromaticColor::Original), nullptr);
}

// --- prices

TEST_F(CatalogueTest, AnEntryIsWorthWhatItIsMadeOf) {
  EntityStatic& cake = catalogue.add(10);
  cake.level = 3;
  recipe(100, 1, {some(4, 10), some(10)}, {some(10)}).baseTime = 120;
  EXPECT_EQ(cake.getIngredientLevel(), 3);  // it needs some of itself
  EXPECT_EQ(cake.getCalculatedCoinValue(), 10 + 2 * (2 + 8 + 3));

  recipe(100 + 1, 0, {some(4, 10)}, {some(10)}).baseTime = 120;
  EXPECT_EQ(cake.getCalculatedCoinValue(), 32);
  EXPECT_EQ(cake.getOwnCalculatedCoinValue(), 22);
  EXPECT_EQ(cake.sellPrice(3), 96);
  EXPECT_EQ(cake.getCost(1)[0]->count, 32);
  EXPECT_EQ(cake.getCost(1)[0]->getDatabaseID(), 4);

  cake.cost = {some(4, 7), some(2, 1)};
  catalogue->getItemByID(2)->cost = {some(4, 100)};
  EXPECT_EQ(cake.getCoinCost(), 107);
  cake.ignoreSellRecipe = true;
  EXPECT_EQ(cake.getCalculatedCoinValue(), 107);
  GameServerState::Instance().staticDataVersion = 17779;  // knew no fixed prices
  EXPECT_EQ(cake.getCalculatedCoinValue(), 32);
}

TEST_F(CatalogueTest, CirclesAndGapsInTheDataHaveAPrice) {
  catalogue.add(10).cost = {some(11, 2), some(4, 5), some(999)};
  catalogue.add(11).cost = {some(10, 2), some(4, 3)};
  EXPECT_EQ(catalogue->getItemByID(10)->getCalculatedCoinValue(), 2 * 3 + 5);

  // Each needs the one before it twice over, forty times: a value that takes for ever to work out naively.
  for (std::int32_t id = 200; id < 240; ++id) {
    catalogue.add(id);
    recipe(id + 100, 1, {some(id - 1), some(id - 1)}, {some(id)});
  }
  EXPECT_GT(catalogue->getItemByID(239)->getCalculatedCoinValue(), 1e12);
}

// --- versions

struct VersionTest : CatalogueTest {
  void check(int version) {
    GameServerState::Instance().staticDataVersion = version;
    catalogue->checkVersionAvailability();
  }
  bool exists(std::int32_t id) const { return catalogue->getItemByID(id); }
};

TEST_F(VersionTest, NothingComesBeforeWhatItDependsOn) {
  for (const int version : {19, 20}) {
    SCOPED_TRACE(version);
    catalogue.catalogue = GameServerState::Instance().staticData = std::make_shared<GameStaticState>();
    catalogue.add(4);
    catalogue.add(10);  // only made by recipe 100
    catalogue.add(11).minVersion = 20;
    recipe(100, 1, {}, {some(10)}).minVersion = 20;
    recipe(101, 1, {some(11)}, {some(4)});                                             // needs 11
    catalogue.add<StructureStatic>(30).recipeBook.recipes = {RecipeStaticDbRef(100)};  // makes nothing else
    catalogue.add<StructureStatic>(31).recipeBook.recipes = {RecipeStaticDbRef(100), RecipeStaticDbRef(102)};
    recipe(102, 1, {}, {some(4)});
    catalogue.add<LootTableStatic>(40).items = {{EntityStaticDbRef(11), 1}, {EntityStaticDbRef(10), 1}};
    catalogue.add<LootTableStatic>(41).items = {{EntityStaticDbRef(11), 1}, {EntityStaticDbRef(4), 1}};
    catalogue.add<MonsterStatic>(50).originalMonsterRef = EntityStaticDbRef(51);
    catalogue.add<MonsterStatic>(51).minVersion = 20;
    const auto island = std::make_shared<IslandStatic>();
    island->monsterMap[50] = {};
    island->monsterIslandDataMap[51] = {};
    catalogue->addIsland(island);

    check(version);
    for (const std::int32_t later : {10, 11, 30, 40, 50, 51, 100, 101})
      EXPECT_EQ(exists(later), version == 20) << later;
    for (const std::int32_t always : {4, 31, 41, 102}) EXPECT_TRUE(exists(always)) << always;
    EXPECT_EQ(catalogue->recipe(100) != nullptr, version == 20);
    EXPECT_EQ(catalogue->structure(31)->recipeBook.recipeCount(), version == 20 ? 2 : 1);
    EXPECT_EQ(island->monsterMap.size() + island->monsterIslandDataMap.size(), version == 20 ? 2u : 0u);
  }
}

TEST_F(VersionTest, QuestsOfLaterVersionsAreDisabled) {
  catalogue.add(11).minVersion = 20;
  const auto quest = [&](const std::string& text) {
    const auto read = QuestStatic::Create(-1, readJson(text));
    catalogue->quests.Add(read);
    return read;
  };
  const auto later = quest(R"({"database_id": 1, "properties": 2, "rewards": [], "next": [], "goals":
      {"goalType": 1, "goals": [{"goalType": 0, "event": 1, "op": 1, "value": "11", "count": 1}]}})");
  const auto other = quest(R"({"database_id": 2, "properties": 6, "rewards": [], "next": [],
      "goals": {"goalType": 0, "event": 9, "op": 1, "value": "11", "count": 1}})");
  const auto empty = quest(R"({"database_id": 3, "properties": 0, "rewards": [], "next": [],
      "goals": {"goalType": 1, "goals": []}})");
  // A decoration together with something else, or one of two.
  const std::string pair = R"("rewards": [], "next": [], "goals": {"goalType": 1, "goals": [{"goalType": )",
                    parts = R"(, "goals": [{"goalType": 0, "event": 34, "op": 1, "value": "11", "count": 1},
                        {"goalType": 0, "event": 9, "op": 1, "value": "2", "count": 1}]}]}})";
  const auto both = quest(R"({"database_id": 4, "properties": 2, )" + pair + "3" + parts);
  const auto either = quest(R"({"database_id": 5, "properties": 2, )" + pair + "4" + parts);
  const auto anyOf = quest(R"({"database_id": 7, "properties": 2, "rewards": [], "next": [],
      "goals": {"goalType": 2, "goals": [{"goalType": 0, "event": 34, "op": 1, "value": "11", "count": 1},
                                         {"goalType": 0, "event": 9, "op": 1, "value": "2", "count": 1}]}})");
  const auto journey = quest(R"({"database_id": 6, "properties": 2, "rewards": [], "next": [],
      "goals": {"goalType": 0, "event": 24, "op": 1, "value": "7", "count": 1}})");
  const auto island = std::make_shared<IslandStatic>();
  island->databaseId = 7;
  island->minVersion = 20;
  catalogue->addIsland(island);
  GameServerState::Instance().staticDataVersion = 20;
  catalogue->checkVersionAvailability();
  EXPECT_EQ(journey->minVersion, 20);
  EXPECT_EQ(both->minVersion, 20);
  EXPECT_EQ(either->minVersion, 1);
  EXPECT_EQ(anyOf->minVersion, 20);
  EXPECT_EQ(later->minVersion, 20);
  EXPECT_EQ(other->minVersion, 1);
  EXPECT_EQ(empty->minVersion, 0);
  EXPECT_EQ(later->properties, 2);
  EXPECT_EQ(other->properties, 2);
  check(19);
  EXPECT_TRUE(later->hasProperty(QuestStatic::PROP_DISABLED));
}

TEST_F(VersionTest, EntriesWithoutALevelGetThatOfTheirRecipe) {
  catalogue.add(10);
  catalogue.add(11).level = 3;
  recipe(100, 5, {}, {some(10), some(11)});
  catalogue->hackItemLevelsFromRecipes();
  EXPECT_EQ(catalogue->getItemByID(10)->level, 5);
  EXPECT_EQ(catalogue->getItemByID(11)->level, 3);
  EXPECT_EQ(catalogue->getItemByID(4)->level, 0);
}

}  // namespace
}  // namespace quav
