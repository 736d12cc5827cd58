#pragma once

#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"

namespace quav {

// What the interface needs of the camera over an island. It stands beside the main camera.
class IslandCamera {
 public:
  virtual ~IslandCamera() = default;

  // How far away it is, and the limits; the smallest is the nearest.
  struct Zoom {
    float min = 0, max = 0, current = 0;
  };
  virtual Zoom zoom() const = 0;
  // Glides until the view stands in the middle, moved by the offset, and follows it. A zoom of 0 stays as it
  // is.
  virtual void FocusOn(const SceneObject& view, Vec2 offset, float zoom, float speedMultiplier) = 0;

  static IslandCamera* main(const Scene& scene) {
    const Camera* camera = Camera::main(scene);
    return camera ? camera->object().get<IslandCamera>() : nullptr;
  }
};

}  // namespace quav
