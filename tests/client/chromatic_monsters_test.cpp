#include "model/catalogue/entities/monster_static.h"
#include "model/content_game.h"
#include "model/rules/rift.h"

namespace quav {
namespace {

// The demonstration's rift turns 200 into 220 or 221, just as likely, and 201 always into 222.
TEST(ChromaticMonsters, AreSortedByTheirChance) {
  const ContentGame demonstration;
  const auto idsOf = [&](std::int32_t monster, bool fromLowToHigh) {
    std::vector<std::int32_t> ids;
    for (const MonsterStatic* variant : GetSortedChromaticMonsters(monster, fromLowToHigh)) {
      ids.push_back(variant->getDatabaseID());
    }
    return ids;
  };
  EXPECT_EQ(idsOf(200, false), (std::vector<std::int32_t>{220, 221}));
  EXPECT_EQ(idsOf(200, true), (std::vector<std::int32_t>{220, 221}));
  EXPECT_EQ(FindMostCommonMonster(200)->getDatabaseID(), 220);
  EXPECT_EQ(FindMostRareMonster(999), nullptr);
  EXPECT_TRUE(requireDefinition<MonsterStatic>(220).MostCommonChromatic());
  EXPECT_FALSE(requireDefinition<MonsterStatic>(221).MostCommonChromatic());
}

}  // namespace
}  // namespace quav
