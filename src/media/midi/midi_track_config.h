#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"
#include "media/anim2d/anim_data_2d.h"

namespace quav {

// The sample for one note.
struct MidiNoteConfig {
  static void describe(TypeBuilder<MidiNoteConfig>& type) {
    type.fields<&MidiNoteConfig::instrument, &MidiNoteConfig::note>();
  }
  std::shared_ptr<AudioClip> instrument;
  int note = 0;
};

// The part of the song that a monster sings, and its voice.
struct MidiNoteTrackConfig {
  static void describe(TypeBuilder<MidiNoteTrackConfig>& type) {
    type.fields<&MidiNoteTrackConfig::TrackName, &MidiNoteTrackConfig::notes>();
  }
  std::string TrackName;
  std::vector<MidiNoteConfig> notes;
};

// The animation for one gesture.
struct MidiAnimConfig {
  static void describe(TypeBuilder<MidiAnimConfig>& type) {
    type.fields<&MidiAnimConfig::anim, &MidiAnimConfig::note>();
  }
  std::shared_ptr<AnimData2D> anim;
  int note = 0;
};

// The track of the song whose notes are a monster's gestures.
struct MidiAnimTrackConfig {
  static void describe(TypeBuilder<MidiAnimTrackConfig>& type) {
    type.fields<&MidiAnimTrackConfig::TrackName, &MidiAnimTrackConfig::anims>();
  }
  std::string TrackName;
  std::vector<MidiAnimConfig> anims;
};

// How a monster takes part in the song, as its template says.
class MidiTrackData : public Component {
 public:
  static void describe(TypeBuilder<MidiTrackData>& type) {
    type.base<Component>();
    type.fields<&MidiTrackData::NoteConfig, &MidiTrackData::AnimConfig>();
  }
  std::optional<MidiNoteTrackConfig> NoteConfig;
  std::optional<MidiAnimTrackConfig> AnimConfig;
};

}  // namespace quav
