#pragma once

#include <memory>

#include "ui/core/menu_script.h"

namespace quav {

class Friend;
class FriendDetailWidget;
class FriendsList;

// The player's friends beside the island. The context bar offers what can be done about the one who is
// selected.
class FriendsMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<FriendsMenuScript>& type);
  void Init() override;

  void ShowAddFriend();
  void DisplayMyProfile();

  std::shared_ptr<Friend> SelectedFriend() const;
  void ToggleFavourite();
  void VisitIsland();
  void RemoveFriend();

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  void choosePortrait();

  std::shared_ptr<ContextStatic> selectedFriendContext_;  // `context` while nobody is
  Ref<FriendsList> friendsList_;
  Ref<FriendDetailWidget> friendDetailWidget_;
};

}  // namespace quav
