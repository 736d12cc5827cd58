#include <limits>

#include "app/game_fixture.h"
#include "app/practice_program.h"
#include "base/merge_sort.h"
#include "client/local/local_data.h"
#include "client/server/player_sync.h"
#include "engine/graphics/sprite.h"
#include "engine/platform/temporary_folder.h"
#include "engine/text/markup.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/singletons/reset_helper.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_monster.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/social/friends_list.h"
#include "menus/social/friends_menu_script.h"
#include "menus/social/player_names.h"
#include "menus/social/portrait_select_menu.h"
#include "menus/social/visit_banners.h"
#include "menus/social/visiting.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/entities/monster.h"
#include "model/player/friend.h"
#include "model/player/leaderboard_data.h"
#include "model/rules/entities.h"
#include "ui/core/menu_script.h"

namespace quav {
namespace {

using PortraitTest = MenuFixture;

TEST_F(PortraitTest, ThePlayerChoosesAmongThoseOfMonstersThatThePlayerHas) {
  GameServerState::disableServer = true;
  constexpr std::int32_t pipfrond = 451, bombu = 452;
  const auto& portraits = game().getStaticData()->portraits;
  player().inventory.internalSetItem({portraits.Get(pipfrond)->RequiredEntity.Id(), 1});
  player().inventory.internalSetItem({portraits.Get(bombu)->RequiredEntity.Id(), 1});
  player().info.displayImage = "db:452";
  Friend self;
  self.displayName = "Ada";

  const auto open = [&] {
    auto* menu = ui->PushMenu<PortraitSelectMenu>("menu_portrait_select");
    menu->Init(self);
    return menu;
  };
  std::vector<std::int32_t> changes;
  open()->PortraitChanged.subscribe(
      &engine, [&](const PortraitStatic& chosen) { changes.push_back(chosen.databaseId); });
  play(R"(
expect "PORTRAIT_PIPFROND"
expect no "PORTRAIT_LUMI"
expect "PORTRAIT_BOMBU/Check sprite"
expect no "PORTRAIT_PALM/Check sprite"
wait 0.5)");
  shoot("portraits");
  play(R"(
click "PORTRAIT_PIPFROND"
expect "PORTRAIT_PIPFROND/Check sprite"
expect no "PORTRAIT_BOMBU/Check sprite"
click "Confirm"
wait no "menu_portrait_select")");
  EXPECT_EQ(changes, std::vector{pipfrond});
  EXPECT_EQ(player().info.displayImage, "db:451");

  // Who changes nothing keeps it; who has a portrait no more begins with the one of all.
  player().inventory.internalSetItem({portraits.Get(pipfrond)->RequiredEntity.Id(), 0});
  open();
  play(R"(
expect "PORTRAIT_PALM/Check sprite"
expect no "PORTRAIT_PIPFROND"
click "menu_portrait_select/Close"
wait no "menu_portrait_select")");
  EXPECT_EQ(player().info.displayImage, "db:451");
}

TEST(PortraitOrderTest, ShortNamesComeFirstAndSpecialOnesLast) {
  const auto order = [](const char* first, const char* second) {
    PortraitStatic a, b;
    a.setName(first);
    b.setName(second);
    return PortraitSelectMenu::PortraitSort(&a, &b);
  };
  EXPECT_LT(order("portrait_2", "portrait_10"), 0);
  EXPECT_LT(order("portrait_10_x", "portrait_P1"), 0);
  EXPECT_LT(order("portrait_ab", "portrait_ac"), 0);
  EXPECT_EQ(order("portrait_2", "portrait_2"), 0);
}

TEST(FriendsOrderTest, FavouritesComeFirstThenNamesThenWhoHasComeFurther) {
  const auto one = [](const char* id, const char* name, int level, bool isFavorite) {
    auto made = std::make_shared<Friend>();
    made->userId = id;
    made->displayName = name;
    made->level = level;
    made->isFavorite = isFavorite;
    return made;
  };
  std::vector friends{one("a", "Bo", 20, false), one("d", "Bo", 35, false), one("c", "Bo", 20, false),
                      one("b", "Ada", 1, false), one("e", "Zoe", 1, true)};
  mergeSort(friends, FriendsList::FriendSort);
  std::string order;
  for (const auto& friendly : friends) order += friendly->userId;
  EXPECT_EQ(order, "ebdac");
}

TEST(FriendsOrderTest, AServerMayNameAnyLevel) {
  const auto lowest = std::make_shared<Friend>(), highest = std::make_shared<Friend>();
  lowest->level = std::numeric_limits<std::int32_t>::min();
  highest->level = std::numeric_limits<std::int32_t>::max();
  EXPECT_GT(FriendsList::FriendSort(lowest, highest), 0);
  EXPECT_LT(FriendsList::FriendSort(highest, lowest), 0);
}

TEST(PlayerNamesTest, BracketsInANameAreLetters) {
  for (const char* name : {"[s]Bo", "[00000000]Ghost", "Ada [b][-]"}) {
    EXPECT_EQ(stripMarkup(playerName(name)), name);
  }
}

TEST(PlayerNamesTest, OthersFillNoMoreThanALine) {
  const std::string name = playerName("Bo\n" + std::string(1'000'000, 'o'));
  EXPECT_TRUE(name.starts_with("Bo o"));
  EXPECT_LT(name.size(), 50u);
}

class FriendsMenuTest : public MenuFixture {
 public:
  void add(const char* id, const char* name, const char* message = "") {
    auto made = std::make_shared<Friend>();
    made->userId = id;
    made->displayName = name;
    made->displayMessage = message;
    player().addFriend(made);
  }
};

TEST_F(FriendsMenuTest, ASyncBringsNewFriendsUnderTheOpenMenu) {
  GameServerState::disableServer = true;
  add("a", "Ada", "[00000000]nobody reads this");
  add("b", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW", "\n\n\nfar below");
  add("c", "over\nunder\nmore\nmore\nmore");
  auto* menu = ui->PushMenu<FriendsMenuScript>("menu_friends");
  menu->Init();
  game().friendsupdated();
  play(R"(
click "Friend entry[1]"
wait 0.7)");
  shoot("friends_hostile");
  resizeScreen(engine, "phone");
  run(0.2);
  const Rect frame = Onlooker(engine).look(*find("menu_friends")->child("Frame")).area;
  EXPECT_GE(frame.x, engine.input().screen().safeArea.x) << "no notch hides it";
  resizeScreen(engine, "wide");
  run(0.2);
  game().setPlayer(player().deepCopy());
  GameStateManager::Instance().PlayerStateSynced();
  play(R"(
click "Friend entry[1]"
wait 0.5)");
  menu->ToggleFavourite();
  play(R"(expect "Favourite sprite")");
  menu->ToggleFavourite();
  play(R"(expect no "Favourite sprite")");
}

using TopIslandsTest = MenuFixture;

TEST_F(TopIslandsTest, PagesHaveTwentyIslands) {
  GameServerState::disableServer = true;
  LeaderboardData board("islands_1_1699999200000", 100);
  for (int i = 0; i < 45; ++i) {
    const auto player = std::make_shared<PlayerInfo>();
    player->displayName = "Player " + std::to_string(i + 1);
    board.entries.push_back({std::to_string(i), i == 0 ? "" : "2", 100 - i, player});
  }
  ui->PushMenu<MenuScript>("menu_topislands")->Init();
  game().IslandLeaderboardResponseReceived(board);
  play(R"(
expect "Week label" "Week of 2023-11-14"
expect "Rank title" "RANK 1 - 20"
expect no "Top island entry"
wait "Top island entry"
expect no "menu_topislands/Loading spinner"
expect "Top island entry[1]/Island label" "Tumble Isle"
expect "Top island entry[2]/Island label" "Hush Atoll"
expect no "Page backwards"
click "Page forward"
click "Page forward"
expect "Rank title" "RANK 41 - 45"
wait "Top island entry"
expect "Username label[1]" "Player 41"
expect no "Page forward"
click "Page backwards"
expect "Rank title" "RANK 21 - 40")");
}

TEST_F(TopIslandsTest, AReferralCodeIsTakenOnce) {
  ui->PushMenu<MenuScript>("menu_submit_referral")->Init();
  play(R"(
expect "Referral input"
wait 0.5)");
  shoot("referral");
  play(R"(
click "Submit"
expect "Answer"
expect no "Referral input"
click "menu_submit_referral/Close"
wait no "menu_submit_referral")");
}

// What the player owns, and where it stands.
std::string possessions(const PlayerState& player) {
  std::string all;
  for (const auto& item : player.getInstanceItems()) {
    all += fmt::format("{} {} {} {},{}\n", item->instanceId, item->staticData.Id(), item->getLevel(), item->x,
                       item->y);
  }
  return all;
}

// With a server, which alone knows who is friends with whom.
class FriendsTest : private PracticeProgram, public IslandFixture {
 public:
  FriendsTest() : IslandFixture(address) {}
  ~FriendsTest() override { GameServerState::disableServer = true; }
};

TEST_F(FriendsTest, AFriendIsFoundByCodeAndVisited) {
  const std::string before = possessions(player());
  play(R"(
click "ContextButton_Friends"
wait 1 
wait "Friend entry"
click "ContextButton_MyProfile"
click "Player name input"
text Ada
key enter
wait 0.3)");
  EXPECT_EQ(player().info.displayName, "Ada");
  const std::string ownCode = player().info.friendCode;
  play("expect \"Player friend code\" \"" + ownCode + "\"\nwait 0.5");
  shoot("friends_profile");
  play(R"(
click "Friend detail widget/Portrait"
click "PORTRAIT_PIPFROND"
click "menu_portrait_select/Confirm"
wait no "menu_portrait_select"
click "Friend detail widget/Hide"
wait 0.5
click "ContextButton_AddFriend"
click "Friend code input"
text )" +
       ownCode + R"(
click "Add button"
expect "menu_popup_notification/Text" "You are your own friend already!"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "menu_popup_addfriend/Close"
wait no "menu_popup_addfriend"
click "ContextButton_AddFriend"
click "Friend code input"
text nobody
click "Add button"
wait "menu_popup_notification"
expect "menu_popup_notification/Text" "This is no friend code."
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "menu_popup_addfriend/Close"
wait no "menu_popup_addfriend"
click "ContextButton_AddFriend"
click "Friend code input"
text tinka222
click "Add button"
wait no "menu_popup_addfriend"
click "Friend entry[Tinka]"
wait 1)");
  EXPECT_EQ(player().info.displayImage, "db:451");
  shoot("friends");
  for (const auto& [id, order] : player().orderMap) order->timer.start.addSeconds(-3700);
  play(R"(
click "ContextButton_FavouriteFriend"
click "ContextButton_VisitFriend"
expect "menu_loading_island/Friend name" "Tinka"
wait 0.2)");
  shoot("friends_travelling");
  play(R"(
wait "ContextButton_RateIsland"
expect "menu_friend_visiting/Title text" "Tinka"
wait 1)");
  shoot("friends_visiting");
  EXPECT_GT(getPlayerMonsters(*game().uiPlayer, coreIslandId()).size(), 3u);

  for (const UIMonster* host : grid().all<UIMonster>())
    EXPECT_FALSE(host->isCollectableHourly()) << "the coins at home are not here";
  // Nothing there can be touched but what asks for it.
  UIGameEntity& host = first(201);
  grid().AttemptSelectEntity(&host);
  EXPECT_FALSE(host.IsSelected());
  play(R"(
expect no "menu_monster_order"
click "ContextButton_RateIsland"
expect disabled "ContextButton_RateIsland"
wait 1
click "ContextButton_Home"
wait "ContextButton_Friends"
expect no "menu_friend_visiting"
wait 1
click "ContextButton_Friends"
wait 1
expect "Friend entry[1]/Player name" "Tinka"
click "ContextButton_TopIslands"
wait "Top island entry[2]/Visit button"
wait 0.5)");
  shoot("top_islands");
  EXPECT_EQ(possessions(player()), before);
  EXPECT_FALSE(game().isVisiting());
}

TEST_F(IslandFixture, WithoutAServerOnlyTheNeighboursCanBeVisited) {
  play(R"(
click "ContextButton_Friends"
expect "menu_popup_notification/Text" "Here you meet other players*"
click "menu_popup_notification/OK"
wait "Empty label"
expect "Empty label" "You are playing without a server*"
wait 1)");
  shoot("friends_offline");
  play(R"(
click "ContextButton_AddFriend"
wait "menu_popup_notification"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
wait 1)");
  const auto zoomAtHome = [&] {
    return game().local->playerOptions.getIslandCameraSettings(coreIslandId()).zoom;
  };
  CameraScroller::main(engine.scene())->FocusOnDefault(0.5f);
  run(3);
  play(R"(
click "ContextButton_RandomIsland"
wait "ContextButton_RateIsland"
expect "menu_friend_visiting"
wait 1
click "View mode button"
wait no "ContextButton_RateIsland"
click "View mode button"
wait "ContextButton_RateIsland"
wait 1
click "ContextButton_Home"
wait "ContextButton_Friends")");
  // Where the player looked abroad does not matter at home.
  EXPECT_NEAR(zoomAtHome(), 0.5f, 0.02f);
}

TEST_F(IslandFixture, AFriendsOtherIslandsAreOnTheMap) {
  constexpr std::int32_t hush = 2;
  ASSERT_TRUE(visitPlayer("neighbour-bramble", 0, "Old Bramble"));
  play(R"(
wait "ContextButton_RateIsland"
expect "MARKET"
wait 1
click "ContextButton_Map"
wait "menu_map/ISLAND_HUSH"
wait 1
expect "ISLAND_STARS/Unavailable label" "Nobody lives here yet")");
  shoot("friends_map");
  play(R"(
click "menu_map/ISLAND_HUSH/Island button"
wait no "menu_map"
wait "ContextButton_RateIsland"
wait 3)");
  shoot("friends_hush");
  EXPECT_TRUE(game().isVisiting());
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), hush);
  EXPECT_FALSE(getPlayerMonsters(*game().uiPlayer, hush).empty());

  // Not every vote is a compliment.
  EXPECT_EQ(find("Rate island")->send("Dislike"), 1);
  EXPECT_EQ(find("Rated icon")->require<SpriteWidget>().sprite()->path(), "ui/icon_fog");
  play(R"(expect disabled "ContextButton_RateIsland")");
}

TEST_F(IslandFixture, WhoStopsWaitingStaysAtHome) {
  constexpr std::int32_t castle = 300;
  grid().AttemptSelectEntity(&first(castle));
  ASSERT_TRUE(visitPlayer("", 0, "Anybody"));
  UIManager::Instance()->FindActiveMenuOfType<LoadingIslandMenu>()->AndroidBackPressed();
  run(10);
  EXPECT_FALSE(game().isVisiting());
  EXPECT_FALSE(grid().SelectedEntity);
  EXPECT_EQ(UIManager::Instance()->ActiveMenus(), 0);
  ASSERT_TRUE(visitPlayer("", 0, "Anybody"));
  play(R"(wait "ContextButton_RateIsland")");
}

// Something else was opened before the answer came.
TEST_F(IslandFixture, WhatIsOpenClosesOnArrival) {
  ASSERT_TRUE(visitPlayer("", 0, "Anybody"));
  const auto menus = UIManager::Instance();
  menus->PopAll();
  menus->PushMenu<GoalMenuScript>("menu_goals")->Init();
  play(R"(
wait "ContextButton_RateIsland"
wait 1
expect no "menu_goals")");
}

struct KeptIsland : IslandFixture {
  explicit KeptIsland(const std::filesystem::path& data) : IslandFixture("", data) { VykAuth::install(); }
  void TestBody() override {}
};

// A command of the made-up neighbours has failed, and the player is read anew.
TEST(KeptVisit, OutlivesThePlayer) {
  const TemporaryFolder temporary;
  KeptIsland island(temporary.path);
  ASSERT_TRUE(visitPlayer("neighbour-bramble", 0, "Old Bramble"));
  island.play(R"(wait "ContextButton_RateIsland")");
  const auto before = island.game().activePlayer;
  island.game().playerSync->needPlayerSync = true;
  island.run(1);
  EXPECT_NE(island.game().activePlayer, before);
  EXPECT_TRUE(island.game().isVisiting());
  island.play(R"(
click "ContextButton_Home"
wait "ContextButton_Friends")");
  EXPECT_EQ(UIManager::Instance()->ActiveMenus(), 0);

  island.game().playerSync->needPlayerSync = true;
  island.run(3);
  island.expectOneViewEach();
}

// The device has slept on the way, and a server turns the player out just as it wakes.
TEST(KeptVisit, StartsAnewOnceAfterANight) {
  const TemporaryFolder temporary;
  KeptIsland island(temporary.path);
  island.player().info.tutorialComplete = true;
  island.game().playerSync->internalHandleSyncState(island.player().deepCopy());
  ASSERT_TRUE(visitPlayer("neighbour-bramble", 0, "Old Bramble"));
  island.run(0.05);
  island.engine.passTime(9 * 3'600'000);
  island.run(0.1);
  ASSERT_TRUE(ResetHelper::IsResetting());
  island.game().kickUser();
  island.play(R"(wait "ContextButton_Friends")");
}

}  // namespace
}  // namespace quav
