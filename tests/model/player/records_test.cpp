#include "client/game_server_state.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/ad_segment_data.h"
#include "model/player/coupon_list.h"
#include "model/player/friend.h"
#include "model/player/leaderboard_data.h"
#include "model/player/monster_collection.h"
#include "model/player/player_info.h"
#include "model/player/spinner_board_progress.h"
#include "model/player/voter_box.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(PlayerInfo, AnAbsentLevelIsNone) {
  EXPECT_EQ(PlayerInfo().level, 1);
  const PlayerInfo read(-1, readJson("{}"));
  EXPECT_EQ(read.level, 0);
  EXPECT_EQ(read.adminMailId, "0");
  EXPECT_EQ(read.currentResponse, "[]");
}

TEST(PlayerInfo, APresetSaysHowFarItIs) {
  PlayerInfo info;
  info.displayName = "Ann";
  info.loadedSessionIndex = 3;
  info.loadPreset(readJson(R"({"level": 9, "loadedSequence": 4, "display_name": "Bob"})"));
  EXPECT_EQ(fmt::format("{} {} {} {} {}", info.displayName, info.level, info.loadedSessionIndex,
                        info.loadedSequenceIndex, info.currentResponse),
            "Ann 9 3 4 []");
}

TEST(MonsterCollection, HoldsEachKindOnceForEachIsland) {
  MonsterCollection collection;
  for (const std::int32_t monster : {9, 7, 9}) collection.AddMonster(3, monster);
  const std::string text = R"({"collection":[{"island_id":3, "monsters":[9, 7]}]})";
  EXPECT_EQ(recordBuilder(collection).build().ToString(), text);
  EXPECT_EQ(*MonsterCollection(-1, readJson(text)).GetMonsters(3), (std::vector{9, 7}));
  EXPECT_EQ(collection.GetMonsters(4), nullptr);
  EXPECT_THROW(MonsterCollection(-1, readJson(R"({"collection": [{"island_id": 3, "monsters": []},
                                                                 {"island_id": 3, "monsters": []}]})")),
               ArgumentError);
}

TEST(AdSegmentData, CountsWhatIsANumber) {
  using enum AdSegmentData::KEY;
  AdSegmentData data;
  data.incrementNumericValue(AMOUNT_SPENT, 5);
  data.incrementNumericValue(AMOUNT_SPENT, 10);
  data.setValue(NUMBER_OF_PURCHASES, "ten");
  data.incrementNumericValue(NUMBER_OF_PURCHASES, 1);
  EXPECT_EQ(data.toJson().ToString(),
            R"({"segment_data":[["AMOUNT_SPENT", "15"], ["NUMBER_OF_PURCHASES", "ten"]]})");
  data.removeEntry(AMOUNT_SPENT);
  EXPECT_FALSE(data.containsKey(AMOUNT_SPENT));
  EXPECT_EQ(data.getValue(LAST_PURCHASE_DATE), std::nullopt);
}

TEST(PlayerInfo, TheDeviceIsATextForOldClients) {
  PlayerInfo info;
  info.sessionDevice = AuthDevice("id", "android", {{"advertising_id", "7"}});
  for (const int version : {10034, 10035}) {
    info.clientVersion = version;
    const JsonObject json = info.toJson(true);
    EXPECT_EQ(json.get("session_device").isTable(), version == 10035);
    EXPECT_EQ(PlayerInfo(-1, json).sessionDevice->deviceIdentifiers, info.sessionDevice->deviceIdentifiers);
  }
  EXPECT_THROW(PlayerInfo(-1, readJson(R"({"session_device": "{"})")), std::exception);
}

TEST(PlayerInfo, ShowsVisitorsOnlyTheProfile) {
  PlayerInfo info;
  info.userGameId = "game";
  info.setLastBreedingCombination(5, 6, 7);
  info.setLastBreedingCombination(5, 8, 9);
  info.currentResponse = "[1]";
  const JsonObject own = info.toJson(true), visitor = info.toVisitorJson({}).build(),
                   basic = info.toBasicJson();
  for (const char* key : {"user_game_id", "last_batch", "current_response", "last_breeding_combos"}) {
    EXPECT_TRUE(own.containsKey(key));
    EXPECT_FALSE(visitor.containsKey(key));
  }
  EXPECT_TRUE(visitor.containsKey("tutorial_complete"));
  EXPECT_FALSE(basic.containsKey("tutorial_complete"));
  EXPECT_EQ(info.toJson(false).getString("current_response"), "[]");
  EXPECT_EQ(PlayerInfo(-1, own).getLastBreedingCombination(5)->monsterId1, 8);
  EXPECT_EQ(PlayerInfo(-1, own).toJson(true).ToString(), own.ToString());
}

TEST(Friend, MustSayWhetherItIsAFavourite) {
  const Friend read(readJson(R"({"user": "u", "is_favorite": true})"));
  EXPECT_EQ(read.level, 0);
  EXPECT_EQ(read.toJson().getString("display_name"), "");
  EXPECT_THROW(Friend(readJson(R"({"user": "u"})")), NullAccessError);
}

TEST(LeaderboardData, ReadsBackWhatItWrites) {
  LeaderboardData board("islands", 10);
  EXPECT_EQ(board.toJson().getInt("playerSore"), -1);
  board.entries.push_back({"u1", "m", 1200, nullptr});
  EXPECT_EQ(board.entries[0].ToString(), "1200(u1-m)");
  EXPECT_THROW(board.toJson(), NullAccessError);
  board.entries[0].player = std::make_shared<PlayerInfo>();
  EXPECT_EQ(LeaderboardData(-1, board.toJson()).toJson().ToString(), board.toJson().ToString());
  EXPECT_FALSE(LeaderboardInstance().toJson().containsKey("leaderboardItemsGlobalRanks"));
}

TEST(VoterBox, ForgetsTheOldestVotes) {
  std::string votes;
  for (int island = 0; island < 300; ++island) votes += fmt::format(R"("u", {}, )", island);
  VoterBox box(-1, readJson(R"({"votes": [)" + votes + R"("v", 7]})"));
  EXPECT_FALSE(box.canVote("u", 0));
  box.addVote("w", 1);
  EXPECT_EQ(box.voteCount(), VoterBox::MAX_VOTES);
  EXPECT_TRUE(box.canVote("u", 50));
  EXPECT_FALSE(box.canVote("u", 52));
  EXPECT_FALSE(box.canVote("w", 1));
  EXPECT_EQ(VoterBox(-1, box.toJson()).toJson().ToString(), box.toJson().ToString());
  EXPECT_THROW(VoterBox(-1, readJson(R"({"votes": ["u"]})")), RangeError);
}

TEST(VoterBox, CanBeEmptiedOnceForEachTime) {
  VoterBox box;
  box.nextReset = ServerTime(100);
  EXPECT_FALSE(box.checkCanReset(ServerTime(99)));
  EXPECT_TRUE(box.checkCanReset(ServerTime(100)));
  box.reset(ServerTime(100));
  EXPECT_FALSE(box.checkCanReset(ServerTime(500)));
  for (const auto& [text, latest] : {std::pair{R"({"votes": [], "timestamp": 9, "canReset": true})", 9},
                                     {R"({"votes": [], "timestamp": 9, "canReset": false})", 0},
                                     {R"({"votes": [], "timestamp": 9})", 9}}) {
    EXPECT_EQ(VoterBox(-1, readJson(text)).didReset.getLong(), latest) << text;
  }
}

TEST(CouponList, ReadsBackWhatItWrites) {
  CouponList list;
  list.couponsVersionId = 4;
  for (const std::int32_t id : {7, 3, 5}) {
    auto offer = std::make_shared<Offer>();
    offer->setDatabaseID(id);
    offer->canShowToast = id != 3;
    list.addCoupon(offer);
    EXPECT_THROW(list.addCoupon(offer), ArgumentError);
  }
  list.addTimeStamp(std::make_shared<TimeStampStatic>(9));
  list.removeCoupon(99);
  const JsonObject json = list.toJson();
  EXPECT_EQ(json.getInt("dataFormat"), 1);
  const CouponList again(0, json);
  EXPECT_EQ(again.toJson().ToString(), json.ToString());
  ASSERT_EQ(again.getValidToasts().size(), 2u);
  EXPECT_EQ(again.getValidToasts()[0]->getDatabaseID(), 5);
  EXPECT_TRUE(CouponList(0, readJson(R"({"coupons": []})")).toJson().containsKey("tokens"));
}

// A board of 20 slots whose dice show the items 1 to 4, of which 1 and 2 never fall.
struct SpinnerTest : testing::Test {
  SpinnerTest() {
    auto board = std::make_shared<SpinnerBoardStatic>();
    board->databaseId = 7;
    board->boardLength = 20;
    board->rollValues = std::make_shared<LootBagStatic>();
    for (std::int32_t face = 1; face <= 4; ++face) {
      catalogue.add(face);
      LootBagItemStatic item;
      item.setEntity(face);
      item.probability = face < 3 ? 0 : 50;
      board->rollValues->tableItems.push_back(item);
    }
    catalogue->spinnerBoards.Add(board);
  }
  static std::vector<std::int32_t> facesOf(const std::vector<LootBagItem>& dice) {
    std::vector<std::int32_t> faces;
    for (const LootBagItem& die : dice) faces.push_back(die.getDatabaseID());
    return faces;
  }

  TestCatalogue catalogue;
  SpinnerBoardProgress progress{RNG::create(5), 7};
};

TEST_F(SpinnerTest, TheFirstThrowOnABoardIsSure) {
  const std::string before = progress.toJson().ToString();
  EXPECT_EQ(facesOf(progress.getSpinValue()), (std::vector<std::int32_t>{1, 2, 3}));
  EXPECT_EQ(progress.toJson().ToString(), before);
  GameServerState::Instance().clientVersion = 10829;
  EXPECT_NE(facesOf(progress.getSpinValue()), (std::vector<std::int32_t>{1, 2, 3}));
}

TEST_F(SpinnerTest, APeekShowsTheNextThrow) {
  progress.advanceToken(17);
  for (int i = 0; i < 5; ++i) {
    const std::vector<std::int32_t> peeked = facesOf(progress.peekSpinValue());
    EXPECT_EQ(facesOf(progress.getSpinValue()), peeked);
  }
  progress.advanceToken(5);
  EXPECT_EQ(progress.position, 19);
}

TEST_F(SpinnerTest, ABoardThatIsOverKeepsItsToken) {
  progress.advanceToken(3);
  progress.resetProgress(ServerTime(50));
  progress.boardExpiry = ServerTime(100);
  progress.resetProgress(ServerTime(100));
  EXPECT_EQ(progress.position, 3);
  progress.resetProgress(ServerTime(99));
  EXPECT_EQ(progress.position, 0);

  SpinnerBoardProgressHeader all;
  EXPECT_EQ(all.toJson().ToString(), R"({"freeSpin":0, "days":0, "data":[]})");
  all.spinnerBoardProgress[7] = std::make_shared<SpinnerBoardProgress>(progress);
  SpinnerBoardProgressHeader again;
  readRecord(again, -1, all.toJson());
  EXPECT_EQ(again.toJson().ToString(), all.toJson().ToString());
}

}  // namespace
}  // namespace quav
