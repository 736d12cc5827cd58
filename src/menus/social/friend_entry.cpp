#include "menus/social/friend_entry.h"

#include "base/log.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "model/player/friend.h"

namespace quav {

void FriendEntry::describe(TypeBuilder<FriendEntry>& type) {
  type.base<Component>();
  type.needs<&FriendEntry::favouriteSprite_, &FriendEntry::playerPortrait_, &FriendEntry::playerName_,
             &FriendEntry::playerMessage_, &FriendEntry::playerLevel_, &FriendEntry::scaleTween_>();
}

void FriendEntry::Init(std::shared_ptr<Friend> shown) {
  friendData = std::move(shown);
  favouriteSprite_->setActive(friendData->isFavorite);
  playerName_->setText(playerName(friendData->displayName));
  playerMessage_->setText(playerMessage(friendData->displayMessage));
  playerLevel_->setText(playerLevel(friendData->level));
  playerPortrait_->ShowPlayer(friendData->displayImage);
}

void FriendEntry::Tint(Color change) {
  const Color difference = change - std::exchange(currentTint_, change);
  for (Widget* widget : object().allInChildren<Widget>(Inactive::include)) {
    widget->setColor(widget->color() + difference);
  }
}

void FriendEntry::OnClicked(const PointerEvent&) {
  Log::info("Friend Selected: {}", playerName_->text());
  if (isSelected) return;
  scaleTween_->playFromStart();
  FriendEntrySelected(*this);
}

}  // namespace quav
