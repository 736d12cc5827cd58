#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

PlayerStateStatic readPlayer(const std::string& keys) {
  const std::string text =
      R"({"startingIslands": [], "startingInv": [])" + (keys.empty() ? "" : ", " + keys) + "}";
  return *createFromJson<PlayerStateStatic>(-1, readJson(text));
}

std::string written(const PlayerStateStatic& player) { return recordBuilder(player).build().ToString(); }

TEST(PlayerStateStatic, RolesThatAreNotSetFallBackOnOthers) {
  const TestCatalogue catalogue;
  const EntityStatic* diamonds = &catalogue.add(2);
  const PlayerStateStatic player = readPlayer(R"("diamond": 2)");
  for (const EntityStatic* role :
       {player.adcoins, player.adCoinClaims, player.adCoinCredits, player.spinnerStep, player.spinnerSpin}) {
    EXPECT_EQ(role, diamonds);
  }
  EXPECT_EQ(player.coins, nullptr);
  EXPECT_EQ(player.coreIsland.Id(), 0);  // an island like any other
  EXPECT_EQ(player.spaceIsland.Id(), -1);
  EXPECT_EQ(player.marketMinPrice(), 0.75f);
  EXPECT_EQ(player.orderXPMultiplier(), 1.0f);
  EXPECT_EQ(player.multiplyMarketDelistPercent(7), 1);
  EXPECT_EQ(player.multiplyMarketDelistPercent(-7), -1);
}

TEST(PlayerStateStatic, HotelsStandInThreesOrFollowTheCastle) {
  const TestCatalogue catalogue;
  const EntityStatic* hotel = &catalogue.add(300);
  EXPECT_EQ(readPlayer(R"("hotelsInfo": [5, 300, 9, 6])").getHotel(5), hotel);
  EXPECT_EQ(readPlayer(R"("hotelsInfo": [5, 300])").getHotel(5), nullptr);
  const PlayerStateStatic old = readPlayer(R"("castle": 300, "castleBeds": 40, "coreIsland": 1)");
  EXPECT_EQ(old.getHotel(1), hotel);
  EXPECT_EQ(old.getHotel(2), nullptr);
}

TEST(PlayerStateStatic, ReadsBackWhatItWrites) {
  const TestCatalogue catalogue;
  const PlayerStateStatic player = readPlayer(
      R"("piggybankXP": {"monster_hatch": 12, "0": 13}, "obsoleteQuests": [10, 2, 11, 12, 20, 0],)"
      R"("seasonalMonsters": [12, {"database_id": 40}], "favoriteMonster": {"maxPlayerFavorites": 2})");
  EXPECT_EQ(player.obsoleteQuests.size(), 2u);
  EXPECT_EQ(player.obsoleteQuests[0].autoCompleteNew, (std::vector{11, 12}));
  EXPECT_TRUE(player.isSeasonalMonster(40));
  EXPECT_FALSE(player.isMythicalMonster(40));
  EXPECT_EQ(player.favoriteMonsterState.maxPlayerFavorites, 2);
  EXPECT_EQ(player.favoriteMonsterState.goldMultiplier(), 0);  // what else is absent from it is 0
  EXPECT_EQ(readPlayer("").favoriteMonsterState.goldMultiplier(), 1.5f);

  const std::string text = written(player);
  EXPECT_NE(text.find(R"("piggybankXP":{"MONSTER_HATCH":12, "CRAFT_STANDARD":13})"), text.npos);
  EXPECT_EQ(written(*createFromJson<PlayerStateStatic>(-1, readJson(text))), text);
}

TEST(PlayerStateStatic, BadDataIsRefused) {
  EXPECT_THROW(createFromJson<PlayerStateStatic>(-1, readJson(R"({"startingInv": []})")), Error);
  for (const char* keys : {R"("piggybankXP": {"SING": 1})", R"("piggybankXP": {"99": 1})",
                           R"("obsoleteQuests": [1, 3, 4])", R"("seasonalMonsters": ["x"])"}) {
    EXPECT_THROW(readPlayer(keys), Error) << keys;
  }
  // A count below zero once kept the reader in place for ever.
  EXPECT_EQ(readPlayer(R"("obsoleteQuests": [1, -2, 3, 0])").obsoleteQuests.size(), 2u);
}

TEST(DailyQuestStaticState, SaysNothingAboutItsPriceOnlyWithoutAnyData) {
  EXPECT_TRUE(DailyQuestStaticState().replacementRequirements.empty());
  const auto read = createFromJson<DailyQuestStaticState>(
      -1, readJson(R"({"events": [1, 28, 5], "daily_quest_title": "T"})"));
  EXPECT_EQ(read->replacementRequirements[0]->count, 1000);
  EXPECT_EQ(read->events.size(), 3u);
  EXPECT_EQ(read->descriptions.size(), 2u);
  EXPECT_EQ(read->dailyQuestTitle, "T");
  EXPECT_FALSE(recordBuilder(*read).build().containsKey("daily_quest_title"));
}

}  // namespace
}  // namespace quav
