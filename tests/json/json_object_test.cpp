#include <gtest/gtest.h>

#include "base/log.h"
#include "json/json_builders.h"
#include "json/json_reader.h"

namespace quav {
namespace {

JsonObject object(const char* text) { return JsonReader(text).readObject(); }
JsonArray array(const char* text) { return JsonReader(text).readArray(); }

TEST(JsonObject, ReadsMembersByType) {
  const JsonObject json =
      object(R"({"text":"x","int":5,"yes":true,"none":null,"object":{"a":1},"array":[1,2]})");
  EXPECT_EQ(json.getString("text"), "x");
  EXPECT_EQ(json.getInt("int"), 5);
  EXPECT_TRUE(json.getBoolean("yes"));
  EXPECT_EQ(json.getJsonObject("object").getInt("a"), 1);
  EXPECT_EQ(json.getJsonArray("array").size(), 2);
  EXPECT_TRUE(json.get("none").isNull() && json.containsKey("none"));
  EXPECT_FALSE(json.containsKey("Text"));

  for (const char* missing : {"none", "nowhere"}) {
    EXPECT_EQ(json.getString(missing), std::nullopt);
    EXPECT_EQ(json.getInt(missing), 0);
    EXPECT_EQ(json.getJsonNumber(missing).doubleValue(), 0);
    EXPECT_THROW(json.getBoolean(missing), NullAccessError);
    EXPECT_THROW(json.getJsonObject(missing).containsKey("a"), NullAccessError);
    EXPECT_THROW(json.getJsonArray(missing).getInt(0), NullAccessError);
  }
  EXPECT_THROW(json.getString("int"), CastError);
  EXPECT_THROW(json.getBoolean("int"), CastError);
  EXPECT_THROW(json.getInt("array"), CastError);
  EXPECT_THROW(json.getJsonObject("array"), CastError);
  EXPECT_THROW(json.getJsonArray("object"), CastError);
}

TEST(JsonObject, PutsEveryKindAndOnlyAdds) {
  const JsonObject json{Table()};
  json.put("int", 5);
  json.put("long", std::int64_t{1} << 40);
  json.put("literal", "text");
  json.put("string", std::string("text"));
  json.put("absent", std::optional<std::string>());
  json.put("bool", true);
  json.put("double", 0.1);
  json.put("object", object(R"({"a":1})"));
  json.put("array", array("[1]"));
  const std::string text =
      R"({"int":5, "long":1099511627776, "literal":"text", "string":"text", "absent":null, "bool":true, )"
      R"("double":0.1, "object":{"a":1}, "array":[1]})";
  EXPECT_EQ(json.toString(), text);
  EXPECT_THROW(json.put("absent", 1), ArgumentError);
  EXPECT_EQ(fmt::format("{}", json), text);

  std::string keys;
  for (const std::string& key : json.keySet()) keys += key.front();
  EXPECT_EQ(keys, "illsabdoa");
}

TEST(JsonObject, HandlesShareTheirTable) {
  const JsonObject parent = object(R"({"child":{}})");
  parent.getJsonObject("child").put("a", 1);
  EXPECT_EQ(parent.getJsonObject("child").getInt("a"), 1);
  EXPECT_EQ(parent.toString(), R"({"child":{"a":1}})");
}

TEST(JsonNumber, ConvertsByOneSetOfRules) {
  const struct {
    const char* json;
    std::int64_t whole;
    double real;
  } cases[] = {
      {"2.5", 2, 2.5}, {"3.5", 4, 3.5},      {"0.1", 0, 0.1f},    {"true", 1, 1},
      {"null", 0, 0},  {"\" -7 \"", -7, -7}, {"\"+12\"", 12, 12}, {"-3000000000", -3000000000, -3e9},
  };
  for (const auto& [json, whole, real] : cases) {
    const JsonNumber number(JsonSerializer::Decode(json));
    EXPECT_EQ(number.longValue(), whole) << json;
    EXPECT_EQ(number.doubleValue(), real) << json;
  }
  EXPECT_THROW(array("[3000000000]").getInt(0), OverflowError);
  EXPECT_THROW(array("[1.0e20]").getJsonNumber(0).longValue(), OverflowError);
  EXPECT_THROW(array("[\"99999999999999999999\"]").getJsonNumber(0).longValue(), OverflowError);
  EXPECT_EQ(array("[\"1,000.5e1\"]").getJsonNumber(0).doubleValue(), 10005);

  const JsonArray unread = array("[1e-2]");
  EXPECT_EQ(unread.getString(0), "1e-2");
  EXPECT_EQ(unread.getJsonNumber(0).doubleValue(), 0.01);
  EXPECT_THROW(unread.getInt(0), FormatError);
}

TEST(JsonArray, AddsRemovesAndChecksItsIndexes) {
  const JsonArray json = array("[1,2,3]");
  json.remove(1);
  json.add("x");
  json.add(std::optional<std::string>());
  EXPECT_EQ(json.toString(), R"([1, 3, "x", null])");
  for (const int index : {-1, 4}) {
    EXPECT_THROW(json.getInt(index), RangeError);
    EXPECT_THROW(json.remove(index), RangeError);
  }
}

TEST(JsonArray, SizeOverNothingIsLogged) {
  struct : Tracked {
    std::string heard;
    void hear(const LogRecord& record) { heard = record.text; }
  } listener;
  Log::onLog().subscribe(&listener, &decltype(listener)::hear);
  EXPECT_THROW(array("no json").size(), NullAccessError);
  EXPECT_EQ(listener.heard, "something broke");
}

TEST(JsonArray, SortsIntoNaturalOrder) {
  const std::pair<const char*, const char*> cases[] = {
      {"[3,1.5,-2,9223372036854775807,9223372036854775806]",
       "[-2, 1.5, 3, 9223372036854775806, 9223372036854775807]"},
      {R"(["b","C","ä","a",null])", R"([null, "a", "\u00e4", "b", "C"])"},
      {"[true,false]", "[false, true]"},
      {"[[1]]", "[[1]]"},
  };
  for (const auto& [json, sorted] : cases) {
    const JsonArray list = array(json);
    list.sort("any column");
    EXPECT_EQ(list.toString(), sorted);
  }
  const JsonArray mixed = array(R"([2,"1",1])");
  EXPECT_THROW(mixed.sort(), ArgumentError);
  EXPECT_EQ(mixed.toString(), R"([2, "1", 1])");
}

TEST(JsonReader, TellsUnreadableFromUnexpected) {
  EXPECT_THROW(object("[1]"), CastError);
  EXPECT_THROW(array("5"), CastError);
  EXPECT_THROW(object("{").getInt("a"), NullAccessError);
  EXPECT_EQ(object("{").toString(), "null");
}

TEST(JsonBuilder, BuildsInOneChain) {
  JsonObjectBuilder builder;
  const JsonObject built = builder.add("name", "Ann")
                               .add("inner", JsonObjectBuilder().add("a", 1))
                               .add("list", JsonArrayBuilder().add(true).add(JsonArray(List())).add(nullptr))
                               .build();
  builder.add("late", 2);
  EXPECT_EQ(built.toString(), R"({"name":"Ann", "inner":{"a":1}, "list":[true, [], null], "late":2})");
  EXPECT_THROW(builder.add("name", "Bob"), ArgumentError);
  EXPECT_EQ(JsonObjectBuilder().build().toString(), "{}");
}

}  // namespace
}  // namespace quav
