#include "client/support/support_report.h"

#include "base/containers.h"
#include "client/served_game.h"
#include "client/sign_in/vyk_auth.h"
#include "client/support/object_dump.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "foundation/files/file_system.h"
#include "foundation/files/vfs.h"
#include "foundation/util/utils.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

struct SupportReportTest : ServedTest, ServedGame {
  SupportReportTest() {
    startPlaying();
    game().saves->setDirtySnapshot();
    game().saves->finish();
  }
  static CSRReport reportOf(const std::string& userGameId) {
    CSRReport report;
    report.userGameId = userGameId;
    attachFacts(report);
    return report;
  }
  static bool has(const CSRReport& report, const std::string& path, const char* alias = "playerState") {
    return contains(report.fileLocations, std::pair<std::string, std::string>(alias, path));
  }
};

TEST_F(SupportReportTest, TellsWhatHelpsAndNoSecrets) {
  const CSRReport report = reportOf("player1");
  EXPECT_TRUE(has(report, "player1/inventory.sav"));
  EXPECT_FALSE(has(report, "lastAccount.sav"));
  const std::string& state = report.manualFiles.at("GameServerState.json");
  EXPECT_EQ(state.find(login->who.token), state.npos);
  const JsonObject told = readJson(state);
  EXPECT_EQ(told.getJsonObject("session").getString("userGameID"), "player1");
  EXPECT_EQ(told.getJsonObject("activePlayer").getString("inventory"), player().inventoryToJson().ToString());
  EXPECT_TRUE(told.getJsonObject("uiPlayer").getBoolean("DUPLICATE"));
  EXPECT_GT(readJson(report.manualFiles.at("ExtraInfo.json")).getJsonNumber("totalSpaceInternal").longValue(),
            0);
  EXPECT_TRUE(readJson(report.manualFiles.at("Logs.json")).containsKey("logs"));
}

// Whoever has lost a purchase or an account needs somebody who can look for it.
TEST_F(SupportReportTest, HasAccountsUnsentCommandsAndPurchases) {
  VykAuth::Instance();
  const auto purchases = std::make_shared<FileSystem>();
  purchases->addDriver(RawFileSystemDriver(Utils::GetSavePath("vykStoreBilling", false, false)));
  VFS::AddFileSystem("vykStoreBilling", purchases);
  VFS::SaveStringToFile("vykStoreBilling", "", "unverified_receipts", "{}");
  const CSRReport report = reportOf("player1");
  EXPECT_TRUE(has(report, "account", "accounts"));
  EXPECT_TRUE(has(report, "player1/state.sav"));
  EXPECT_TRUE(has(report, "unverified_receipts", "vykStoreBilling"));
  VFS::SaveStringToFile("accounts", "", "account", R"({"loginMethods": [{"password": "hunter2"}]})");
  EXPECT_FALSE(has(reportOf("player1"), "account", "accounts")) << "with which anybody could sign in";
}

TEST_F(SupportReportTest, SendsAllSavesOfWhomNobodyKnows) {
  for (const char* userGameId : {"", "player2"})
    EXPECT_TRUE(has(reportOf(userGameId), "player1/inventory.sav"));
  GameServerState::Initialize();
  EXPECT_FALSE(reportOf("").manualFiles.contains("GameServerState.json"));
}

TEST_F(SupportReportTest, GoesToTheLoginOverlayToo) {
  VykAuth::Instance()->getSupport("Where is my egg?");
  const auto& attached = engine.platform().loginOverlay().attached();
  for (const char* name : {"letter.txt", "playerState/player1/inventory.sav", "manual/GameServerState.json",
                           "manual/ExtraInfo.json", "manual/Logs.json"}) {
    ASSERT_TRUE(attached.contains(name)) << name;
    EXPECT_FALSE(attached.at(name).empty()) << name;
  }
}

struct Islet {};
struct Pier {};

TEST(ObjectDump, WritesEachObjectOutOnceAndOnlySoDeep) {
  const Value pier = ObjectDump(typeOf<Pier>()).field("length", 3);
  const Value reef = ObjectDump(typeOf<Islet>())
                         .field("pier", pier)
                         .field("light", nullptr)
                         .field("shores", List{pier, nullptr, "sand", List{1, 2}});
  const JsonObject dump = ObjectDump(typeOf<Islet>())
                              .field("west", reef)
                              .field("east", reef)
                              .field("pier", pier)
                              .field("routes", List{reef, nullptr, List{1, 2}})
                              .property("tide", []() -> Value { throw Error("nobody has measured it"); })
                              .toJson(1);
  const auto expect = [](const JsonObject& object, const char* member, const std::string& json) {
    EXPECT_EQ(JsonSerializer::Encode(object.get(member)), json) << member;
  };
  expect(dump, "___TYPE_NAME___", '"' + typeOf<Islet>().fullName() + '"');
  expect(dump, "east", R"({"DUPLICATE":true})");
  expect(dump, "pier", R"({"DUPLICATE":true})");
  expect(dump, "routes", R"([{"DUPLICATE":true}, null, [1, 2]])");
  expect(dump, "___FAILED_PROPERTIES___", R"(["tide"])");

  const JsonObject west = dump.getJsonObject("west");
  const std::string pierText = JsonSerializer::Encode(JsonSerializer::Encode(pier)).value();
  expect(west, "pier", pierText);  // two levels down
  expect(west, "light", R"("null")");
  expect(west, "shores", "[" + pierText + R"(, null, "sand", "[1, 2]"])");
}

}  // namespace
}  // namespace quav
