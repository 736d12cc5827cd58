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
#include "ui/actions/server_news.h"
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
  if (!loadingSpinner_->activeSelf()) startRoutine(add());  // the enter key may be faster than the server
}

Routine<> AddFriendPopup::add() {
  std::int32_t earlier = countOutstanding<GameAddFriend>();  // other codes, whose answers come first
  if (!act<GameAddFriend>({}, toUpper(friendCodeInput_->value()))) co_return;
  setWaiting(true);
  bool isAdded = false;
  const auto isOwn = [&isAdded, earlier](const std::shared_ptr<Friend>& added) mutable {
    isAdded = added != nullptr;
    return earlier-- == 0;
  };
  const bool isAnswered = co_await heard(GameServerState::Instance().friendAdded, 15, isOwn);
  if (isAnswered && !isAdded) co_return setWaiting(false);
  // The answer will come all the same.
  if (!isAnswered) UIManager::Instance()->DisplayNotification("FRIEND_ADDED_LATER");
  CloseMenu();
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
