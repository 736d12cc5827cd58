#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class Friend;
class Label;
class LongList;

// The player's friends, as the server knows them: favourites first, then by name. One can be selected.
class FriendsList final : public Component {
 public:
  static void describe(TypeBuilder<FriendsList>& type);

  void Init();  // asks the server
  void UpdateEntries();

  std::shared_ptr<Friend> SelectedFriend() const { return selected_; }
  void SelectEntry(std::shared_ptr<Friend> chosen);
  void DeselectAll();
  Event<const std::shared_ptr<Friend>&> FriendEntrySelected;
  Event<> AllEntriesDeselected;

  void Close() { CloseButtonPressed(); }  // for a button where the list can go
  Event<> CloseButtonPressed;

  void SetFavourite(const Friend& whom, bool favourite);
  void RemoveFriend(std::shared_ptr<Friend> whom);  // the player is asked

  static int FriendSort(const std::shared_ptr<Friend>& a, const std::shared_ptr<Friend>& b);

 private:
  void showFriends();
  Routine<> remove(std::shared_ptr<Friend> whom);

  Ref<LongList> grid_;
  Ref<SceneObject> loadingSpinner_;
  Ref<Label> emptyLabel_;
  std::vector<std::shared_ptr<Friend>> friends_;
  std::shared_ptr<Friend> selected_;
};

}  // namespace quav
