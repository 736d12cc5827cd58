#include "engine/engine_types.h"

#include "engine/animator/animator_types.h"
#include "engine/audio/audio.h"
#include "engine/graphics/graphics.h"
#include "engine/physics/physics.h"
#include "engine/text/text_types.h"
#include "engine/tween/tween_types.h"
#include "engine/ui/ui_types.h"

namespace quav {

void registerEngineTypes(ComponentTypes& types) {
  registerAnimatorTypes(types);
  registerAudioTypes(types);
  registerGraphicsTypes(types);
  registerPhysicsTypes(types);
  registerTextTypes(types);
  registerTweenTypes(types);
  registerUiTypes(types);
}

}  // namespace quav
