#include "json/json_serializer.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

std::string reread(std::string_view text) {
  bool success = false;
  const Value value = JsonSerializer::Decode(text, success);
  return success ? JsonSerializer::Encode(value).value() : "unreadable";
}

TEST(JsonSerializer, ReadsWhatOldFilesAndServersWrite) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"b":1,"a":[true,false,null,"x"],"c":{}})", R"({"b":1, "a":[true, false, null, "x"], "c":{}})"},
      {"{,,\"a\":1 \"b\":2,,}", R"({"a":1, "b":2})"},
      {"[1 2,,3,]", "[1, 2, 3]"},
      {"{} stray", "{}"},
      {" \t\r\n[1] x", "[1]"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3, "b":2})"},
      {"{'a\":1}", R"({"a":1})"},  // any character opens a name
      {"{€a\":1}", R"({"a":1})"},
      {"[truefalse]", "[true, false]"},
      {"nullx", "null"},
      {"", "unreadable"},
      {" ", "unreadable"},
      {"\f[1]", "unreadable"},
      {"\xEF\xBB\xBF{}", "unreadable"},
      {"{\"a\":1", "unreadable"},
      {"{\"a\" 1}", "unreadable"},
      {"{\"a\":}", "unreadable"},
      {"{\"a", "unreadable"},
      {"[1", "unreadable"},
      {"[1,", "unreadable"},
      {"[:]", "unreadable"},
      {"]", "unreadable"},
      {"+1", "unreadable"},
      {".5", "unreadable"},
      {"tru", "unreadable"},
      {"\"open", "unreadable"},
      {"\"open\\", "unreadable"},
  };
  for (const auto& [text, again] : cases) EXPECT_EQ(reread(text), again) << text;
}

TEST(JsonSerializer, NumbersKeepTheirKindAndNeverFail) {
  using Kind = Value::Kind;
  const struct {
    const char* text;
    Kind kind;
    const char* again;
  } cases[] = {
      {"7", Kind::int64, "7"},
      {"-0", Kind::int64, "0"},
      {"007", Kind::int64, "7"},
      {"5-", Kind::int64, "-5"},
      {"1e3", Kind::int64, "1000"},
      {"999999999999999999", Kind::int64, "999999999999999999"},
      {"9223372036854775807", Kind::int64, "9223372036854775807"},
      {"-9223372036854775808", Kind::int64, "-9223372036854775808"},
      {"9223372036854775808", Kind::text, "\"9223372036854775808\""},
      {"1-2", Kind::text, "\"1-2\""},
      {"--1", Kind::text, "\"--1\""},
      {"-", Kind::text, "\"-\""},
      {"1e-2", Kind::text, "\"1e-2\""},
      {"1.0", Kind::float32, "1"},
      {"1.", Kind::float32, "1"},
      {"-.5", Kind::float32, "-0.5"},
      {"0.1", Kind::float32, "0.1"},
      {"2.5e3", Kind::float32, "2500"},
      {"16777217.0", Kind::float32, "1.677722E+07"},
      {"0.00001", Kind::float32, "1E-05"},
      {"1.0e39", Kind::text, "\"1.0e39\""},
      {"1.2.3", Kind::text, "\"1.2.3\""},
  };
  for (const auto& [text, kind, again] : cases) {
    EXPECT_EQ(JsonSerializer::Decode(text).kind(), kind) << text;
    EXPECT_EQ(reread(text), again) << text;
  }
  EXPECT_EQ(JsonSerializer::Decode("0.1").number(), static_cast<double>(0.1f));
}

TEST(JsonSerializer, EscapesReadAndAreWrittenAsUnits) {
  const std::pair<const char*, const char*> cases[] = {
      {R"("\"\\\/\b\f\n\r\t")", "\"\\/\b\f\n\r\t"},
      {R"("caf\u00e9\u00C9")", "caféÉ"},
      {R"("\ud83d\uDE00")", "😀"},
      {R"("a\qb\€c")", "abc"},
      {"\"raw\té\n\"", "raw\té\n"},
  };
  for (const auto& [json, text] : cases) EXPECT_EQ(JsonSerializer::Decode(json).text(), text) << json;
  for (const char* bad : {R"("\u12")", R"("\u12g4")", R"("\u+123")", R"("\u-123")"})
    EXPECT_EQ(reread(bad), "unreadable");

  EXPECT_EQ(JsonSerializer::Encode("\"\\/\b\f\n\r\t\v\x7F é😀"),
            R"("\"\\/\b\f\n\r\t\u000b\u007f \u00e9\ud83d\ude00")");
  EXPECT_EQ(reread(R"("\ud83d x \ude00")"), R"("\ud83d x \ude00")") << "half a pair must survive";
}

TEST(JsonSerializer, BytesNeedNotBeGoodText) {
  const std::string_view bytes = "\"a\xFF\xED\xA0\x80\"";
  EXPECT_EQ(JsonSerializer::Decode(std::as_bytes(std::span(bytes))).text(), "a\uFFFD\uFFFD\uFFFD\uFFFD");
  EXPECT_EQ(reread(bytes), R"("a\ufffd\ud800")") << "but a text is taken as it stands";
}

TEST(JsonSerializer, RefusesWhatIsNestedTooDeeply) {
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_EQ(reread(nested(JsonSerializer::mostNested)), nested(JsonSerializer::mostNested));
  EXPECT_EQ(reread(nested(JsonSerializer::mostNested + 1)), "unreadable");
  EXPECT_EQ(reread(std::string(1'000'000, '[')), "unreadable");
  std::string objects;
  for (int i = 0; i < 100'000; ++i) objects += "{\"a\":";
  EXPECT_EQ(reread(objects), "unreadable");

  const Value list = List{};
  list.list().push_back(list);
  EXPECT_EQ(JsonSerializer::Encode(list), std::nullopt);
  list.list().clear();
}

TEST(JsonSerializer, WritesWhatCodeMade) {
  const Value value = List{1, std::int64_t{1} << 62, 0.1, 1e15, 0.25f, 1.0 / 0.0, nullptr, List{}, Table()};
  EXPECT_EQ(JsonSerializer::Encode(value), "[1, 4611686018427387904, 0.1, 1E+15, 0.25, null, null, [], {}]");
  EXPECT_TRUE(JsonSerializer::IsNumeric(" 1e3"));
  EXPECT_FALSE(JsonSerializer::IsNumeric("one"));
  EXPECT_FALSE(JsonSerializer::IsNumeric({}));
}

struct Island {
  std::string name;
  std::vector<int> monsters;
  static void describe(TypeBuilder<Island>& type) {
    type.field("name", &Island::name);
    type.field("monsters", &Island::monsters);
  }
};

TEST(JsonSerializer, FillsDescribedRecords) {
  Island island{"old", {1}};
  JsonSerializer::Decode(island, R"({"monsters":[3,4]})");
  EXPECT_EQ(island.name, "old");
  EXPECT_EQ(island.monsters, (std::vector{3, 4}));
  EXPECT_THROW(JsonSerializer::Decode(island, R"({"size":3})"), NotFoundError);
}

}  // namespace
}  // namespace quav
