#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/core/android_input_router.h"

namespace quav {

class Friend;
class Label;
class PlayerPortrait;
class TextInput;

// The player's own profile, as others see it. Name and message can be rewritten in place.
class FriendDetailWidget final : public Component, public IAndroidBackHandleable {
 public:
  static void describe(TypeBuilder<FriendDetailWidget>& type);

  void DisplayFriend(const Friend& player);
  void Show();
  void Hide();
  bool IsVisible() const { return object().activeSelf(); }
  void AndroidBackPressed() override { Hide(); }

  void ShowPictureSelect() { PictureSelectedEvent(); }
  Event<> PictureSelectedEvent;

 private:
  void UpdatePlayerName(std::string name);
  void UpdatePlayerMessage(std::string message);
  void CopyFriendCode();

  Ref<PlayerPortrait> playerImage_;
  Ref<Label> playerLevel_, playerFriendCode_, copyLabel_;
  Ref<TextInput> playerNameInput_, playerMessageInput_;
};

}  // namespace quav
