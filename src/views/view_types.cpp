#include "views/view_types.h"

#include "engine/scene/component_types.h"
#include "views/anim2d/anim2d_types.h"
#include "views/midi/midi_types.h"
#include "views/monster_data_kind.h"
#include "views/scene_object_follow_anim_node.h"
#include "views/sounds/audio_manager.h"
#include "views/stage/singer.h"
#include "views/stage/stage.h"
#include "views/stage/tiled_ground.h"
#include "views/stage/zoom_camera.h"
#include "views/sync_midi_anim.h"

namespace quav {

void registerViewTypes(ComponentTypes& types) {
  registerAnim2DTypes(types);
  registerMidiTypes(types);
  registerSoundTypes(types);
  types.add<SceneObjectFollowAnimNode>();
  types.add<Singer>();
  types.add<Stage>();
  types.add<SyncMidiAnim>();
  types.add<TiledGround>();
  types.add<ZoomCamera>();
}

void registerViewKinds(AssetKinds& kinds) {
  registerAnim2DKinds(kinds);
  registerMonsterDataKind(kinds);
}

}  // namespace quav
