#include "app/game_fixture.h"
#include "client/game_server_state.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "menus/social/leaderboard_menu_script.h"

namespace quav {
namespace {

TEST_F(IslandFixture, LeaderboardsLeadToTheIslandsOfOthers) {
  constexpr std::int32_t airship = 307, ticket = 12;
  player().info.level = 9;
  player().inventory.internalSetItem({ticket, 60});
  sync();
  grid().AttemptSelectEntity(&first(airship));
  play(R"(
click "ContextButton_Leaderboards"
click "menu_popup_notification/OK"
wait "Leaderboard entry")");
  run(1);
  shoot("leaderboards");
  play(R"(
expect "Shipper player rank/Rank label" "6"
click "All time button")");
  // Whoever scrolls while the rows rise finds no gap below them.
  auto* packers = engine.scene().first<LeaderboardMenuScript>()->object().getInChildren<ScrollView>();
  packers->moveBy({0, 250});
  run(2);
  EXPECT_LE(packers->contentBounds().y, packers->panel().rect().y + 1);
  play(R"(
click "Monthly button"
click "All time button"
expect "Top shippers/Rank label[1]"
expect no "Top shippers/Rank label[4]"
expect "Top shippers/Rank label[4]"
expect "Shipper player rank/Rank label" "4"
expect "Shipper player rank/Leaderboard points" "60")");
  // The card comes up under the finger, and a press on it puts it away. A double click does one of them.
  const std::string marlo = placeOf(*Onlooker(engine).find("Top shippers/Name label[Marlo]").front());
  for (const char* card : {"", "no ", ""})
    play(fmt::format("click {0}\nwait 0.1\nclick {0}\nwait 0.5\nexpect {1}\"menu_leaderboards/Visit\"", marlo,
                     card));
  shoot("leaderboards_player");
  EXPECT_LT(find("Selected")->transform().position().x, 0) << "over the row";
  play(R"(
click "menu_leaderboards/Visit"
wait no "menu_leaderboards"
wait "ContextButton_Home")");
  EXPECT_TRUE(game().isVisiting());
}

}  // namespace
}  // namespace quav
