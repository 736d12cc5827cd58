#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"
#include "views/anim2d/anim_data_2d.h"

namespace quav {

// The sample for one note.
struct MidiNoteConfig {
  static void describe(TypeBuilder<MidiNoteConfig>& type) {
    type.field("instrument", &MidiNoteConfig::instrument);
    type.field("note", &MidiNoteConfig::note);
  }
  std::shared_ptr<AudioClip> instrument;
  int note = 0;
};

// The part of the song that a monster sings, and its voice.
struct MidiNoteTrackConfig {
  static void describe(TypeBuilder<MidiNoteTrackConfig>& type) {
    type.field("TrackName", &MidiNoteTrackConfig::TrackName);
    type.field("notes", &MidiNoteTrackConfig::notes);
  }
  std::string TrackName;
  std::vector<MidiNoteConfig> notes;
};

// The animation for one gesture.
struct MidiAnimConfig {
  static void describe(TypeBuilder<MidiAnimConfig>& type) {
    type.field("anim", &MidiAnimConfig::anim);
    type.field("note", &MidiAnimConfig::note);
  }
  std::shared_ptr<AnimData2D> anim;
  int note = 0;
};

// The track of the song whose notes are a monster's gestures.
struct MidiAnimTrackConfig {
  static void describe(TypeBuilder<MidiAnimTrackConfig>& type) {
    type.field("TrackName", &MidiAnimTrackConfig::TrackName);
    type.field("anims", &MidiAnimTrackConfig::anims);
  }
  std::string TrackName;
  std::vector<MidiAnimConfig> anims;
};

// How a monster takes part in the song, as its template says.
class MidiTrackData : public Component {
 public:
  static void describe(TypeBuilder<MidiTrackData>& type) {
    type.base<Component>();
    type.field("NoteConfig", &MidiTrackData::NoteConfig);
    type.field("AnimConfig", &MidiTrackData::AnimConfig);
  }
  std::optional<MidiNoteTrackConfig> NoteConfig;
  std::optional<MidiAnimTrackConfig> AnimConfig;
};

}  // namespace quav
