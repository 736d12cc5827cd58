#include "menus/social/friends_menu_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "menus/social/add_friend_popup.h"
#include "menus/social/friend_detail_widget.h"
#include "menus/social/friends_list.h"
#include "menus/social/portrait_select_menu.h"
#include "menus/social/visiting.h"
#include "model/catalogue/context_static.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

Friend ownProfile() {
  const PlayerInfo& info = GameServerState::Instance().activePlayer->info;
  Friend self;
  self.userId = info.userId;
  self.friendCode = info.friendCode;
  self.displayName = info.displayName;
  self.displayMessage = info.displayMessage;
  self.displayImage = info.displayImage;
  self.level = info.level;
  return self;
}

}  // namespace

void FriendsMenuScript::describe(TypeBuilder<FriendsMenuScript>& type) {
  type.base<MenuScript>();
  type.fields<&FriendsMenuScript::selectedFriendContext_>();
  type.needs<&FriendsMenuScript::friendsList_, &FriendsMenuScript::friendDetailWidget_>();
  type.operation("ShowAddFriend", &FriendsMenuScript::ShowAddFriend);
  type.operation("DisplayMyProfile", &FriendsMenuScript::DisplayMyProfile);
  type.operation("ToggleFavourite", &FriendsMenuScript::ToggleFavourite);
  type.operation("VisitIsland", &FriendsMenuScript::VisitIsland);
  type.operation("RemoveFriend", &FriendsMenuScript::RemoveFriend);
}

void FriendsMenuScript::Init() {
  MenuScript::Init();
  friendsList_->FriendEntrySelected.subscribe(
      this, [this](const auto&) { HudPort::current().QueueContext(selectedFriendContext_); });
  friendsList_->AllEntriesDeselected.subscribe(this, [this] {
    if (!isClosing()) HudPort::current().QueueContext(context);
  });
  friendsList_->Init();
  friendDetailWidget_->PictureSelectedEvent.subscribe(this, &FriendsMenuScript::choosePortrait);
}

void FriendsMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().ShowDefault();
}

// --- the player

void FriendsMenuScript::DisplayMyProfile() {
  friendDetailWidget_->Show();
  friendDetailWidget_->DisplayFriend(ownProfile());
}

void FriendsMenuScript::choosePortrait() {
  const auto manager = UIManager::Instance();
  if (manager->TopMenu() != &object()) return;
  auto* choice = manager->PushMenu<PortraitSelectMenu>("menu_portrait_select");
  if (!choice) return;
  choice->Init(ownProfile());
  choice->PortraitChanged.subscribe(
      this, [this](const auto&) { friendDetailWidget_->DisplayFriend(ownProfile()); });
}

void FriendsMenuScript::ShowAddFriend() {
  const auto manager = UIManager::Instance();
  if (GameServerState::disableServer)
    return void(manager->DisplayNotification("NOTIFICATION_FRIENDS_OFFLINE"));
  if (friendDetailWidget_->IsVisible()) friendDetailWidget_->Hide();
  auto* popup = manager->PushMenu<AddFriendPopup>("menu_popup_addfriend", manager->frontPopupRoot.get());
  if (popup) popup->Init();
}

// --- the friend who is selected

std::shared_ptr<Friend> FriendsMenuScript::SelectedFriend() const { return friendsList_->SelectedFriend(); }

void FriendsMenuScript::ToggleFavourite() {
  if (const auto chosen = SelectedFriend()) friendsList_->SetFavourite(*chosen, !chosen->isFavorite);
}

void FriendsMenuScript::VisitIsland() {
  const auto host = SelectedFriend();
  if (!host) return;
  if (host->isBanned) return void(UIManager::Instance()->DisplayNotification("VISIT_BANNED_USER"));
  visitPlayer(host->userId, coreIslandId(), host->displayName);
}

void FriendsMenuScript::RemoveFriend() {
  if (const auto chosen = SelectedFriend()) {
    friendsList_->RemoveFriend(chosen);
    friendsList_->DeselectAll();
  }
}

}  // namespace quav
