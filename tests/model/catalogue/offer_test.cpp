#include "model/catalogue/offer.h"

#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/server_command.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr int buying = 1100;

struct Command : ServerCommand {
  explicit Command(std::int64_t time) { when = ServerTime(time); }
  std::int32_t commandType() const override { return buying; }
  std::string commandName() const override { return "buying"; }
  void internalProcess(PlayerState&, MetricsData&) override {}
  std::vector<std::string> getTargetStrings() const override { return strings; }
  std::vector<std::int32_t> getTargetEntityIDs() const override { return entities; }
  std::int32_t getTargetIslandId() const override { return island; }

  std::vector<std::string> strings;
  std::vector<std::int32_t> entities;
  std::int32_t island = -1;
};

std::shared_ptr<Offer> offer(const std::string& keys) {
  return Offer::Create(-1, readJson(R"({"id": 5, "validTime": {}, "commandList": [1100])" + keys + "}"));
}

struct OfferTest : testing::Test {
  OfferTest() {
    catalogue->playerStaticState = createFromJson<PlayerStateStatic>(
        -1, readJson(R"({"startingIslands": [], "startingInv": [], "defaultOffer": 1, "limboIsland": 0})"));
    GameServerState::Instance().activePlayer = player;
  }
  TestCatalogue catalogue;
  std::shared_ptr<PlayerState> player = std::make_shared<PlayerState>();
};

TEST_F(OfferTest, ReadsBackWhatItWrites) {
  const auto full =
      offer(R"(, "name": "Sale", "gold": 50, "entity": 9, "manual": true, "clientVersions": [1, 20000],)"
            R"("validStrings": ["a"], "validIslands": [], "toastDuration": 5000000000)");
  const std::string text = full->toJson().build().ToString();
  EXPECT_EQ(Offer::Create(-1, readJson(text))->toJson().build().ToString(), text);
  EXPECT_NE(text.find(R"("toastDuration":5000000000)"), text.npos);
  EXPECT_NE(text.find(R"("validIslands":[])"), text.npos);
  EXPECT_EQ(text.find("validEntities"), text.npos);
  EXPECT_THROW(Offer::Create(-1, readJson(R"({"id": 5})")), Error);
  const JsonArray twice =
      JsonReader(R"([{"id": 5, "validTime": {}}, {"id": 5, "validTime": {}}])").readArray();
  EXPECT_THROW(Offer::jsonArrayToDict(-1, twice), ArgumentError);
}

TEST_F(OfferTest, Multiplies) {
  const auto half = offer(R"(, "diamond": 50, "time": 25)");
  EXPECT_EQ(half->applyModDiamondDown(7), 14);
  EXPECT_EQ(half->applyModDiamondUp(7), 3);
  EXPECT_EQ(half->getModTime(), 0.25);
  EXPECT_EQ(half->applyModGoldUp(500), 0);  // an offer that does not speak of coins
  EXPECT_EQ(half->applyModGoldDown(500), 0);
  const auto more = offer(R"(, "diamond": 150, "gold": 1, "piggy": 250)");
  EXPECT_EQ(more->applyPiggybankUp(5), 12);
  EXPECT_EQ(more->applyModDiamondUp(-7), -10);
  EXPECT_EQ(more->applyModDiamondUp(100'000'000), 150'000'000);
  EXPECT_EQ(more->applyModGoldDown(100'000'000), std::numeric_limits<std::int32_t>::max());
}

TEST_F(OfferTest, HoldsWithinItsLimits) {
  struct Case {
    const char* keys;
    bool holds;
  };
  Command command(1000);
  command.strings = {"pearls"};
  command.entities = {7, 8};
  command.island = 2;
  for (const auto& [keys, holds] : {
           Case{"", true}, Case{R"(, "platforms": [])", false}, Case{R"(, "platforms": ["android"])", true},
           Case{R"(, "clientVersions": [100, 200, 300, 99999])", true},
           Case{R"(, "clientVersions": [100, 200])", false}, Case{R"(, "clientVersions": [])", true},
           Case{R"(, "validStrings": ["pearls"])", true}, Case{R"(, "validStrings": ["shells"])", false},
           Case{R"(, "validEntities": [8])", true}, Case{R"(, "validEntities": [9])", false},
           Case{R"(, "validIslands": [1])", false}, Case{R"(, "validIslands": [1, 2])", true},
           Case{R"(, "entity": 9)", false},  // which the player does not hold
       }) {
    EXPECT_EQ(offer(keys)->applies(command), holds) << keys;
  }
  GameServerState::Instance().clientVersion = 8149;  // knew no limits
  EXPECT_TRUE(offer(R"(, "platforms": [], "validEntities": [9])")->applies(command));
  GameServerState::Instance().clientVersion = 17796;

  EXPECT_FALSE(Offer::Create(-1, readJson(R"({"id": 5, "validTime": {}})"))->applies(command));
  // The default one is for all commands.
  EXPECT_TRUE(Offer::Create(-1, readJson(R"({"id": 1, "validTime": {}})"))->applies(command));
}

TEST(VersionRange, NeverEndsBeforeItBegins) {
  VersionRange range{100, 200};
  range.setMinVersion(150);
  EXPECT_EQ(range, (VersionRange{150, 200}));
  range.setMinVersion(300);
  EXPECT_EQ(range, (VersionRange{300, 300}));
  range.setMaxVersion(50);
  EXPECT_EQ(range, (VersionRange{50, 50}));
}

TEST_F(OfferTest, GraceIsInMilliseconds) {
  const auto ended =
      Offer::Create(-1, readJson(R"({"id": 5, "validTime": {"end": 5000}, "commandList": [1100]})"));
  EXPECT_TRUE(ended->applies(Command(5200), 300));
  EXPECT_FALSE(ended->applies(Command(6000), 300));
}

TEST_F(OfferTest, ATokenGivesEachPlayerAWindow) {
  const auto coupons = std::make_shared<CouponList>();
  GameServerState::Instance().couponList = coupons;
  const auto token = coupons->tokens[9] = std::make_shared<TokenStatic>();
  token->databaseId = 9;
  token->timeStamp = 3;
  token->duration = ServerTime(500'000);
  player->inventory.internalSetItem({9, 1});
  player->inventory.addTimeStamp({3, ServerTime(2'000'000)});

  const auto pack = Offer::Create(-1, readJson(R"({"id": 5, "validTime": {"start": 1000000, "end": 9000000},)"
                                               R"("entity": 9, "commandList": [1100]})"));
  EXPECT_EQ(pack->PersonalValidTime().start.getLong(), 2'000'000);
  EXPECT_EQ(pack->PersonalValidTime().end.getLong(), 2'500'000);
  EXPECT_EQ(pack->validTime.end.getLong(), 9'000'000);
  EXPECT_TRUE(pack->applies(Command(2'499'999)));
  EXPECT_FALSE(pack->applies(Command(2'600'000)));
  EXPECT_FALSE(pack->applies(Command(1'900'000)));
}

TEST_F(OfferTest, UnlocksWhatItLists) {
  EntityStatic& entry = catalogue.add(7);
  EXPECT_FALSE(entry.getIsLocked(nullptr));
  entry.isLocked = true;
  EXPECT_TRUE(entry.getIsLocked(nullptr));
  EXPECT_TRUE(entry.getIsLocked(offer("").get()));
  EXPECT_FALSE(entry.getIsLocked(offer(R"(, "validEntities": [7])").get()));
}

TEST_F(OfferTest, TheFirstOpenBoardIsFree) {
  const auto board = [&](int id, const std::string& windows) {
    const std::string text =
        std::string("{") + (entryKeys + 1) + R"(, "boardLength": 12,)" +
        R"("prizeList": [{"location": 3, "prizeId": 4, "count": 5}, {"location": 3, "prizeId": 6}],)" +
        R"("rollValues": {"cost": [], "inventory": false, "store": false, "orders": false,)" +
        R"("items": [], "table": []}, "activeTimes": )" + windows + "}";
    auto read = SpinnerBoardStatic::Create(-1, readJson(text));
    read->databaseId = id;
    catalogue->spinnerBoards.Add(read);
    return read;
  };
  const auto never = board(1, "[]"), early = board(2, R"([{"end": 100}])"), always = board(3, "[{}]");
  EXPECT_EQ(SpinnerBoardStatic::GetAssociatedFreeBoard(ServerTime(50)), 2);
  EXPECT_EQ(SpinnerBoardStatic::GetAssociatedFreeBoard(ServerTime(500)), 3);
  EXPECT_EQ(SpinnerBoardStatic::GetAssociatedFreeBoard(ServerTime()), 0);
  EXPECT_EQ(never->locationPrize(2)->getDatabaseID(), 4);
  EXPECT_EQ(never->locationPrize(3), nullptr);
  const std::string text = early->toJson().ToString();
  EXPECT_EQ(SpinnerBoardStatic::Create(-1, readJson(text))->toJson().ToString(), text);
}

}  // namespace
}  // namespace quav
