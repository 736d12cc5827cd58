#include "client/game_server_state.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

using ClientVersionTest = FoundationTest;

TEST_F(ClientVersionTest, TheRulesFollowTheBuild) {
  restart("settings", {{"version", R"({"revision": 16071, "hash": "1f2e"})"}});
  GameServerState::Initialize();
  EXPECT_EQ(GameServerState::Instance().getClientVersion(), 16071);
  EXPECT_EQ(GameServerState::Instance().getClientHash(), "1f2e");
  GameServerState::Initialize();
}

}  // namespace
}  // namespace quav
