#include "media/anim2d/particle_scaling.h"

#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/scene_object.h"

namespace quav {

void ParticleScaling::describe(TypeBuilder<ParticleScaling>& type) {
  type.base<Component>();
  type.fields<&ParticleScaling::Scale>();
}

void ParticleScaling::OnBeforeDraw(Camera&) {
  auto* particles = object().get<ParticleSystem>();
  if (!particles) return;
  particles->properties.set("_Center", Vec4(object().transform().worldPosition(), 0));
  particles->properties.set("_Scaling", Vec4(Scale, 0));
}

}  // namespace quav
