#pragma once

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// Tells the shader of its object's particles where they stand, as "_Center", and how large they are, as
// "_Scaling". Others may share the material, so these are the system's own properties.
class ParticleScaling : public Component {
 public:
  static void describe(TypeBuilder<ParticleScaling>& type);

  Vec3 Scale{1};

  void OnBeforeDraw(Camera& camera) override;
};

}  // namespace quav
