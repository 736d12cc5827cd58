#include "json/json_reader.h"
#include "model/rules/replies/admin_requests.h"
#include "model/rules/replies/state_sync.h"
#include "model/rules/schedules/schedule.h"

namespace quav {
namespace {

TEST(WireRecords, ADigestLeavesOutWhatItLacks) {
  const std::string text = R"({"session":3, "sequence":7})";
  EXPECT_EQ(StateSync(JsonReader(text).readObject()).toJson().ToString(), text);
}

TEST(WireRecords, WhoLooksAfterPlayersAsksByName) {
  AdminRequestAccounts accounts;
  EXPECT_EQ(recordBuilder(accounts).build().ToString(), "{}");
  accounts.searchValue = "ann";
  EXPECT_EQ(recordBuilder(accounts).build().ToString(), R"({"search":"ann"})");
  EXPECT_EQ(createFromJson<AdminRequestNotes>(0, JsonReader(R"({"user":"u"})").readObject())->userId, "u");
}

TEST(WireRecords, ASchedulesKeysAreThoseOfTheServer) {
  Schedule schedule;
  readRecord(schedule, -1, JsonReader(R"({"id":"s", "repeatPerioddays":4, "note":"n"})").readObject());
  EXPECT_EQ(schedule.repeatPeriodDays, 4);
  EXPECT_EQ(recordBuilder(schedule).build().getInt("repeatPerioddays"), 4);
}

}  // namespace
}  // namespace quav
