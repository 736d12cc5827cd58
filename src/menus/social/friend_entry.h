#pragma once

#include <memory>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Friend;
class Label;
class PlayerPortrait;
class TweenScale;

// A friend in a list.
class FriendEntry final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<FriendEntry>& type);

  void Init(std::shared_ptr<Friend> shown);
  void Tint(Color change);  // of the colours that the template has

  void OnClicked(const PointerEvent&) override;
  Event<FriendEntry&> FriendEntrySelected;

  std::shared_ptr<Friend> friendData;
  bool isSelected = false;  // then a tap changes nothing

 private:
  Ref<SceneObject> favouriteSprite_;
  Ref<PlayerPortrait> playerPortrait_;
  Ref<Label> playerName_, playerMessage_, playerLevel_;
  Ref<TweenScale> scaleTween_;
  Color currentTint_{0, 0, 0, 0};
};

}  // namespace quav
