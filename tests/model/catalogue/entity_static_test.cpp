/*
 * Covers the JSON form of a plain catalogue entry: a full round trip, the defaults for missing
 * optional keys, and the error for missing required ones. The tests parse literal text, create an
 * entry from it and inspect its fields or its rewritten JSON.
 */
#include "model/catalogue/entities/entity_static.h"

#include "json/json_reader.h"

namespace quav {
namespace {

JsonObject read(const char* json) { return JsonReader(json).readObject(); }

TEST(EntityStatic, ReadsBackWhatItWrites) {
  const char* text =
      R"({"database_id":7, "level":3, "cost":[[4, 100], [5, 2]], "inventory":true, "store":false, )"
      R"("market":true, "locked":true, "name":"APPLE", "description":"APPLE_TEXT", "orders":true, )"
      R"("stackSize":10, "restrictedTo":[1, 2], "isSeparateTimer":false, "min_version":20, )"
      R"("fixed_sell_price":false})";
  const auto entry = EntityStatic::Create(-1, read(text));
  // Compares text, so key order counts too; database_id stays 7 although -1 was passed to Create.
  EXPECT_EQ(entry->toJson().ToString(), text);
  // There is no key for this flag: it follows from restrictedTo being given.
  EXPECT_TRUE(entry->islandRestricted);
  EXPECT_EQ(entry->cost[0]->count, 100);
}

TEST(EntityStatic, OptionalKeysHaveTheirDefaults) {
  const auto entry =
      EntityStatic::Create(-1, read(R"({"cost": [], "inventory": true, "store": true, "orders": false})"));
  EXPECT_EQ(entry->minVersion, 1);
  EXPECT_TRUE(entry->marketVisible);
  EXPECT_FALSE(entry->islandRestricted);
  EXPECT_EQ(entry->getStackCapacity(), 1);
  // Defaults are not written back: minVersion is 1 here, yet its key stays absent.
  EXPECT_FALSE(entry->toJson().containsKey("min_version"));
  EXPECT_FALSE(entry->toJson().containsKey("restrictedTo"));
}

TEST(EntityStatic, WithoutARequiredKeyItCannotBeRead) {
  // Here cost is missing, and below it inventory; the other required keys are present, so each
  // throw has a single cause.
  EXPECT_THROW(EntityStatic::Create(-1, read(R"({"inventory": true, "store": true, "orders": false})")),
               NullAccessError);
  EXPECT_THROW(EntityStatic::Create(-1, read(R"({"cost": [], "store": true, "orders": false})")),
               NullAccessError);
}

}  // namespace
}  // namespace quav
