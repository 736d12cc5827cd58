#include "media/anim2d/particle_scaling.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/scene_object.h"

namespace quav {

void ParticleScaling::describe(TypeBuilder<ParticleScaling>& type) {
  type.base<Component>();
  type.fields<&ParticleScaling::Scale>();
}

void ParticleScaling::OnBeforeDraw(Camera& camera) {
  if (!camera.sees(object())) return;
  const auto* particles = object().get<ParticleSystem>();
  const auto material = particles ? particles->sharedMaterial() : nullptr;
  if (!material) return;
  const Mat4 view = camera.viewMatrix();
  material->set("_Center", Vec4(object().transform().worldPosition(), 0));
  material->set("_Scaling", Vec4(Scale, 0));
  material->set("_Camera", view);
  material->set("_CameraInv", glm::inverse(view));
}

}  // namespace quav
