#include "engine/engine_types.h"

#include "engine/animator/animator_types.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/physics/collider.h"
#include "engine/scene/component_types.h"
#include "engine/text/text_types.h"
#include "engine/tween/tween_types.h"
#include "engine/ui/ui_types.h"

namespace quav {

void registerEngineTypes(ComponentTypes& types) {
  registerAnimatorTypes(types);
  types.add<AudioListener>();
  types.add<AudioSource>();
  types.add<Camera>();
  types.add<SpriteRenderer>();
  types.add<MeshRenderer>();
  types.add<ParticleSystem>();
  types.add<BoxCollider>();
  types.add<MeshCollider>();
  registerTextTypes(types);
  registerTweenTypes(types);
  registerUiTypes(types);
}

}  // namespace quav
