#pragma once

#include <optional>
#include <string>

#include "model/game/server_command.h"

namespace quav {

// What others see of the player, and how the player is reached.

struct ServerPlayerName : Command<601, "player_change_name"> {
  auto fields() { return std::tie(name); }
  void ownKeys(JsonKeys& json) override { json.key("player_name", name); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string name;
};

struct ServerPlayerMessage : Command<602, "player_change_message"> {
  auto fields() { return std::tie(message); }
  void ownKeys(JsonKeys& json) override { json.key("player_message", message); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string message;  // empty for none
};

struct ServerPlayerImage : Command<604, "player_change_image"> {
  auto fields() { return std::tie(image); }
  void ownKeys(JsonKeys& json) override { json.key("player_image", image); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string image;
};

struct ServerFacebookID : Command<603, "player_change_facebook_id"> {
  auto fields() { return std::tie(id); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("facebook_id", id, {}); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::optional<std::string> id;  // an empty one cuts the link
};

struct ServerTutorialComplete : Command<605, "player_complete_tutorial"> {
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// Where the server sends notifications to.
struct GameNotificationToken : Command<600, "notification_token", ServerRequestCommand> {
  auto fields() { return std::tie(token, platform); }
  void ownKeys(JsonKeys& json) override {
    json.keyUnless("token", token, {});
    json.keyUnless("platform", platform, {});
  }
  ValidationCode checkValidity(PlayerState& player) override;

  std::optional<std::string> token, platform;
};

}  // namespace quav
