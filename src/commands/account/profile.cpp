#include "commands/account/profile.h"

#include "base/text.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_event.h"

namespace quav {
namespace {

ValidationCode validIf(bool isValid) {
  return isValid ? ValidationCode::SUCCESS : ValidationCode::UNKNOWN_FAILURE;
}

}  // namespace

ValidationCode ServerPlayerName::checkValidity(PlayerState&) {
  return validIf(!name.empty() && utf16Length(name) <= GameServerStateBase::maxPlayerNameLength);
}
void ServerPlayerName::internalProcess(PlayerState& player, MetricsData&) {
  player.info.displayName = name;
  triggerEvent(player, {{QuestEventName::USER_NAME, 0}});
}

ValidationCode ServerPlayerMessage::checkValidity(PlayerState&) {
  return validIf(utf16Length(message) <= GameServerStateBase::maxPlayerMessageLength);
}
void ServerPlayerMessage::internalProcess(PlayerState& player, MetricsData&) {
  player.info.displayMessage = message;
}

ValidationCode ServerPlayerImage::checkValidity(PlayerState&) { return validIf(!image.empty()); }
void ServerPlayerImage::internalProcess(PlayerState& player, MetricsData&) {
  player.info.displayImage = image;
}

ValidationCode ServerFacebookID::checkValidity(PlayerState&) {
  constexpr std::size_t maxLength = 32;
  return validIf(id && utf16Length(*id) <= maxLength);
}
void ServerFacebookID::internalProcess(PlayerState& player, MetricsData&) {
  player.info.facebookId = id.value_or("");
}

void ServerTutorialComplete::internalProcess(PlayerState& player, MetricsData&) {
  player.info.tutorialComplete = true;
}

ValidationCode GameNotificationToken::checkValidity(PlayerState&) { return validIf(token && platform); }

}  // namespace quav
