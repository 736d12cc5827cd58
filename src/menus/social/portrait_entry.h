#pragma once

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class PlayerPortrait;
class PortraitStatic;

// One of the portraits among which the player chooses.
class PortraitEntry final : public Component {
 public:
  static void describe(TypeBuilder<PortraitEntry>& type);

  void Init(const PortraitStatic& portrait);
  void Toggle(bool active);  // ticked, or grey
  void Select() { PortraitEntrySelected(*this); }

  Event<PortraitEntry&> PortraitEntrySelected, PortraitEntryLoaded;

  const PortraitStatic* portraitStatic = nullptr;

 private:
  Ref<PlayerPortrait> playerPortrait_;
  Ref<SceneObject> checkSprite_;
};

}  // namespace quav
