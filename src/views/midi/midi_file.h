#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/plain_assets.h"
#include "engine/scene/component.h"
#include "views/midi/midi_track.h"

namespace quav {

// A moment on the clock of the sound, in 44100ths of a second.
struct SoundTimeStamp {
  std::int64_t stuff = 0;
  std::int64_t timeDifference(SoundTimeStamp other) const { return other.stuff - stuff; }
  SoundTimeStamp getFutureStamp(std::int64_t delta) const { return {stuff + delta}; }
};

// Plays a song. It keeps time by the clock of the sound and hands each note on half a second early, so that
// no frame, however late, moves a note. Song times are in quarter notes.
class MidiFile : public Component {
 public:
  static void describe(TypeBuilder<MidiFile>& type) { type.base<Component>(); }

  static constexpr double MIDI_DELAY = 0.5;  // seconds from the song's time to the sound

  // --- the song
  // Drops the one before. A damaged song has no tracks.
  void readMidi(const BytesAsset& asset);
  void deleteActive();  // drops the song
  float firstEvent() const { return song_->firstEvent; }
  float lastEvent() const { return song_->lastEvent; }
  int countNotes(int track, float start, float end) const;
  double nextNoteEnd(int track, float start, float end) const;  // seconds

  // --- playing
  void play(double startTime = -1);  // does nothing while it plays
  void stop();
  void pause();
  MidiState State() const { return state_; }
  void tick();  // once a frame
  void seekTime(double seconds);
  double currentTime() const { return currentTime_; }

  // --- speed
  double MidiTempo() const { return midiTempo_; }              // seconds for a quarter note
  double MidiCombinedTempo() const { return combinedTempo_; }  // the same at the current rate
  double Rate() const { return rate_; }
  double BPM() const { return 60 / combinedTempo_; }
  void setPlayRate(double rate);
  void updateCombinedTempo(double tempo, double rate);

  // --- the stretch that is repeated, and what is left out of it
  float loopStart() const { return loopStart_; }
  float loopEnd() const { return loopEnd_; }
  void setLoopStart(float start) { loopStart_ = start; }
  void setLoopEnd(float end) { loopEnd_ = end; }  // one that has passed counts from the next time round
  using SkipPoint = std::pair<float, float>;      // from, to
  const std::vector<SkipPoint>& skipPoints() const { return skipPoints_; }
  void addSkipPoint(float from, float to) { skipPoints_.emplace_back(from, to); }
  void clearSkipPoints() { skipPoints_.clear(); }

  // --- loudness
  void setVolume(float volume);
  void setPitch(float pitch);
  void setFade(float target, float speed);
  // How near a singer is heard at full volume.
  void setVolumeScale(float scale);

  // --- tracks
  int tracks() const { return static_cast<int>(tracks_.size()); }
  const std::shared_ptr<MidiTrack>& track(int index) const { return tracks_.at(index); }
  int findTrack(std::string_view name) const;  // the first, or -1
  int findTrack(const MidiTrack& track) const;
  int duplicateTrack(const MidiTrack& track);
  void releaseTrack(MidiTrack& track);
  void seekTrack(MidiTrack& track);  // joins a song in progress
  void muteTrack(MidiTrack& track, bool muted);
  void setTrackVolume(MidiTrack& track, float volume);
  void setTrackPitch(MidiTrack& track, float pitch);
  void stopTracks();
  void stopTrackSounds(MidiTrack& track);

  // --- the event that a track is at, which is heard half a second later
  const MidiEvent* getCurrentEvent(int track) const { return tracks_.at(track)->currentEvent_; }
  // Seconds since it was heard, negative until then; 0 without an event.
  double getEventRelativeTime(const MidiTrack& track) const;
  double getEventRelativeTime(int track) const { return getEventRelativeTime(*tracks_.at(track)); }
  double getEventAbsoluteTime(int track) const;

  // --- sample banks
  int instrumentCount() const { return static_cast<int>(instrument_.size()); }
  MidiSampleBank& instrument(int index) { return instrument_.at(index); }
  int findInstrument(std::string_view name) const;
  void allocateNewInstrumentBank(int track, std::string_view trackName);
  void loadInstrument(const MidiTrack& track, int note, std::shared_ptr<AudioClip> clip);
  void addInstrumentReference(int index);
  void removeInstrumentReference(int index);

  // --- voices
  // `when` is on the clock of the sound; what has passed of the note by now is left out.
  void generateNote(MidiTrack& track, std::shared_ptr<AudioClip> clip, float volume, float pitch,
                    double when);
  void generateNote(MidiTrack& track, std::shared_ptr<AudioClip> clip, float volume, float pitch);
  void playSound(int track, int note, float volume, float pitch);
  std::size_t idleVoices() const { return notePool_.size(); }

  void OnLateFrame() override { tick(); }

 private:
  SoundTimeStamp now() const;
  double songTimeAt(std::int64_t sample) const;
  std::int64_t samples(double quarters) const;
  double heardAt(const MidiEvent& event) const;

  void updateCurrentTime(std::int64_t sample);
  void seekQuarter(double time);
  void oldTick();
  void process(MidiTrack& track, const MidiEvent& event);

  MidiActiveNote& createNote(MidiTrack& track);
  int deleteNote(MidiTrack& track, int index);
  void deleteNotes(MidiTrack& track);
  float volumeOf(const MidiTrack& track, const MidiActiveNote& note) const;
  void applyVolume(MidiTrack& track);
  void applyPitch(MidiTrack& track);

  std::shared_ptr<const MidiSong> song_ = std::make_shared<MidiSong>();
  std::vector<std::shared_ptr<MidiTrack>> tracks_;
  std::vector<MidiSampleBank> instrument_;
  std::vector<MidiActiveNote> notePool_;

  MidiState state_ = MidiState::DISABLED;
  double currentTime_ = 0;
  SoundTimeStamp soundStartTime_;  // when the song's time was 0, moved by whatever held or repeated it
  SoundTimeStamp lastUpdatedTime_;
  double midiTempo_ = song_->tempo, combinedTempo_ = midiTempo_, rate_ = 1;
  float volume_ = 1, pitch_ = 1;
  float fade_ = 1, fade_speed_ = 0, fadeTarget_ = 1;
  float loopStart_ = 0, loopEnd_ = 0;
  float currentLoopEnd_ = 0;  // of this time round
  std::vector<SkipPoint> skipPoints_;
  float volumeScale_ = 1;
};

}  // namespace quav
