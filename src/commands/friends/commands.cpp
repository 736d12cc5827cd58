#include "commands/command_table.h"
#include "commands/friends/friends.h"
#include "commands/friends/leaderboards.h"
#include "commands/friends/visiting.h"
#include "model/game/command_registry.h"
#include "model/player/friend.h"

namespace quav {

void addFriendCommands(CommandRegistry& registry) {
  registry.add<GameAddFacebookFriends>();
  registry.add<GameAddFriend>();
  registry.add<GameGetFriends>();
  registry.add<GameIslandLeaderboardView>();
  registry.add<GameIslandVote>();
  registry.add<GameLeaderboardView>();
  registry.add<GameRemoveFriend>();
  registry.add<GameResetVoteBox>();
  registry.add<GameSetFavoriteFriend>();
  registry.add<GameVisitFriend>();
  registry.add<ResponseAddFacebookFriends>();
  registry.add<ResponseAddFriend>();
  registry.add<ResponseGetFriends>();
  registry.add<ResponseIslandLeaderboardView>();
  registry.add<ResponseLeaderboardView>();
  registry.add<ResponseLeaderboardView_v2>();
  registry.add<ResponseResetVoteBox>();
  registry.add<ResponseVisitFriend>();
}

}  // namespace quav
