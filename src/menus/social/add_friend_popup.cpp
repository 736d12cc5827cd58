#include "menus/social/add_friend_popup.h"

#include "base/text.h"
#include "client/game_server_state.h"
#include "commands/friends/friends.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "model/game/server_command_queue.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"

namespace quav {

void AddFriendPopup::describe(TypeBuilder<AddFriendPopup>& type) {
  type.base<MenuScript>();
  type.needs<&AddFriendPopup::friendCodeInput_, &AddFriendPopup::addButton_,
             &AddFriendPopup::myFriendCodeLabel_, &AddFriendPopup::loadingSpinner_,
             &AddFriendPopup::blocker_>();
  type.operation("SubmitFriendCode", &AddFriendPopup::SubmitFriendCode);
}

void AddFriendPopup::Init() {
  ScaleToScreen();
  MenuScript::Init();
  myFriendCodeLabel_->setText(VykLocalization::getString(
      "LABEL_MY_FRIEND_CODE",
      {{"{FRIEND_CODE}", GameServerState::Instance().activePlayer->info.friendCode}}));
}

void AddFriendPopup::SubmitFriendCode() {
  if (loadingSpinner_->activeSelf()) return;  // the enter key may be faster than the server
  GameServerState& game = GameServerState::Instance();
  const std::int32_t earlier = countOutstanding(GameAddFriend::commandCode);
  if (!act<GameAddFriend>({}, toUpper(friendCodeInput_->value()))) return;
  earlierAnswers_ = earlier;
  setWaiting(true);
  game.friendAdded.unsubscribeAll(this);
  game.friendAdded.subscribe(this, &AddFriendPopup::answered);
  patience_.stop();
  patience_ = startRoutine(loseHeart());
}

// The answer will come all the same.
Routine<> AddFriendPopup::loseHeart() {
  co_await seconds(15);
  UIManager::Instance()->DisplayNotification("FRIEND_ADDED_LATER");
  CloseMenu();
}

void AddFriendPopup::answered(const std::shared_ptr<Friend>& added) {
  if (earlierAnswers_-- > 0) return;
  GameServerState::Instance().friendAdded.unsubscribeAll(this);
  patience_.stop();
  added ? CloseMenu() : setWaiting(false);
}

void AddFriendPopup::setWaiting(bool waiting) {
  loadingSpinner_->setActive(waiting);
  addButton_->setUsable(!waiting);
}

// While the player waits or types that is a slip of the finger.
void AddFriendPopup::OnClicked(const PointerEvent& event) {
  const bool isOccupied = loadingSpinner_->activeSelf() || engine().input().isKeyboardShown();
  if (event.object == blocker_.get() && !isOccupied) CloseMenu();
}

}  // namespace quav
