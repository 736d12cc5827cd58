#include "commands/friends/leaderboards.h"

#include "commands/command_test.h"
#include "model/game/last_viewed.h"

namespace quav {
namespace {

using enum ValidationCode;

TEST_F(CommandTest, IslandsAreLikedOnceUntilTheVotesAreReset) {
  const std::string ann = "ann";
  const auto voted = [=] { player().voterBox.addVote(ann, 1); };
  const auto resetAt = [](std::int64_t next, std::int64_t done) {
    return [=] {
      player().voterBox.nextReset = ServerTime(next);
      player().voterBox.didReset = ServerTime(done);
    };
  };
  run({
      {"liked",
       {},
       command<GameIslandVote>(ann, 1),
       "voterBox votes 0: none -> \"ann\"; voterBox votes 1: none -> 1"},
      {"liked before", voted, command<GameIslandVote>(ann, 1), LIMIT_EXCEEDED},
      {"another island", voted, command<GameIslandVote>(ann, 2),
       "voterBox votes 2: none -> \"ann\"; voterBox votes 3: none -> 2"},
      {"reset in time", resetAt(start, start - 1), command<GameResetVoteBox>(),
       "voterBox canReset: true -> false; voterBox latestReset: 1704121199999 -> 1704121200000"},
      {"reset too soon", resetAt(start + 1, 0), command<GameResetVoteBox>(), LIMIT_EXCEEDED},
      {"reset twice", resetAt(start - 1, start - 1), command<GameResetVoteBox>(), LIMIT_EXCEEDED},
      {"never to be reset", resetAt(0, 0), command<GameResetVoteBox>(), LIMIT_EXCEEDED},
  });
}

TEST_F(CommandTest, TheServerSaysWhenVotesMayBeReset) {
  const auto read = [](const char* text) {
    const auto made = std::make_shared<ResponseResetVoteBox>();
    made->fromJson(readJson(text));
    return made->day.getLong();
  };
  EXPECT_EQ(read(R"({"command":1730,"when":5,"nextReset":9})"), 9);
  EXPECT_EQ(read(R"({"command":1730,"when":5})"), 5);
}

TEST_F(CommandTest, LeaderboardsComeWithTheAirship) {
  const auto level = [](std::int32_t level) { return [=] { player().info.level = level; }; };
  const std::int32_t opens = catalogue().getItemByID(airship)->level;
  run({
      {"too early", level(opens - 1), command<GameLeaderboardView>(), INSUFFICIENT_LEVEL},
      {"in time", level(opens), command<GameLeaderboardView>(), ""},
  });
  const auto answer = game().command<ResponseLeaderboardView_v2>();
  answer->monthlyAssist.name = "helpers";
  runOnBoth(answer);
  EXPECT_EQ(game().lastViewed->monthlyAssistLeaderboard->name, "helpers");
  EXPECT_EQ(game().lastViewed->lastLeaderboardRefresh, answer->when);
}

TEST_F(CommandTest, TheBoardOfAllIslandsHasNoNumber) {
  EXPECT_FALSE(game().command<GameIslandLeaderboardView>()->toJson().containsKey("island"));
  EXPECT_TRUE(game().command<GameIslandLeaderboardView>(0)->toJson().containsKey("island"));
  GameIslandLeaderboardView read;
  read.fromJson(readJson(R"({"command":1703,"when":5})"));
  EXPECT_EQ(read.islandId, -1);
}

}  // namespace
}  // namespace quav
