#include "model/catalogue/islands/island_static.h"

#include "localization/texts.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/rng.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

const std::string grid =
    R"({"database_id":258, "width":3, "height":2, "unlockLevel":4, "requirements":[[1, 5]], )"
    R"("tiles":[1, 0, 2, -1], "initial_entities":[{"x":1, "y":2, "scaleX":320, "scaleY":32, )"
    R"("flip":true, "starting_level":3, "entity_id":9}]})";

std::string islandWith(const std::string& grids, const std::string& more = "") {
  return R"({"database_id":7, "level":2, "teleportLevel":3, "teleportCost":[], "name":"N", "description":"D", )"
         R"("coin_cost":5, "grids":[)" +
         grids +
         R"(], "placeablelocations":[{"x":1234, "y":251, "z":-5, "entity":9, )"
         R"("grid":2}])" +
         more + "}";
}

TEST(GridStatic, ReadsItsTiles) {
  const auto read = GridStatic::Create(-1, readJson(grid));
  EXPECT_EQ(read->gridId, 2);
  EXPECT_EQ(read->saveId, 2);
  EXPECT_EQ(read->placeableTiles, (std::vector{true, false, true, false, false, false}));
  EXPECT_EQ(read->initialEntities.at(0).GetScaleXAsFloat(), 1);
  EXPECT_EQ(read->initialEntities.at(0).GetScaleYAsFloat(), 0.5f);
  EXPECT_EQ(GridStatic::Create(-1, read->toJson())->toJson().ToString(), read->toJson().ToString());

  EXPECT_THROW(GridStatic::Create(-1, readJson(R"({"requirements":[], "tiles":[1], "initial_entities":[]})")),
               RangeError);
}

TEST(IslandStatic, ReadsBackWhatItWrites) {
  const auto plain = IslandStatic::Create(-1, readJson(islandWith(grid)));
  EXPECT_EQ(plain->coinProductionModifier, 1);
  EXPECT_EQ(plain->coinMultiplierInt, 100000);
  EXPECT_EQ(plain->Crystals, nullptr);
  EXPECT_EQ(plain->PlaceableLocations.at(0).gridStatic, *plain->grids.find(2));

  const auto full = IslandStatic::Create(
      -1, readJson(islandWith(
              grid, R"(, "teleportRecipes":[3], "placeableEntities":[4, 5], "placeableTypes":[2, 3], )"
                    R"("monsterMap":[{"targetMonsterId":8, "monsterId":6}], "monsterIslandMap":[)"
                    R"({"width":1, "height":2, "cost":[[1, 2]], "monsterId":6}], "basedCrystal":11, )"
                    R"("coin_multiplier":1.2, "coin_multiplier_int":120000)")));
  EXPECT_EQ(full->monsterMap.at(6).targetMonsterId, 8);
  EXPECT_EQ(full->monsterIslandDataMap.at(6).Height, 2);
  EXPECT_EQ(full->coinProductionModifier, 1.2f);
  full->minVersion = 18000;  // stays out of it
  const std::string written = full->toJson().ToString();
  EXPECT_EQ(IslandStatic::Create(-1, readJson(written))->toJson().ToString(), written);
}

TEST(IslandStatic, GridsMustBeThereOnce) {
  EXPECT_THROW(IslandStatic::Create(-1, readJson(islandWith(grid + ", " + grid))), ArgumentError);
  EXPECT_THROW(IslandStatic::Create(-1, readJson(islandWith(""))), NotFoundError);
}

TEST(GeneralInitialEntityPlacement, KeepsExactlyWhatItWrites) {
  GeneralInitialEntityPlacement location;
  location.x = 1.2345f;
  EXPECT_EQ(location.toJsonObjectBuilder().build().getInt("x"), 1234);
  EXPECT_EQ(location.x, 1.234f);
  for (std::int32_t thousandths = -300000; thousandths < 2000000; thousandths += 331) {
    location.x = static_cast<float>(thousandths) / 1000.0f;
    ASSERT_EQ(location.toJsonObjectBuilder().build().getInt("x"), thousandths);
  }
}

class MonsterTest : public testing::Test {
 protected:
  MonsterTest() {
    const auto island = std::make_shared<IslandStatic>();
    island->databaseId = 7;
    island->internalAddMonsterIslandDataMap(monster, {});
    catalogue->addIsland(island);
    here = &island->monsterIslandDataMap.begin()->second;
    const auto empty = std::make_shared<IslandStatic>();
    empty->databaseId = 8;
    catalogue->addIsland(empty);
    monster.width = 2;
    monster.height = 3;
    monster.description = "EVERYWHERE";
  }

  TestCatalogue catalogue;
  MonsterStatic& monster = catalogue.add<MonsterStatic>(5);
  MonsterIslandDataStatic* here;
};

TEST_F(MonsterTest, IsAnotherOnEachIsland) {
  EXPECT_EQ(monster.getWidth(7), 0);
  EXPECT_EQ(monster.getHeight(7), 3);
  EXPECT_EQ(monster.getDescription(7), "EVERYWHERE");
  here->Height = 4;
  here->DescriptionId = "HERE";
  here->cost = {std::make_shared<InventoryEntity>(1, 50)};
  EXPECT_EQ(monster.getHeight(7), 4);
  EXPECT_EQ(monster.getDescription(7), "HERE");
  EXPECT_EQ(monster.getCost(7), here->cost);

  for (const std::int32_t elsewhere : {8, -1}) {
    EXPECT_FALSE(monster.isValidIsland(elsewhere));
    EXPECT_EQ(monster.getWidth(elsewhere), 2);
    EXPECT_EQ(monster.getDescription(elsewhere), "EVERYWHERE");
  }
  EXPECT_THROW(monster.getWidth(9), NotFoundError);
}

TEST_F(MonsterTest, DrawsItsNameOnlyFromAList) {
  RNG rng;
  monster.entityName = "NAME";
  setTexts({{"NAME", "Fizz"}});
  EXPECT_EQ(monster.getDefaultName(rng), "Fizz");
  EXPECT_EQ(rng, RNG());
  setTexts({});
  monster.defaultNames = {"A", "B", "C"};
  EXPECT_EQ(monster.getDefaultName(rng), "C");  // 130817 % 3
  EXPECT_FALSE(rng == RNG());
}

TEST_F(MonsterTest, SortsItsGenesAsTheCatalogueDoes) {
  for (const std::int32_t id : {3, 1, 2}) {
    const auto gene = std::make_shared<MonsterGene>();
    gene->databaseId = id;
    catalogue->monsterGenes.push_back(gene);
  }
  monster.genes = {MonsterGeneDbRef(1), MonsterGeneDbRef(4), MonsterGeneDbRef(3)};
  const auto& genes = catalogue->monsterGenes;
  EXPECT_EQ(monster.getGenes(), (std::vector<const MonsterGene*>{genes[1].get(), nullptr, genes[0].get()}));
  EXPECT_EQ(monster.getSortedGenes(), (std::vector<const MonsterGene*>{genes[0].get(), genes[1].get()}));
}

TEST_F(MonsterTest, ASingleRareGeneCountsForMore) {
  for (const std::int32_t id : {1, 2, 3}) {
    catalogue->monsterGenes.push_back(std::make_shared<MonsterGene>());
    catalogue->monsterGenes.back()->databaseId = id;
  }
  catalogue->monsterGenes[1]->isSeasonal = true;
  catalogue->monsterGenes[2]->isMythical = true;
  catalogue->playerStaticState = std::make_shared<PlayerStateStatic>();

  struct Case {
    int clientVersion;
    std::vector<std::int32_t> genes;
    std::int32_t count;
  };
  for (const Case& one : {Case{16443, {1}, 1}, Case{16443, {2}, 4}, Case{16443, {3}, 3},
                          Case{16443, {2, 2}, 2}, Case{16442, {2}, 1}, Case{16443, {}, 0}}) {
    GameServerState::Instance().clientVersion = one.clientVersion;
    monster.genes = {one.genes.begin(), one.genes.end()};
    EXPECT_EQ(monster.getGeneCount(), one.count);
  }
}

TEST_F(MonsterTest, LikesCanBeListedAsWholeEntries) {
  const auto read = MonsterStatic::Create(
      -1, readJson(std::string(entryKeys) + R"(, "rawGenes":[], "monsterLikes":[5, )" + entryKeys + "}]}"));
  EXPECT_EQ(read->monsterLikes, (std::vector{EntityStaticDbRef(5), EntityStaticDbRef(7)}));
}

}  // namespace
}  // namespace quav
