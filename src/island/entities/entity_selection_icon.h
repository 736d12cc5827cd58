#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tweens.h"
#include "media/picking/pick_id_generator.h"

namespace quav {

class SpriteRenderer;
class UIGameEntity;

// The mark over something that can be chosen: it is ticked while it is. Whoever taps it taps the view.
class EntitySelectionIcon final : public Component {
 public:
  static void describe(TypeBuilder<EntitySelectionIcon>& type);

  void Init(const UIGameEntity& view);  // below which it hangs
  void SetSelected(bool selected);

 private:
  Ref<SpriteRenderer> checkmark_, backing_;
  PickId pickId_;
  TweenHandle fade_, punch_;
};

}  // namespace quav
