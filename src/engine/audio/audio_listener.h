#pragma once

#include "engine/scene/component.h"

namespace quav {

// The ear: stands on the object of the main camera. The one that was shown last hears for all; without any,
// sounds are as loud as if they were close.
class AudioListener final : public Component {
 public:
  static void describe(TypeBuilder<AudioListener>& type) { type.base<Component>(); }

  void OnActivated() override;
  void OnDeactivated() override;
};

}  // namespace quav
