#include "model/player/monster_collection.h"

#include "foundation/json/json_reader.h"

namespace quav {
namespace {

TEST(MonsterCollection, KeepsEachKindOnceInItsOrder) {
  MonsterCollection collection;
  for (const std::int32_t monster : {9, 4, 9}) collection.AddMonster(3, monster);
  const std::string text = R"({"collection":[{"island_id":3, "monsters":[9, 4]}]})";
  EXPECT_EQ(collection.toJson().ToString(), text);
  EXPECT_EQ(MonsterCollection(-1, JsonReader(text).readObject()).toJson().ToString(), text);
  EXPECT_EQ(collection.GetMonsters(1), nullptr);
  const std::string twice =
      R"({"collection":[{"island_id":3, "monsters":[]}, {"island_id":3, "monsters":[]}]})";
  EXPECT_THROW(MonsterCollection(-1, JsonReader(twice).readObject()), ArgumentError);
}

}  // namespace
}  // namespace quav
