#include "media/anim2d/anim2d_types.h"

#include "engine/assets/asset_kinds.h"
#include "engine/scene/component_types.h"
#include "media/anim2d/anim_source.h"
#include "media/anim2d/particle_scaling.h"
#include "media/anim2d/shader_to_shader_map.h"
#include "media/anim2d/small_animations.h"
#include "media/picking/mesh_renderer_touchable.h"
#include "media/picking/select_per_pixel_manager.h"

namespace quav {

void registerAnim2DTypes(ComponentTypes& types) {
  types.add<AnimChainer>();
  types.add<AnimController2DCache>();
  types.add<AnimRenderer2D>();
  types.add<MeshRendererTouchable>();
  types.add<OnAnimFinished>();
  types.add<ParticleExpiration>();
  types.add<ParticleScaling>();
  types.add<SelectPerPixelManager>();
  types.add<UpdateFloatDeltaTime>();
}

void registerAnim2DKinds(AssetKinds& kinds) {
  // Its pictures are other assets.
  kinds.addJson<AnimData2D>(
      "anim2d",
      [](const Value& data, const AssetSource& source) { return readAnimation(data, source.content); },
      AssetKind::Thread::main);
  kinds.addDescribed<ShaderToShaderMap>("shader_map");
}

}  // namespace quav
