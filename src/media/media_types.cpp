#include "media/media_types.h"

#include "engine/scene/component_types.h"
#include "media/anim2d/anim2d_types.h"
#include "media/midi/midi_types.h"
#include "media/monster_data_kind.h"
#include "media/sounds/audio_manager.h"
#include "media/stage/singer.h"
#include "media/stage/stage.h"
#include "media/stage/tiled_ground.h"
#include "media/stage/zoom_camera.h"
#include "media/sync_midi_anim.h"

namespace quav {

void registerMediaTypes(ComponentTypes& types) {
  registerAnim2DTypes(types);
  registerMidiTypes(types);
  registerSoundTypes(types);
  types.add<Singer>();
  types.add<Stage>();
  types.add<SyncMidiAnim>();
  types.add<TiledGround>();
  types.add<ZoomCamera>();
}

void registerMediaKinds(AssetKinds& kinds) {
  registerAnim2DKinds(kinds);
  registerMonsterDataKind(kinds);
}

}  // namespace quav
