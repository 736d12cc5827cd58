#include "media/stage/zoom_camera.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "media/midi/midi_manager.h"

namespace quav {

void ZoomCamera::describe(TypeBuilder<ZoomCamera>& type) {
  type.base<Component>();
  type.fields<&ZoomCamera::reach_, &ZoomCamera::step_, &ZoomCamera::ear_>();
}

void ZoomCamera::OnStarted() { home_ = object().transform().worldPosition(); }

void ZoomCamera::OnFrame() {
  if (const float notches = engine().input().wheel(); notches != 0) turnWheel(notches);
  now_ += (way_ - now_) * (1 - std::exp(-8 * static_cast<float>(engine().delta())));
  object().transform().setWorldPosition(home_ + now_);
  if (ear_) listen();
}

void ZoomCamera::listen() {
  const Camera& camera = object().require<Camera>();
  const Vec3 eye = object().transform().worldPosition(), view = -object().transform().forward();
  const float ground = eye.y / std::max(-view.y, 0.01f);
  const float sight = ground * std::tan(glm::radians(camera.fieldOfView) / 2);
  if (homeSight_ == 0) homeSight_ = sight;
  // So near that those at the sides are heard there.
  ear_->object().transform().setWorldPosition(eye + view * (ground - 0.7f * sight));
  // From near, those beside the picture grow quieter, and those in it make up for them.
  MidiManager::Instance()->SetVolumeScale(0.9f * sight * std::pow(homeSight_ / sight, 0.4f));
}

void ZoomCamera::turnWheel(float notches) {
  const float length = glm::length(way_);
  if (notches < 0) {
    way_ *= length > 0 ? std::max(length + notches * step_, 0.0f) / length : 0;  // back the way it came
    return;
  }
  const Vec3 further =
      way_ +
      object().require<Camera>().screenToRay(engine().input().mousePosition()).direction * (notches * step_);
  way_ = further * std::min(reach_ / glm::length(further), 1.0f);
}

}  // namespace quav
