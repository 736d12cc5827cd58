#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "media/midi/midi_file.h"

namespace quav {

struct MidiNoteTrackConfig;

// The island's song, and who takes part in it. Only those stretches are played in which somebody sings.
class MidiManager : public SingletonBehaviour<MidiManager> {
 public:
  static void describe(TypeBuilder<MidiManager>& type) { type.base<Component>(); }

  // --- the song
  void Load(const BytesAsset& asset, double startTime, bool autoPlay);
  void Unload();
  bool IsLoaded() const { return isLoaded_; }
  Event<>& OnLoad() { return onLoad_; }
  Event<>& OnUnload() { return onUnload_; }
  // The player, once a song was loaded.
  const Ref<MidiFile>& Midi() const { return midi_; }

  void Play();
  void Stop();
  void SetVolumeScale(float scale);

  // --- how loud the player wants songs and all other music, from 0 to 1; this device remembers it
  static float Volume();
  void SetVolume(float volume);
  static bool IsMuted();

  // --- taking part; none when the song has no track of that name
  std::shared_ptr<MidiTrack> AddAudioTrackInstance(SceneObject& singer, const MidiNoteTrackConfig& config,
                                                   bool muted, float volume);
  void RemoveTrackInstance(const std::shared_ptr<MidiTrack>& track);
  // A track to be watched, not heard. The song's first track is never one.
  std::shared_ptr<MidiTrack> AddAnimTrackInstance(std::string_view trackName);
  void muteTrack(MidiTrack& track, bool muted);

  void OnDestroyed() override;

 private:
  void updateLoopMarkers();

  Ref<MidiFile> midi_;
  bool isLoaded_ = false;
  Event<> onLoad_, onUnload_;
};

}  // namespace quav
