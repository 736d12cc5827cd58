#include "base/log.h"
#include "engine/engine.h"
#include "media/midi/midi_manager.h"
#include "media/midi/midi_track_config.h"

// Whatever can be read can be sung.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  Log::setPrinted(false);
  const auto* bytes = reinterpret_cast<const std::byte*>(data);
  static Engine engine;
  const auto manager = MidiManager::Instance();
  manager->Load(BytesAsset({bytes, bytes + size}), 0, false);
  const MidiFile& song = *manager->Midi();
  for (int i = 0; i < std::min(song.tracks(), 3); ++i) {
    manager->AddAudioTrackInstance(manager->object(), {song.track(i)->name(), {}}, false, 1);
  }
  manager->Play();
  manager->Midi()->setPlayRate(50);  // a second of the song in each frame
  for (int i = 0; i < 4; ++i) engine.frame(0.01);
  return 0;
}
