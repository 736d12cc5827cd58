#include <map>

#include "base/log.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/rng.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

class LootTest : public testing::Test {
 protected:
  LootTest() {
    Log::setPrinted(false);
    for (const std::int32_t id : {1, 2, 3}) catalogue.add(id);
  }
  ~LootTest() override { Log::setPrinted(true); }
  LootTableStatic& addTable(std::int32_t id, const std::vector<std::pair<std::int32_t, std::int32_t>>& rows) {
    auto& table = catalogue.add<LootTableStatic>(id);
    for (const auto& [item, weight] : rows) table.items.push_back({EntityStaticDbRef(item), weight});
    return table;
  }
  // How many steps the generator took since `before`.
  int stepsSince(RNG before) const {
    int steps = 0;
    for (; !(before == rng) && steps < 1000; ++steps) before.rand();
    return steps;
  }
  template <class Draw>
  int steps(Draw draw) {
    const RNG before = rng;
    draw();
    return stepsSince(before);
  }

  TestCatalogue catalogue;
  RNG rng = RNG::create(12345);
};

TEST_F(LootTest, ItemsComeOutByWeight) {
  const LootTableStatic& table = addTable(10, {{1, 10}, {2, 30}, {3, 60}});
  std::map<std::int32_t, int> nested, flat;
  for (int i = 0; i < 10000; ++i) {
    ++nested[table.getDatabaseID(rng)];
    ++flat[table.GetResult(rng)->getDatabaseID()];
  }
  for (auto* counts : {&nested, &flat}) {
    EXPECT_NEAR((*counts)[1], 1000, 150);
    EXPECT_NEAR((*counts)[2], 3000, 250);
    EXPECT_NEAR((*counts)[3], 6000, 250);
  }
}

TEST_F(LootTest, TheNumberOfDrawsIsPartOfTheRules) {
  const LootTableStatic& inner = addTable(10, {{1, 5}});
  const LootTableStatic& outer = addTable(11, {{10, 5}});
  EXPECT_EQ(steps([&] { EXPECT_EQ(inner.getDatabaseID(rng), 1); }), 2);
  EXPECT_EQ(steps([&] { EXPECT_EQ(outer.getDatabaseID(rng), 1); }), 4);
  EXPECT_EQ(steps([&] { EXPECT_EQ(outer.GetResult(rng), &inner); }), 1);
  EXPECT_EQ(steps([&] { EXPECT_FALSE(outer.FlipCoinForItem(rng, 99)); }), 1);
  EXPECT_EQ(steps([&] { EXPECT_FALSE(outer.FlipCoinForItem(rng, 99, 1000000000)); }), 0);
  EXPECT_EQ(steps([&] { EXPECT_TRUE(outer.FlipCoinForItem(rng, 10, 1000000000)); }), 1);
}

// A server draws the same from the same seed.
TEST_F(LootTest, DrawsWhatEveryDeviceDraws) {
  const LootTableStatic& table = addTable(10, {{1, 10}, {2, 30}, {3, 60}});
  std::string nested, flat, bags;
  for (int i = 0; i < 12; ++i) nested += std::to_string(table.getDatabaseID(rng));
  for (int i = 0; i < 12; ++i) flat += std::to_string(table.GetResult(rng)->getDatabaseID());
  LootBagStatic bag;
  for (const std::int32_t id : {1, 2, 3}) {
    LootBagItemStatic& item = bag.tableItems.emplace_back();
    item.setEntity(id);
    item.maxCount = 5;
    item.probability = id;
  }
  for (int i = 0; i < 6; ++i) {
    const LootBagItem item = bag.calculateItemList(rng, 1).at(0);
    bags += fmt::format("{}x{} ", item.count, item.getDatabaseID());
  }
  EXPECT_EQ(nested, "332333233323");
  EXPECT_EQ(flat, "232223332333");
  EXPECT_EQ(bags, "3x2 5x2 3x3 4x3 5x2 1x2 ");
}

TEST_F(LootTest, WithoutWeightsOnlyOneWayGivesSomething) {
  const LootTableStatic& table = addTable(10, {{1, 0}, {2, 0}});
  EXPECT_EQ(steps([&] { EXPECT_EQ(table.GetResult(rng), nullptr); }), 0);
  EXPECT_EQ(steps([&] { EXPECT_FALSE(table.FlipCoinForItem(rng, 1)); }), 1);
  EXPECT_EQ(table.GetIntPercentage(1), 0);
  std::map<std::int32_t, int> counts;
  for (int i = 0; i < 1000; ++i) ++counts[table.getDatabaseID(rng)];
  EXPECT_NEAR(counts[1], 500, 80);
  EXPECT_TRUE(table.GetEntityStatic(true).empty());
}

TEST_F(LootTest, ChancesArePartsPerBillion) {
  const LootTableStatic& table = addTable(10, {{1, 1}, {2, 3}});
  EXPECT_EQ(table.GetIntPercentage(1), 250000000);
  EXPECT_EQ(table.GetIntPercentage(2), 750000000);
  EXPECT_EQ(table.GetIntPercentage(3), 0);
  EXPECT_EQ(addTable(11, {{1, 5}}).GetIntPercentage(1), 1000000000);
}

TEST_F(LootTest, ATableWithinItselfEnds) {
  const LootTableStatic& table = addTable(10, {{10, 1}});
  EXPECT_EQ(table.getDatabaseID(rng), 0);
  EXPECT_THROW(addTable(11, {}).getDatabaseID(rng), ArgumentError);
}

TEST_F(LootTest, BagsMultiplyWhatTheyHold) {
  addTable(10, {{3, 1}});
  auto& inner = catalogue.add<LootBagStatic>(20);
  inner.fixedItems = {{1, 1}, {10, 2, 5, 6, 7, 9}};
  LootBagStatic outer;
  outer.fixedItems = {{20, 3}};

  std::vector<LootBagItem> items;
  EXPECT_EQ(steps([&] { items = outer.calculateItemList(rng, 2); }), 2);
  ASSERT_EQ(items.size(), 2);
  EXPECT_EQ(items[0].getDatabaseID(), 1);
  EXPECT_EQ(items[0].count, 6);
  EXPECT_EQ(items[1].getDatabaseID(), 3);
  EXPECT_EQ(items[1].count, 12);
  EXPECT_EQ(items[1].flags, 9);

  LootBagItem::mergeItems(items, items);
  ASSERT_EQ(items.size(), 2);
  EXPECT_EQ(items[0].count, 12);
  LootBagItem::mergeItem(items, {1, 1, 2, 1, 0, 8});  // of another level
  EXPECT_EQ(items.size(), 3);
}

TEST_F(LootTest, ABagGivesOneOfItsTable) {
  LootBagStatic bag;
  LootBagItemStatic& item = bag.tableItems.emplace_back();
  item.setEntity(1);
  item.count = 5;
  item.maxCount = 2;
  EXPECT_EQ(steps([&] { EXPECT_EQ(bag.calculateItemList(rng, 1).at(0).count, 5); }), 2);
  std::swap(item.count, item.maxCount);
  std::map<std::int32_t, int> counts;
  for (int i = 0; i < 200; ++i) ++counts[bag.calculateItemList(rng, 1).at(0).count];
  EXPECT_EQ(counts.size(), 4);
  EXPECT_EQ(counts.begin()->first, 2);
}

TEST_F(LootTest, ABagWithinItselfYieldsNothing) {
  auto& bag = catalogue.add<LootBagStatic>(20);
  bag.fixedItems = {{1, 1}, {20, 1}, {20, 1}};
  EXPECT_TRUE(bag.calculateItemList(rng, 1).empty());
  const JsonObject json = bag.toJson();
  EXPECT_EQ(LootBagStatic::Create(-1, json)->fixedItems.size(), 3);

  bag.fixedItems = {{99, 1}};
  EXPECT_THROW(bag.calculateItemList(rng, 1), NotFoundError);
}

}  // namespace
}  // namespace quav
