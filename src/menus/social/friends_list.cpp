#include "menus/social/friends_list.h"

#include <tuple>

#include "base/culture.h"
#include "base/merge_sort.h"
#include "client/game_server_state.h"
#include "commands/friends/friends.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "menus/social/friend_entry.h"
#include "menus/social/player_names.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/long_list.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

void FriendsList::describe(TypeBuilder<FriendsList>& type) {
  type.base<Component>();
  type.needs<&FriendsList::grid_, &FriendsList::loadingSpinner_, &FriendsList::emptyLabel_>();
  type.operation("Close", &FriendsList::Close);
}

void FriendsList::Init() {
  loadingSpinner_->setActive(true);
  GameServerState::Instance().friendsupdated.subscribe(this, [this] {
    loadingSpinner_->setActive(false);
    UpdateEntries();
  });
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, &FriendsList::UpdateEntries);
  const bool isAsked = static_cast<bool>(act<GameGetFriends>({.showsError = false}));
  if (!isAsked) loadingSpinner_->setActive(false);
  UpdateEntries();  // those who are known, until the answer comes
  if (!isAsked) emptyLabel_->setText(Localize_Get("ERROR_LOADING_FRIENDS"));
}

void FriendsList::UpdateEntries() {
  friends_.clear();
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  for (const auto& [userId, one] : player.friendMap) {
    if (userId != player.info.userId) friends_.push_back(one);  // who is alone has themselves
  }
  emptyLabel_->setText(
      Localize_Get(GameServerState::disableServer ? "LABEL_FRIENDS_OFFLINE" : "LABEL_FRIENDS_EMPTY"));
  emptyLabel_->object().setActive(friends_.empty() && !loadingSpinner_->activeSelf());
  showFriends();
  DeselectAll();
}

// --- the order

int FriendsList::FriendSort(const std::shared_ptr<Friend>& a, const std::shared_ptr<Friend>& b) {
  if (a->isFavorite != b->isFavorite) return a->isFavorite ? -1 : 1;
  const Culture& culture = Culture::current();
  const int byName = culture.compare(playerName(a->displayName), playerName(b->displayName));
  if (byName != 0) return byName;
  if (a->level != b->level) return a->level > b->level ? -1 : 1;
  return culture.compare(a->userId, b->userId);
}

void FriendsList::showFriends() {
  mergeSort(friends_, FriendSort);
  grid_->show(static_cast<int>(friends_.size()), [this](SceneObject& row, int index) {
    auto& entry = row.require<FriendEntry>();
    const std::shared_ptr<Friend>& shown = friends_[static_cast<std::size_t>(index)];
    entry.Init(shown);
    entry.isSelected = selected_ == shown;
    constexpr Color none{0, 0, 0, 0}, faded{-0.2f, -0.35f, -0.35f, 0};
    entry.Tint(selected_ && selected_ != shown ? faded : none);
    entry.FriendEntrySelected.unsubscribeAll(this);
    entry.FriendEntrySelected.subscribe(this,
                                        [this](FriendEntry& tapped) { SelectEntry(tapped.friendData); });
  });
}

// --- the selection

void FriendsList::SelectEntry(std::shared_ptr<Friend> chosen) {
  if (selected_ == chosen) return;
  selected_ = std::move(chosen);
  grid_->refill();
  FriendEntrySelected(selected_);
}

void FriendsList::DeselectAll() {
  selected_ = nullptr;
  grid_->refill();
  AllEntriesDeselected();
}

// --- what can be done about a friend

void FriendsList::SetFavourite(const Friend& whom, bool favourite) {
  if (act<GameSetFavoriteFriend>({}, whom.userId, favourite)) {
    mergeSort(friends_, FriendSort);
    grid_->refill();
  }
}

void FriendsList::RemoveFriend(std::shared_ptr<Friend> whom) { startRoutine(remove(std::move(whom))); }

Routine<> FriendsList::remove(std::shared_ptr<Friend> whom) {
  const std::string question = VykLocalization::getString(
      "CONFIRMATION_REMOVE_FRIEND", {{"{USER_NAME}", playerName(whom->displayName, "LABEL_NEW_PLAYER")}});
  if (!co_await confirm(question)) co_return;
  if (act<GameRemoveFriend>({.showsError = false}, whom->userId)) UpdateEntries();
}

}  // namespace quav
