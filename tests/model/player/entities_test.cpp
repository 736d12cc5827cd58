#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/initial_entity_placement.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/content_game.h"
#include "model/player/entities/decoration.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr const char* placed =
    R"({"databasae_id": 400, "instance_id": 9, "grid_id": 257, "x": 3, "y": 4, "muted": true, "flip": false})";

std::string without(std::string text, const std::string& part) {
  return text.replace(text.find(part), part.size(), "");
}

TEST(WorldEntity, AbsentIsNotTheDefaultOfANewOne) {
  const auto read = createEntity<Decoration>(-1, readJson(placed), 3);
  EXPECT_EQ(read->islandDatabaseId, 3);
  EXPECT_EQ(read->gridId, 1);
  EXPECT_EQ(read->volume, 100);
  EXPECT_EQ(read->scaleX, 0);
  EXPECT_EQ(Decoration(400, 9).scaleX, 64);
  EXPECT_EQ(read->internalFlags, WorldEntity::MUTED_FLAG);
  EXPECT_THROW(createEntity<Decoration>(-1, readJson(without(placed, R"("muted": true, )")), 3),
               NullAccessError);
  EXPECT_EQ(createEntity<Decoration>(-1, read->toJson(), 3)->toJson().ToString(), read->toJson().ToString());
}

TEST(WorldEntity, KeepsItsScaleInOneByte) {
  constexpr std::pair<float, int> bytes[] = {{0, 0}, {1.5f, 96}, {0.999f, 63}, {5, 255}, {-1, 0}};
  for (const auto& [scale, byte] : bytes) {
    Decoration lamp;
    lamp.setFloatScaleX(scale);
    EXPECT_EQ(lamp.scaleX, byte) << scale;
    InitialEntityPlacement placement;
    placement.SetScaleYAsFloat(scale);
    EXPECT_EQ(placement.scaleY, byte) << scale;
  }
}

TEST(WorldEntity, SurvivesTheCatalogue) {
  const TestCatalogue empty;
  const auto structure = createEntity<Structure>(-1, readJson(placed), 1);
  EXPECT_EQ(structure->getObjectType(), EntityType::INVALID);
  EXPECT_EQ(structure->getFlippedWidth(), 0);
  EXPECT_EQ(structure->toJson().getInt("databasae_id"), 400);
  const auto monster = createEntity<Monster>(-1, readJson(placed), 1);
  PlayerState player;
  monster->addXp(player, 1000);
  EXPECT_EQ(monster->getLevel(), 0);
  EXPECT_EQ(monster->toJson().getInt("databasae_id"), 400);
}

TEST(Structure, HasTheCataloguesSlotsUntilItSaysOtherwise) {
  const TestCatalogue catalogue;
  auto& farm = catalogue.add<StructureStatic>(400);
  farm.baseSlotCount = 2;
  farm.isSeparateTimer = true;
  const auto read = createEntity<Structure>(-1, readJson(placed), 1);
  EXPECT_EQ(read->craftingQueue.slotCount, 2);
  EXPECT_EQ(read->getLevel(), 1);
  read->craftingQueue.internalAddSlotCount(1);
  read->timestamp = ServerTime(5);
  EXPECT_EQ(read->toJson().getInt("timestamp"), 5);
  const auto again = createEntity<Structure>(-1, read->toJson(), 1);
  EXPECT_EQ(again->craftingQueue.slotCount, 3);
  EXPECT_FALSE(again->timestamp.isValid());
}

// A kind of monster that needs 100, then 250, then 400 to pass a level, of which there are five.
struct MonsterTest : testing::Test {
  MonsterTest() {
    auto levels = std::make_shared<XPTable>();
    levels->databaseId = 600;
    levels->overrideValues = {{1, 100000}, {2, 250000}, {3, 400000}, {4, 1000}};
    catalogue->xpTables.Add(levels);
    catalogue->playerStaticState = std::make_shared<PlayerStateStatic>();
    catalogue->playerStaticState->maxMonsterLevel = 5;
    catalogue.add<MonsterStatic>(200).xpTable = XPTableDbRef(600);
  }

  TestCatalogue catalogue;
  PlayerState player;
  Monster monster{200, 1};
};

TEST_F(MonsterTest, GrowsWithExperience) {
  monster.addXp(player, 400);
  EXPECT_EQ(monster.getLevel(), 3);
  EXPECT_EQ(monster.xp, 50);
  monster.addXp(player, 2000);
  EXPECT_EQ(monster.getLevel(), 5);
  EXPECT_EQ(monster.xp, 0);
  monster.addXp(player, 2000);
  EXPECT_EQ(monster.xp, 0);
}

TEST_F(MonsterTest, StopsAtTheHighestLevel) {
  monster.upgradeToLevel(player, 3);
  EXPECT_EQ(monster.getLevel(), 3);
  monster.upgradeToLevel(player, 2);
  EXPECT_EQ(monster.getLevel(), 3);
  monster.upgradeToLevel(player, 99);
  EXPECT_EQ(monster.getLevel(), 5);
}

TEST_F(MonsterTest, CountsItsLikes) {
  for (const std::int32_t id : {5, 7, 5}) monster.addLikedItem(id);
  EXPECT_EQ(monster.uniqueLikes(), 2);
  EXPECT_EQ(monster.likedItemCount(5), 2);
  monster.removeLikedItem(5);
  monster.removeLikedItem(6);
  EXPECT_EQ(monster.toJson().getJsonArray("likes").toString(), "[7, 5]");
  EXPECT_FALSE(monster.toJson().containsKey("favorite_lockout"));
  EXPECT_TRUE(createEntity<Monster>(-1, monster.toJson(), 1)->toJson().containsKey("favorite_lockout"));
}

}  // namespace
}  // namespace quav
