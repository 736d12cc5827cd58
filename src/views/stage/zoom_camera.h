#pragma once

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// Lets the wheel take the camera on its object towards what the mouse points at, and back. The nearer it is,
// the more those in front of it are heard.
class ZoomCamera : public Component {
 public:
  static void describe(TypeBuilder<ZoomCamera>& type);

  void OnStarted() override;
  void OnFrame() override;

 private:
  void turnWheel(float notches);

  float reach_ = 6;  // how far it goes
  float step_ = 0.8f;
  float hearsFar_ = 16, hearsNear_ = 2.5f;  // within that distance everybody is heard at full volume

  Vec3 home_{0}, way_{0};  // where it is going, from home
  Vec3 now_{0};
};

}  // namespace quav
