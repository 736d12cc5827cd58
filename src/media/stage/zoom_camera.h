#pragma once

#include "engine/audio/audio_listener.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// Lets the wheel take the camera on its object towards what the mouse points at, and back. The ear goes with
// it, just above what is in the middle of the picture: everybody is heard from where they are seen.
class ZoomCamera : public Component {
 public:
  static void describe(TypeBuilder<ZoomCamera>& type);

  void OnStarted() override;
  void OnFrame() override;

 private:
  void turnWheel(float notches);
  void listen();

  float reach_ = 6;  // how far it goes
  float step_ = 0.8f;
  Ref<AudioListener> ear_;
  float homeSight_ = 0;  // how much of the ground it sees from home

  Vec3 home_{0}, way_{0};  // where it is going, from home
  Vec3 now_{0};
};

}  // namespace quav
