#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/voice.h"
#include "engine/scene/scene_object.h"
#include "media/midi/midi_song.h"

namespace quav {

// One sounding note.
struct MidiActiveNote {
  Voice voice;
  float vol = 1, pitch = 1;  // the note's own
  bool isEnding = false;
};

// The samples that a track is sung with, by note. All who sing the track share it.
struct MidiSampleBank {
  std::array<std::shared_ptr<AudioClip>, 128> sample;
  float vol = 1;  // the more sing with it, the less
};

// One who follows a part of the song. Those that have a singer are heard; the song's own only say where it
// is, which is how gestures are followed.
class MidiTrack {
 public:
  explicit MidiTrack(std::shared_ptr<const MidiPart> part) : part_(std::move(part)) {}
  MidiTrack(const MidiTrack&) = delete;
  ~MidiTrack() { stopNotes(); }

  // --- what the song says
  const std::string& name() const { return part_->name; }
  float loopStart() const { return part_->loopStart; }
  float loopEnd() const { return part_->loopEnd; }
  const std::vector<MidiEvent>& events() const { return part_->events; }

  // --- the performance
  Ref<SceneObject> singer;
  std::shared_ptr<MidiSampleBank> bank;
  float volume = 1, pitch = 1;
  bool muted = false;
  bool isPerforming() const { return bank && !muted; }

  // --- what is heard of it, half a second after the song has reached it
  struct Heard {
    MidiEvent event;
    double since;  // on the clock of the sound
  };
  // The last event that has begun by then, or none.
  const Heard* heardAt(double time) const;

 private:
  friend class MidiFile;

  void stopNotes();

  std::shared_ptr<const MidiPart> part_;
  std::size_t currentLocation_ = 0;  // the next event
  std::vector<Heard> heard_;         // the last one that is heard, and those to come
  std::vector<MidiActiveNote> note_;
};

}  // namespace quav
