#include "commands/friends/friends.h"

#include "commands/command_test.h"
#include "commands/friends/visiting.h"
#include "model/player/friend.h"
#include "model/ports/interface_port.h"
#include "model/ports/world_port.h"

namespace quav {
namespace {

using enum ValidationCode;

std::shared_ptr<Friend> person(const std::string& userId) {
  const auto made = std::make_shared<Friend>();
  made->userId = userId;
  return made;
}

struct FriendsTest : CommandTest {
  FriendsTest() {
    player().info.userId = "me";
    player().info.friendCode = "MINE";
    player().addFriend(person("ann"));
  }
  // "ann bob*", where a star marks favourites.
  static std::string friends(const PlayerState& player = CommandTest::player()) {
    std::string text;
    for (const auto& [userId, one] : player.friendMap) {
      text += (text.empty() ? "" : " ") + userId + (one->isFavorite ? "*" : "");
    }
    return text;
  }
  static ValidationCode ask(const std::shared_ptr<ServerCommand>& command) {
    return command->valid(player());
  }
  // Leaves both players with the same friends.
  template <class Kind, class... Fields>
  static std::string play(const Fields&... fields) {
    runOnBoth(game().command<Kind>(fields...));
    EXPECT_EQ(friends(*game().lastSaveSnapshot), friends());
    return friends();
  }
};

TEST_F(FriendsTest, WhomAPlayerCanAddOrRemove) {
  using Text = std::string;
  EXPECT_EQ(ask(game().command<GameAddFriend>(Text("OTHER"))), SUCCESS);
  EXPECT_EQ(ask(game().command<GameAddFriend>(Text())), INVALID_FRIEND_CODE);
  EXPECT_EQ(ask(game().command<GameAddFriend>(Text("MINE"))), CANT_ADD_SELF);
  EXPECT_EQ(ask(game().command<GameAddFacebookFriends>(std::optional<Text>())), UNKNOWN_FAILURE);
  EXPECT_EQ(ask(game().command<GameRemoveFriend>(Text("bob"))), FRIEND_NOT_FOUND);
  EXPECT_EQ(ask(game().command<GameRemoveFriend>(Text())), INVALID_FRIEND_CODE);
  EXPECT_EQ(ask(game().command<GameSetFavoriteFriend>(Text("ann"), true)), SUCCESS);
  EXPECT_EQ(play<GameSetFavoriteFriend>(Text("ann"), true), "ann*");
  EXPECT_EQ(play<GameRemoveFriend>(Text("ann")), "");
}

TEST_F(FriendsTest, TheServerSendsFriends) {
  std::vector<std::string> told;
  const Tracked listener;
  game().friendsupdated.subscribe(&listener, [&] { told.push_back("list"); });
  game().friendAdded.subscribe(&listener,
                               [&](const auto& who) { told.push_back(who ? who->userId : "nobody"); });
  EXPECT_EQ(play<ResponseAddFriend>(person("bob")), "ann bob");
  EXPECT_EQ(play<ResponseAddFriend>(std::shared_ptr<Friend>()), "ann bob");
  EXPECT_EQ(told, (std::vector<std::string>{"list", "bob", "nobody"}));
  EXPECT_EQ(play<ResponseAddFacebookFriends>(std::vector{person("bob"), person("cem")}), "ann bob cem");
  EXPECT_EQ(play<ResponseGetFriends>(std::vector{person("dia")}), "dia");
  // The server's player comes without them.
  game().resetPlayerState(game().clientVersion, player().toJson());
  EXPECT_EQ(friends(), "dia");
  // It has not heard yet whom the player no longer wants.
  game().currentQueue->Add(game().command<GameRemoveFriend>(std::string("dia")));
  game().processGameCommand(*game().command<ResponseGetFriends>(std::vector{person("dia"), person("eva")}));
  EXPECT_EQ(friends(), "eva");
}

// --- visits

struct World : WorldPort {
  void LoadIsland(std::int32_t islandId, bool) override { seen += fmt::format("island {} ", islandId); }
  void SetInputEnabled(bool enabled) override { seen += enabled ? "on " : "off "; }
  std::string seen;
};
struct Menus : InterfacePort {
  bool DisplayNotification(const std::string& text, const Dismissed& dismissed) override {
    seen += text + " ";
    dismissed();
    return true;
  }
  void closeAllMenus() override { seen += "closed "; }
  std::string seen;
};

struct VisitTest : FriendsTest {
  VisitTest() {
    WorldPort::install(world);
    InterfacePort::install(menus);
    forgetQuests();
    listen(QuestEventName::VISIT_ISLAND, 0);
  }
  ~VisitTest() override {
    WorldPort::install(nullptr);
    InterfacePort::install(nullptr);
  }
  static std::int32_t visitsCounted() { return player().activeQuests[0]->log->count; }
  std::shared_ptr<World> world = std::make_shared<World>();
  std::shared_ptr<Menus> menus = std::make_shared<Menus>();
};

TEST_F(VisitTest, WhereAPlayerCanGo) {
  const std::string ann = "ann", me = "me";
  EXPECT_EQ(ask(game().command<GameVisitFriend>(ann, homeIsland)), SUCCESS);
  EXPECT_EQ(ask(game().command<GameVisitFriend>(ann, -homeIsland)), SUCCESS);
  EXPECT_EQ(ask(game().command<GameVisitFriend>(ann, 99)), INVALID_ISLAND);
  EXPECT_EQ(ask(game().command<GameVisitFriend>(me, homeIsland)), INVALID_FRIEND_CODE);
}

TEST_F(VisitTest, APlayerComesToAFriend) {
  const auto ann = std::make_shared<PlayerState>();
  ann->info.userId = "ann";
  const auto visit =
      game().command<ResponseVisitFriend>(ann, homeIsland, ResponseVisitFriend::RESULT_SUCCESS);
  EXPECT_TRUE(visit->toJson().containsKey("friend_state"));
  EXPECT_FALSE(visit->toMetrics().containsKey("friend_state"));
  runOnBoth(visit);
  EXPECT_EQ(world->seen, "island 1 off on ");
  EXPECT_TRUE(game().isVisiting());
  EXPECT_EQ(game().uiPlayer->info.userId, "ann");
  EXPECT_EQ(visitsCounted(), 1);

  // The next friend's island has other crystals.
  const auto host = game().uiPlayer;
  host->hiddenObjectState.ActiveHiddenObjects.push_back(std::make_shared<HiddenObject>());
  const auto bob = ann->deepCopy();
  game().processGameCommand(
      *game().command<ResponseVisitFriend>(bob, homeIsland, ResponseVisitFriend::RESULT_SUCCESS));
  EXPECT_TRUE(host->hiddenObjectState.ActiveHiddenObjects.empty());
}

TEST_F(VisitTest, SomeVisitsDoNotTakePlace) {
  using enum ResponseVisitFriend::Result;
  for (const auto& [result, text] :
       {std::pair{RESULT_SUCCESS, "FRIEND_VISIT_ERROR closed "},  // there is no friend in the answer
        std::pair{RESULT_ERROR, "FRIEND_VISIT_ERROR closed "},
        std::pair{RESULT_VERSION_FAILURE, "INCOMPATIBLE_VERSION closed "},
        std::pair{RESULT_NOT_AVAILABLE, "FRIEND_VISIT_EMPTY closed "}}) {
    menus->seen.clear();
    runOnBoth(game().command<ResponseVisitFriend>(std::shared_ptr<PlayerState>(), homeIsland, result));
    EXPECT_EQ(menus->seen, text);
  }
  menus->seen.clear();
  const auto nobody = std::make_shared<PlayerState>(0, JsonObject(Table()));
  runOnBoth(game().command<ResponseVisitFriend>(nobody, homeIsland, RESULT_SUCCESS));
  EXPECT_EQ(menus->seen, "FRIEND_VISIT_ERROR closed ");
  menus->seen.clear();
  const auto unreadable = game().internalCreateCommand(
      readJson(R"({"command":407,"when":1,"island":1,"friend_state":{"player_info":7}})"));
  ASSERT_TRUE(unreadable);
  runOnBoth(unreadable);
  EXPECT_EQ(menus->seen, "FRIEND_VISIT_ERROR closed ");
  EXPECT_EQ(world->seen, "");
  EXPECT_FALSE(game().isVisiting());
  EXPECT_EQ(visitsCounted(), 0);
}

}  // namespace
}  // namespace quav
