#include "model/player/inventory.h"

#include "model/catalogue/entities/time_stamp_static.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

InventoryEntityPtr some(std::int32_t id, std::int64_t count) {
  return std::make_shared<InventoryEntity>(id, count);
}

class InventoryTest : public testing::Test {
 protected:
  InventoryTest() {
    catalogue.add(1).stackSize = 10;
    catalogue.add(2);  // does not stack
    catalogue.add(3).inventoryVisible = false;
  }
  TestCatalogue catalogue;
};

TEST_F(InventoryTest, FillsStacks) {
  struct Case {
    std::int64_t held;
    std::int32_t stacks, lastStack, forFiveMore, forSixMore;
  };
  for (const Case& one : {Case{0, 0, 0, 1, 1}, Case{20, 2, 10, 1, 1}, Case{25, 3, 5, 0, 1}}) {
    const Inventory inventory({some(1, one.held)});
    EXPECT_EQ(inventory.countStacks(1), one.stacks);
    EXPECT_EQ(inventory.countLastStackSize(1), one.lastStack);
    EXPECT_EQ(inventory.calcInventoryRequired(1, 5), one.forFiveMore);
    EXPECT_EQ(inventory.calcInventoryRequired(1, 6), one.forSixMore);
  }
  EXPECT_EQ(some(2, 5)->getRequiredStackCount(), -1);
  EXPECT_EQ(some(2, 5)->getLastStackSize(), -1);
  EXPECT_EQ(Inventory().calcInventoryRequired(2, 5), 5);
  EXPECT_EQ(Inventory().calcInventoryRequired(99, 5), 0);
}

TEST_F(InventoryTest, CountsTheVaultsSpaces) {
  const Inventory inventory({some(1, 25), some(2, 1), some(3, 50)});
  EXPECT_EQ(inventory.getRequiredSpaces(), 4);
  EXPECT_EQ(inventory.totalItems(), 26);
  EXPECT_EQ(inventory.calcRemainingTotalSpace(*catalogue->getItemByID(1), 6), 25);

  const InventoryEntityList items = {some(1, 4), some(2, 2), some(3, 9), some(1, 7)};
  EXPECT_EQ(Inventory().calculateSpaceRequired(items), 4);
  EXPECT_EQ(Inventory().calculateSpaceRequired(items, 2), 7);
  EXPECT_EQ(Inventory({some(1, 8)}).calculateSpaceRequired({some(1, 2), some(1, 3), some(1, 4)}), 1);
}

TEST_F(InventoryTest, WhatNobodyDefinesAnyMoreTakesNoSpaceAndStays) {
  const Inventory inventory({some(1, 5), some(99, 3)});
  EXPECT_EQ(inventory.getRequiredSpaces(), 1);
  EXPECT_EQ(inventory.totalItems(), 5);
  EXPECT_EQ(inventory.calculateSpaceRequired({some(99, 3)}), 0);
  EXPECT_EQ(inventory.countStacks(99), -1);
  EXPECT_FALSE(inventory.filterMarketVisible(true).hasItem(99));
  EXPECT_TRUE(inventory.filterType(EntityType::INVALID).hasItem(99));
  EXPECT_EQ(inventory.toJson().ToString(), R"({"contents":[[1, 5], [99, 3]], "timestamps":[]})");
}

TEST_F(InventoryTest, HoldsEachItemOnce) {
  Inventory inventory;
  inventory.internalSetItem(*some(1, 5));
  inventory.internalSetItem(*some(2, 1));
  inventory.internalSetItem(*some(1, 7));
  EXPECT_EQ(inventory.getItemList().size(), 2);
  EXPECT_EQ(inventory.count(1), 7);
  EXPECT_EQ(inventory.count(9), 0);
  EXPECT_EQ(inventory.hasItem(9), nullptr);
  EXPECT_EQ(inventory.filterVisible(true).hasItem(1), inventory.hasItem(1));  // not a copy
  EXPECT_TRUE(inventory.filterType(EntityType::MONSTER).getItemList().empty());
}

TEST_F(InventoryTest, ReadsBackWhatItWrites) {
  Inventory inventory(-1, readJson(R"({"contents":[[1, 5000000000]]})"));
  EXPECT_EQ(inventory.toJson().ToString(), R"({"contents":[[1, 5000000000]], "timestamps":[]})");
  inventory.addTimeStamp({4, ServerTime(100)});
  inventory.addTimeStamp({5, ServerTime(6000000000)});
  inventory.addTimeStamp({4, ServerTime(200)});
  const std::string text = R"({"contents":[[1, 5000000000]], "timestamps":[[4, 200], [5, 6000000000]]})";
  EXPECT_EQ(inventory.toJson().ToString(), text);
  EXPECT_EQ(Inventory(-1, readJson(text)).toJson().ToString(), text);
  inventory.removeTimeStamp({4, ServerTime()});
  EXPECT_EQ(inventory.hasTimeStamp(4), nullptr);
  EXPECT_EQ(inventory.hasTimeStamp(5)->time, ServerTime(6000000000));
  EXPECT_THROW(Inventory(-1, readJson("{}")), NullAccessError);
}

TEST_F(InventoryTest, ComparesOnlyWhatBothListsHave) {
  const InventoryEntityList five = {some(1, 5)}, six = {some(1, 6)}, other = {some(2, 5)};
  EXPECT_TRUE(sameContents(&five, &other));
  EXPECT_FALSE(sameContents(&five, &six));
  EXPECT_FALSE(sameContents(&five, nullptr));
}

TEST_F(InventoryTest, AnEntryNamesItself) {
  catalogue->getItemByID(1)->setName("Apple");
  EXPECT_EQ(some(1, 5)->ToString(), "Get 5 Apple");
  EXPECT_EQ(some(99, 5)->ToString(), "NULL");
}

}  // namespace
}  // namespace quav
