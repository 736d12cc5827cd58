#pragma once

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Label;
class UIFollowEntity;
class UIGameEntity;

// Tells the name of whatever on the island the mouse rests on. Fingers never rest without touching, so that
// phones know nothing of it.
class TooltipScript final : public Component {
 public:
  static void describe(TypeBuilder<TooltipScript>& type);
  void OnFrame() override;

 private:
  void showName(const UIGameEntity& view);

  Vec2 mouse_{-1};
  double restsSince_ = 0;
  bool isAnswered_ = true;  // nothing more to say until the mouse moves
  Ref<UIFollowEntity> plate_;
  Ref<Label> label_;
};

}  // namespace quav
