#pragma once

#include <memory>
#include <optional>

#include "engine/scene/component.h"
#include "media/midi/midi_manager.h"
#include "media/midi/midi_track_config.h"

namespace quav {

// A monster's part in the song. It serves the song that is there, or the next one to come, and no other.
class MidiTrackInstance : public Component {
 public:
  static void describe(TypeBuilder<MidiTrackInstance>& type);

  // --- settings, complete before `Init`
  Ref<MidiTrackData> TrackData;  // the object's own unless set
  std::optional<MidiNoteTrackConfig> NoteConfig;
  std::optional<MidiAnimTrackConfig> AnimConfig;
  Ref<SceneObject> place;  // from where it is heard; the object itself unless set

  void Init();

  bool IsMuted() const { return isMuted_; }
  void setMuted(bool muted);
  float Volume() const { return volume_; }
  void setVolume(float volume);

  // Alone for so many bars, until all others join in. Says in how many seconds that is; at once without a
  // song.
  double singAlone(int bars);

  const std::shared_ptr<MidiTrack>& audiotrack() const { return audiotrack_; }
  const std::shared_ptr<MidiTrack>& animtrack() const { return animtrack_; }  // none while muted

  void OnDestroyed() override;

 private:
  void join();
  void letGo();

  std::shared_ptr<MidiTrack> audiotrack_, animtrack_;
  Ref<MidiManager> manager_;
  bool isMuted_ = false;
  float volume_ = 1;
};

}  // namespace quav
