#include "commands/account/sessions.h"

#include "base/log.h"
#include "commands/account/account_sync.h"
#include "commands/command_test.h"
#include "commands/seen_by_player.h"

namespace quav {
namespace {

using enum ValidationCode;

TEST_F(CommandTest, LeavingIsSeenOnce) {
  SeenByPlayer seen;
  run({{"", {}, command<GameLogout>(), ""}});
  EXPECT_EQ(seen.take(), "menu_popup_logging_out");
  EXPECT_FALSE(game().requiresLogout);
  run({{"the server agrees", {}, command<ResponseGameLogout>(), ""}});
  EXPECT_TRUE(game().requiresLogout);
  // Whoever comes back stays, though the journal may still hold the answer.
  game().requiresLogout = false;
  ServerCommandQueue answer;
  answer.Add(game().command<ResponseGameLogout>());
  game().replayOntoSnapshot({answer.toJson()});
  EXPECT_FALSE(game().requiresLogout);
}

TEST_F(CommandTest, OnlyThePlayerOnTheScreenIsDeleted) {
  run({{"", {}, command<AccountDelete>(), ""}});
  EXPECT_TRUE(player().accountDeleted);
  EXPECT_FALSE(game().lastSaveSnapshot->accountDeleted);
}

TEST_F(CommandTest, PlayersComeUpToDateOnlyWithTheCatalogue) {
  const auto sync = [](std::int32_t from, std::int32_t to) {
    return [=] {
      const auto made = game().command<AccountSyncState>(to);
      made->oldStaticVersion = from;
      return made;
    };
  };
  run({
      {"from another catalogue", {}, sync(17830, 17831), UNKNOWN_FAILURE},
      {"back", {}, sync(17831, 17830), UNKNOWN_FAILURE},
      {"told of a newer catalogue", {}, command<AccountUpgradeStaticData>(17830, 17831), ""},
      {"told of the same one", {}, command<AccountUpgradeStaticData>(17831, 17831), UNKNOWN_FAILURE},
      {"told of one that is not there", {}, command<AccountUpgradeStaticData>(17831, 17832), UNKNOWN_FAILURE},
  });
}

// Somebody has lost what a structure wants.
TEST_F(CommandTest, TheServerCanHaveAPlayerRepaired) {
  constexpr std::int32_t castleId = 1;
  const auto sync = game().command<AccountSyncState>(17831);
  sync->oldStaticVersion = 17831;
  EXPECT_EQ(sync->valid(player()), SUCCESS);
  player().removeOrder(castleId);
  Log::setPrinted(false);
  runOnBoth(sync);
  EXPECT_TRUE(getOrder(player(), castleId));
  Log::setPrinted(true);
}

TEST_F(CommandTest, WhoANewPlayerIsCanBeUnknown) {
  using Identifiers = std::map<std::string, std::string>;
  const auto create = game().command<GameCreatePlayer>();
  EXPECT_FALSE(create->toJson().containsKey("identifiers"));
  create->identifiers = Identifiers{};
  EXPECT_EQ(create->toJson().getJsonObject("identifiers").ToString(), "{}");
  create->identifiers = Identifiers{{"device", "7"}};
  const auto read =
      std::dynamic_pointer_cast<GameCreatePlayer>(game().internalCreateCommand(create->toJson()));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->identifiers, create->identifiers);
}

}  // namespace
}  // namespace quav
