#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/scene/scene_object.h"
#include "views/midi/midi_song.h"

namespace quav {

// What a song or one of its tracks is doing.
enum class MidiState {
  DELETED = -1,  // a track whose place may be used again
  DISABLED = 0,  // a song that was never played; a track that is followed in silence
  ACTIVE = 1,
  ALLOCATED = 2,  // a track
  PAUSED = 3,     // a song that was stopped on request
  STOPPED = 4,    // a song that starts again as soon as somebody sings
};

// One sounding note: a sound source that stands where its singer stands.
struct MidiActiveNote {
  float pitch = 1;
  float vol = 1;  // the note's own
  Ref<SceneObject> obj{};
  Ref<AudioSource> handle{};
  bool isEnding = false;

  // From the moment it is scheduled.
  bool isPlaying() const { return handle && handle->isPlaying(); }
};

// The samples that a track sings with, by note.
struct MidiSampleBank {
  std::string name;  // of the track it was made for
  int refCount = 0;
  bool deleted = false;
  std::vector<std::shared_ptr<AudioClip>> sample = std::vector<std::shared_ptr<AudioClip>>(128);
  float vol = 1;  // the more sing with it, the less
};

// One performance of a part of the song.
class MidiTrack {
 public:
  explicit MidiTrack(std::shared_ptr<const MidiPart> part) : part_(std::move(part)) {}

  // --- what the song says
  const std::string& name() const { return part_->name; }
  float loopStart() const { return part_->loopStart; }
  float loopEnd() const { return part_->loopEnd; }
  const std::vector<MidiEvent>& events() const { return part_->events; }

  // --- where it is
  MidiState status() const { return status_; }
  const MidiEvent* currentEvent() const { return currentEvent_; }  // the last that was processed, or none
  int instrument() const { return instrumentBank_; }               // -1 when there is none
  void setAllocated() { status_ = MidiState::ALLOCATED; }
  void setActive() { status_ = MidiState::ACTIVE; }
  void setDisabled() { status_ = MidiState::DISABLED; }
  void setDeleted() { status_ = MidiState::DELETED; }
  bool isPerforming() const { return status_ == MidiState::ACTIVE && !muted_; }

  // Another performance of the same, without the voices of this one.
  std::shared_ptr<MidiTrack> cloneTrack() const {
    auto clone = std::make_shared<MidiTrack>(*this);
    clone->note_.clear();
    return clone;
  }

 private:
  friend class MidiFile;
  friend class MidiManager;

  std::shared_ptr<const MidiPart> part_;
  int instrumentBank_ = -1;
  std::size_t currentLocation_ = 0;  // the next event
  MidiState status_ = MidiState::ACTIVE;
  const MidiEvent* currentEvent_ = nullptr;
  std::vector<MidiActiveNote> note_;
  int trackindex_ = -1;
  bool isDuplicate_ = false;  // its place may be used again once it is released
  float volume_ = 1, pitch_ = 1;
  bool muted_ = false;
  Ref<SceneObject> obj_;  // the singer
};

}  // namespace quav
