#include "media/anim2d/anim_2d_constants.h"

#include "engine/graphics/camera.h"
#include "engine/scene/scene.h"

namespace quav {

Quat facingCamera(const Scene& scene) {
  // Cameras look backwards along their own z, so that what stands like one faces it.
  const Camera* camera = Camera::main(scene);
  return camera ? camera->object().transform().worldRotation() : Quat(1, 0, 0, 0);
}

}  // namespace quav
