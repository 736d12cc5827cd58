#include "base/ordered_map.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using Names = OrderedMap<std::string, int>;

std::string order(const Names& names) {
  std::string text;
  for (const auto& [name, number] : names) text += name + std::to_string(number) + " ";
  return text;
}

TEST(OrderedMap, KeepsTheOrderOfAdditionThroughEverything) {
  Names names{{"z", 1}, {"a", 2}, {"m", 3}};
  names["a"] = 5;  // changing is not adding
  names["b"] = 6;
  EXPECT_EQ(order(names), "z1 a5 m3 b6 ");

  EXPECT_TRUE(names.erase("a"));
  EXPECT_FALSE(names.erase("a"));
  names.add("a", 7);
  EXPECT_EQ(order(names), "z1 m3 b6 a7 ");

  Names copy = names;
  names.clear();
  EXPECT_EQ(copy.at("b"), 6) << "a copy must not look into the original";
  const Names moved = std::move(copy);
  EXPECT_EQ(order(moved), "z1 m3 b6 a7 ");
  EXPECT_TRUE(copy.empty() && !copy.contains("z"));
}

TEST(OrderedMap, RefusesWhatIsThereAndWhatIsNot) {
  Names names{{"a", 1}};
  EXPECT_THROW(names.add("a", 2), ArgumentError);
  EXPECT_THROW(names.at("b"), NotFoundError);
  EXPECT_EQ(names.find("b"), nullptr);
  EXPECT_EQ(order(names), "a1 ");
}

TEST(OrderedMap, EntriesStayWhereTheyAreWhileOthersComeAndGo) {
  OrderedMap<int, std::string> map;
  std::string& first = map.add(0, "first");
  for (int i = 1; i < 1000; ++i) map.add(i, "more");
  for (auto entry = map.begin(); entry != map.end();) {
    entry = entry->first % 2 ? map.erase(entry) : std::next(entry);
  }
  first = "still here";
  EXPECT_EQ(map.at(0), "still here");
  EXPECT_EQ(map.size(), 500u);
  EXPECT_FALSE(map.contains(501));
}

TEST(OrderedMap, IsPlainData) {
  FieldContext context;
  const Value table = FieldTraits<Names>::write({{"z", 1}, {"a", 2}}, context);
  Names names;
  FieldTraits<Names>::read(names, table, context);
  EXPECT_EQ(order(names), "z1 a2 ");

  using ById = OrderedMap<int, std::string>;
  const Value pairs = FieldTraits<ById>::write({{7, "seven"}, {3, "three"}}, context);
  EXPECT_EQ(pairs.list().at(0).list().at(0).integer(), 7);
  ById byId;
  FieldTraits<ById>::read(byId, pairs, context);
  EXPECT_EQ(byId.at(3), "three");
  EXPECT_THROW(FieldTraits<ById>::read(byId, List{Value(List{1})}, context), FormatError);
  EXPECT_EQ(byId.size(), 2u) << "a failed read changes nothing";
}

}  // namespace
}  // namespace quav
