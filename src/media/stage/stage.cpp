#include "media/stage/stage.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "media/midi/midi_manager.h"
#include "media/midi/midi_track_instance.h"
#include "media/picking/select_per_pixel_manager.h"
#include "media/stage/singer.h"

namespace quav {

void Stage::describe(TypeBuilder<Stage>& type) {
  type.base<Component>();
  type.fields<&Stage::song_>();
}

void Stage::OnStarted() {
  const auto music = MidiManager::Instance();
  if (song_) music->Load(*song_, -0.1, false);
  for (MidiTrackInstance* part : object().allInChildren<MidiTrackInstance>()) part->Init();
  if (song_) music->Play();
}

void Stage::OnFrame() {
  auto* picking = SelectPerPixelManager::Instance();
  if (!picking) return;
  for (const Touch& touch : engine().input().touches()) {
    if (touch.phase != TouchPhase::began) continue;
    const SceneObject* touched = picking->SelectObject(nullptr, touch.position.x, touch.position.y);
    if (auto* singer = touched ? touched->get<Singer>() : nullptr) singer->touch();
  }
}

}  // namespace quav
