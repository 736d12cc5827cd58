#include "commands/friends/friends.h"

#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/game/server_command_queue.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"

namespace quav {
namespace {

ValidationCode checkFriend(const PlayerState& player, const std::string& userId) {
  if (userId.empty()) return ValidationCode::INVALID_FRIEND_CODE;
  return player.friendMap.contains(userId) ? ValidationCode::SUCCESS : ValidationCode::FRIEND_NOT_FOUND;
}

void tellScreens() {
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().friendsupdated();
}

}  // namespace

// --- what the player does

ValidationCode GameAddFriend::checkValidity(PlayerState& player) {
  if (friendCode.empty()) return ValidationCode::INVALID_FRIEND_CODE;
  return friendCode == player.info.friendCode ? ValidationCode::CANT_ADD_SELF : ValidationCode::SUCCESS;
}

ValidationCode GameRemoveFriend::checkValidity(PlayerState& player) {
  return checkFriend(player, friendUserId);
}

void GameRemoveFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  const auto found = player.friendMap.find(friendUserId);
  if (found == player.friendMap.end()) return;
  metrics.add("friend", found->second.get());
  player.removeFriend(friendUserId);
}

ValidationCode GameSetFavoriteFriend::checkValidity(PlayerState& player) {
  return checkFriend(player, friendUserId);
}

void GameSetFavoriteFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  const auto found = player.friendMap.find(friendUserId);
  if (found == player.friendMap.end()) return;
  found->second->isFavorite = isFavorite;
  metrics.add("friend", found->second.get());
}

// --- what the server answers

void ResponseAddFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  if (added) {
    player.addFriend(added);
    metrics.add("friend", added.get());
    tellScreens();
  }
  if (!GameServerStateBase::isForFrontEnd) return;
  GameServerStateBase::Instance().friendAdded(added);
  if (!added) InterfacePort::current().DisplayNotification("ERROR_INVALID_FRIEND_CODE");  // however late
}

namespace {

// While the server answered, the player went on: it does not know these commands yet.
void runUnsentChanges(PlayerState& player) {
  for (const auto& command : GameServerStateBase::Instance().currentQueue->commands()) {
    const bool isChange = command && (command->commandType() == GameRemoveFriend::commandCode ||
                                      command->commandType() == GameSetFavoriteFriend::commandCode);
    MetricsData noMetrics;
    if (isChange) command->internalProcess(player, noMetrics);
  }
}

}  // namespace

void ResponseGetFriends::internalProcess(PlayerState& player, MetricsData&) {
  player.friendMap.clear();
  for (const std::shared_ptr<Friend>& one : friends) player.addFriend(one);
  if (GameServerStateBase::isForFrontEnd) runUnsentChanges(player);
  tellScreens();
}

void ResponseAddFacebookFriends::internalProcess(PlayerState& player, MetricsData& metrics) {
  for (const std::shared_ptr<Friend>& one : friends) player.addFriend(one);
  if (!friends.empty()) metrics.add("friends", friends);
  tellScreens();
}

}  // namespace quav
