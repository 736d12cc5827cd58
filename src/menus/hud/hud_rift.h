#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"

namespace quav {

class Label;

// The HUD shows the way to a rift while one is open or has something ready. The first time that an island has
// one, the camera goes there by itself.
class HudRift final : public Component {
 public:
  static void describe(TypeBuilder<HudRift>& type);
  void OnStarted() override;
  void OnFrame() override;

 private:
  void updateRift();
  void checkForNewRift();

  double nextUpdate_ = 0;  // when
  Ref<Label> riftTimer_;
  Ref<SceneObject> riftNotification_;
};

}  // namespace quav
