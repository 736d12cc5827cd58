#include "base/value.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

std::string names(const Table& table) {
  std::string text;
  for (const auto& [name, value] : table) text += name + " ";
  return text;
}

TEST(Value, KnowsWhatItHolds) {
  const struct {
    Value value;
    Value::Kind kind;
  } cases[] = {
      {nullptr, Value::Kind::null},
      {true, Value::Kind::boolean},
      {5, Value::Kind::int32},
      {5u, Value::Kind::int64},
      {std::int64_t{5}, Value::Kind::int64},
      {0.5f, Value::Kind::float32},
      {0.5, Value::Kind::float64},
      {"text", Value::Kind::text},
      {std::optional<std::string>("text"), Value::Kind::text},
      {std::optional<std::string>(), Value::Kind::null},
      {Table(), Value::Kind::table},
      {List{1, "two"}, Value::Kind::list},
  };
  for (const auto& [value, kind] : cases) EXPECT_EQ(value.kind(), kind);
  EXPECT_EQ(Value(5).number(), 5.0);
  EXPECT_THROW(Value(0.5).integer(), CastError);
  EXPECT_THROW(Value(5).text(), CastError);
  EXPECT_THROW(Value().table(), CastError);
}

TEST(Value, CopiesShareTheirContainer) {
  Value list = List{1};
  const Value copy = list;
  list.list().push_back("two");
  EXPECT_EQ(copy.list().at(1).text(), "two");
  list = list.list().at(1);  // out of what it held alone until now
  EXPECT_EQ(list.text(), "two");
  EXPECT_EQ(copy.list().size(), 2u);
}

TEST(Value, DeepDataEndsWithoutDeepCalls) {
  Value deep;
  for (int i = 0; i < 100'000; ++i) {
    Table table;
    table.add("inner", std::move(deep));
    deep = List{std::move(table)};
  }
  deep = {};
  EXPECT_TRUE(deep.isNull());
}

// The same rules below and above the size at which look-ups go through an index.
TEST(Table, FindsMembersAndKeepsTheirOrder) {
  for (const int size : {3, 16, 17, 1000}) {
    Table table;
    std::string expected;
    for (int i = size; i > 0; --i) {
      table["name" + std::to_string(i)] = i;
      expected += "name" + std::to_string(i) + " ";
    }
    EXPECT_EQ(names(table), expected);
    for (int i = 1; i <= size; ++i) ASSERT_EQ(table.find("name" + std::to_string(i))->integer(), i);
    EXPECT_FALSE(table.contains("Name1"));
    EXPECT_THROW(table.add("name1", 0), ArgumentError);

    EXPECT_TRUE(table.erase("name2"));
    EXPECT_FALSE(table.erase("name2"));
    table.add("name2", "again");
    EXPECT_EQ(table.size(), static_cast<std::size_t>(size));
    EXPECT_EQ(table.find("name1")->integer(), 1);
    EXPECT_EQ(table.members().back().first, "name2");
  }
}

TEST(Table, KnowsNamesOfAnyLength) {
  const std::string text = "the longest of the names";
  Table table;
  for (std::size_t length = 0; length <= text.size(); ++length) {
    table.add(text.substr(0, length), length == 0 ? Value() : Value(static_cast<std::int32_t>(length)));
  }
  table.add(std::string("the\0", 4), "with a zero");
  const Table copy = table;
  std::size_t length = 0;
  for (const auto& [name, value] : copy) {
    if (value.isText()) continue;
    EXPECT_EQ(name, text.substr(0, length++));
    EXPECT_EQ(copy.find(name), &value);
  }
  EXPECT_EQ(length, text.size() + 1);
  EXPECT_EQ(copy.find(std::string_view("the\0", 4))->text(), "with a zero");
  EXPECT_FALSE(copy.contains("the longest of the Names"));
}

TEST(Table, OfMembersWithOneNameTheLastCounts) {
  for (const int size : {3, 40}) {
    std::vector<Table::Member> members;
    for (int i = 0; i < size; ++i) members.emplace_back("n" + std::to_string(i), i);
    members.emplace_back("n1", "last");
    members.emplace_back("", "nameless");
    const Table table(members);
    EXPECT_EQ(table.size(), static_cast<std::size_t>(size) + 1);
    EXPECT_EQ(table.find("n1")->text(), "last");
    EXPECT_EQ(table.find("")->text(), "nameless");
  }
}

}  // namespace
}  // namespace quav
