#pragma once

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// Tells the shader of its object's particles where they stand, how large they are, and who looks at them. The
// material may be shared, so it does that before each camera draws.
class ParticleScaling : public Component {
 public:
  static void describe(TypeBuilder<ParticleScaling>& type);

  Vec3 Scale{1};

  void OnBeforeDraw(Camera& camera) override;
};

}  // namespace quav
