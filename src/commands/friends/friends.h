#pragma once

#include "model/game/server_command.h"
#include "model/player/friend.h"

namespace quav {

// The player's friends. The server finds people, and answers with who they are.

struct GameAddFriend : Command<400, "friend_add"> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(friendCode); }
  void ownKeys(JsonKeys& json) override { json.key("friend", friendCode); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState&, MetricsData&) override {}

  std::string friendCode;
};

struct ResponseAddFriend : Command<401, "friend_add_response", ServerCommandResponse> {
  auto fields() { return std::tie(added); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("data", added, nullptr); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<Friend> added;  // none when nobody has the code
};

struct GameRemoveFriend : Command<402, "friend_remove"> {
  auto fields() { return std::tie(friendUserId); }
  void ownKeys(JsonKeys& json) override { json.key("friend", friendUserId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string friendUserId;
};

struct GameGetFriends : Command<404, "friend_get", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
};

struct ResponseGetFriends : Command<405, "friend_get_response", ServerCommandResponse> {
  auto fields() { return std::tie(friends); }
  void ownKeys(JsonKeys& json) override { json.key("friends", friends); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::vector<std::shared_ptr<Friend>> friends;  // all of them
};

struct GameSetFavoriteFriend : Command<408, "friend_favourite"> {
  auto fields() { return std::tie(friendUserId, isFavorite); }
  void ownKeys(JsonKeys& json) override {
    json.key("friend", friendUserId);
    json.key("is_favorite", isFavorite);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string friendUserId;
  bool isFavorite = false;
};

struct GameAddFacebookFriends : Command<410, "facebook_friends_add"> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(facebookIds); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("friends", facebookIds, {}); }
  ValidationCode checkValidity(PlayerState&) override {
    return facebookIds ? ValidationCode::SUCCESS : ValidationCode::UNKNOWN_FAILURE;
  }
  void internalProcess(PlayerState&, MetricsData&) override {}

  std::optional<std::string> facebookIds;  // as the network gives them
};

struct ResponseAddFacebookFriends : Command<411, "facebook_friends_add_response", ServerCommandResponse> {
  auto fields() { return std::tie(friends); }
  void ownKeys(JsonKeys& json) override { json.key("data", friends); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::vector<std::shared_ptr<Friend>> friends;  // the new ones
};

}  // namespace quav
