#include "menus/social/friend_detail_widget.h"

#include "client/game_server_state.h"
#include "commands/account/profile.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "ui/actions/player_action.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

// What cannot be is taken back.
template <class Command>
void rewrite(TextInput& input, const std::string& text, const std::string& current) {
  if (text == current) return;
  if (refusesBadWords(text) || !act<Command>({.showsError = false}, text)) input.setValue(current);
}

const PlayerInfo& profile() { return GameServerState::Instance().activePlayer->info; }

}  // namespace

void FriendDetailWidget::describe(TypeBuilder<FriendDetailWidget>& type) {
  type.base<Component>();
  type.needs<&FriendDetailWidget::playerImage_, &FriendDetailWidget::playerLevel_,
             &FriendDetailWidget::playerFriendCode_, &FriendDetailWidget::copyLabel_,
             &FriendDetailWidget::playerNameInput_, &FriendDetailWidget::playerMessageInput_>();
  type.operation("ShowPictureSelect", &FriendDetailWidget::ShowPictureSelect);
  type.operation("UpdatePlayerName", &FriendDetailWidget::UpdatePlayerName);
  type.operation("UpdatePlayerMessage", &FriendDetailWidget::UpdatePlayerMessage);
  type.operation("CopyFriendCode", &FriendDetailWidget::CopyFriendCode);
  type.operation("Hide", &FriendDetailWidget::Hide);
}

void FriendDetailWidget::DisplayFriend(const Friend& player) {
  playerLevel_->setText(playerLevel(player.level));
  playerFriendCode_->setText(player.friendCode.empty() ? Localize_Get("LABEL_NO_FRIEND_CODE")
                                                       : player.friendCode);
  copyLabel_->setText(Localize_Get("BUTTON_COPY"));
  copyLabel_->object().getInParents<Button>()->setUsable(!player.friendCode.empty(), Change::atOnce);
  playerNameInput_->setCharacterLimit(GameServerState::maxPlayerNameLength);
  playerNameInput_->setDefaultText(Localize_Get("DEFAULT_PLAYER_NAME"));
  playerNameInput_->setValue(player.displayName);
  playerMessageInput_->setCharacterLimit(GameServerState::maxPlayerMessageLength);
  playerMessageInput_->setDefaultText(Localize_Get("DEFAULT_PLAYER_MESSAGE"));
  playerMessageInput_->setValue(player.displayMessage);
  playerImage_->SetImage(player.displayImage);
}

void FriendDetailWidget::Show() {
  object().setActive(true);
  if (backKeyIsFree()) AndroidInputRouter::Instance().Register(*this);
}

void FriendDetailWidget::Hide() {
  object().setActive(false);
  if (backKeyIsFree()) AndroidInputRouter::Instance().Unregister(*this);
}

void FriendDetailWidget::UpdatePlayerName(std::string name) {
  rewrite<ServerPlayerName>(*playerNameInput_, name, profile().displayName);
}

void FriendDetailWidget::UpdatePlayerMessage(std::string message) {
  rewrite<ServerPlayerMessage>(*playerMessageInput_, message, profile().displayMessage);
}

void FriendDetailWidget::CopyFriendCode() {
  if (profile().friendCode.empty()) return;
  engine().input().copyText(profile().friendCode);
  copyLabel_->setText(Localize_Get("LABEL_COPIED"));
}

}  // namespace quav
