#include "model/catalogue/game_static_state.h"

#include "model/catalogue/database_id_generator.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/coupon_list.h"
#include "model/rules/coupons.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(GameStaticState, OfTwoEntriesWithOneIdTheRightOneStays) {
  const TestCatalogue catalogue;
  const auto first = std::make_shared<EntityStatic>(), second = std::make_shared<EntityStatic>();
  first->databaseId = second->databaseId = 5;
  catalogue->registerItem(first);
  catalogue->registerItemLoose(second);
  EXPECT_EQ(catalogue->getItemByID(5), first.get());
  EXPECT_THROW(catalogue->addEntity(second), ArgumentError);
  EXPECT_EQ(catalogue->getItemByID(5), first.get());
  catalogue->registerItem(second);
  EXPECT_EQ(catalogue->getItemByID(5), second.get());
  EXPECT_EQ(catalogue->itemList().at(5), second);
  catalogue->removeItem(5);
  EXPECT_EQ(catalogue->getItemByID(5), nullptr);
  EXPECT_TRUE(catalogue->itemList().empty());
}

TEST(DatabaseIDGenerator, ANewDefinitionGetsAnIdOfItsOwn) {
  DatabaseIDGenerator<EntityStatic> list;
  EXPECT_EQ(list.GenerateNextMaxID(), 1);
  for (const std::int32_t id : {3, 7, 5}) {
    list.Items.push_back(std::make_shared<EntityStatic>());
    list.Items.back()->databaseId = id;
  }
  EXPECT_EQ(list.GenerateNextMaxID(), 8);
}

TEST(GameStaticState, FindsAnyId) {
  const TestCatalogue catalogue;
  constexpr std::int32_t ids[] = {0, 5, (1 << 20) - 1, 1 << 20, 2147483647, -1, -2147483647 - 1};
  for (const std::int32_t id : ids) EXPECT_EQ(&catalogue.add(id), catalogue->getItemByID(id));
  for (const std::int32_t id : ids) {
    catalogue->removeItem(id);
    EXPECT_EQ(catalogue->getItemByID(id), nullptr);
  }
}

TEST(GameStaticState, AnIdOfAnotherKindIsAnError) {
  const TestCatalogue catalogue;
  catalogue.add<DecorationStatic>(5);
  EXPECT_NE(catalogue->decoration(5), nullptr);
  EXPECT_THROW(catalogue->structure(5), CastError);
  EXPECT_THROW(catalogue->monster(5), CastError);
  EXPECT_EQ(catalogue->structure(6), nullptr);
}

TEST(GameStaticState, TokensAreFoundAmongTheItems) {
  const TestCatalogue catalogue;
  EXPECT_EQ(catalogue->getItemByID(9), nullptr);
  const auto coupons = std::make_shared<CouponList>();
  GameServerState::Instance().couponList = coupons;
  coupons->tokens[9] = std::make_shared<TokenStatic>();
  coupons->tokens[-9] = std::make_shared<TokenStatic>();
  coupons->timeStamps[2] = std::make_shared<TimeStampStatic>(2);
  EXPECT_EQ(EntityStaticDbRef(9).Object(), coupons->tokens[9].get());
  EXPECT_EQ(catalogue->getItemByID(-9), nullptr);
  EXPECT_EQ(TimeStampStaticDbRef(2).Object(), coupons->timeStamps[2].get());
  EXPECT_EQ(TimeStampStaticDbRef(3).Object(), nullptr);
  EXPECT_EQ(TimeStampStaticDbRef(-5).Object()->getDatabaseID(), -5);
}

TEST(DbRef, LooksUpOnceAndKeepsWhatItFound) {
  TestCatalogue catalogue;
  const EntityStaticDbRef ref(5);
  EXPECT_TRUE(ref.IsNull());  // and it asks again
  catalogue.add(5).level = 3;
  EXPECT_TRUE(ref.IsObjNull());
  const EntityStatic* found = ref.Object();
  ASSERT_NE(found, nullptr);

  // What it found stays good, however the catalogue changes.
  catalogue->removeItem(5);
  catalogue.catalogue = GameServerState::Instance().staticData = std::make_shared<GameStaticState>();
  EXPECT_EQ(ref.Object(), found);
  EXPECT_EQ(found->level, 3);
  EXPECT_EQ(ref.clone(), ref);
  EXPECT_TRUE(ref.clone().IsNull());
}

TEST(DbRef, IslandZeroIsAnIsland) {
  const TestCatalogue catalogue;
  const auto island = std::make_shared<IslandStatic>();
  island->databaseId = 0;
  catalogue->addIsland(island);
  EXPECT_EQ(IslandStaticDbRef(0).Object(), island.get());
  EXPECT_EQ(IslandStaticDbRef().Id(), -1);
  EXPECT_TRUE(IslandStaticDbRef().IsNull());
  EXPECT_TRUE(EntityStaticDbRef(0).IsNull());
}

TEST(DbRef, AnOfferThatIsNotGrantedIsTheDefaultOne) {
  const TestCatalogue catalogue;
  EXPECT_EQ(OfferDbRef(5).Object(), &defaultOffer());
}

}  // namespace
}  // namespace quav
