#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/plain_assets.h"
#include "engine/scene/component.h"
#include "media/midi/midi_track.h"

namespace quav {

// A moment on the clock of the sound, in 44100ths of a second.
struct SoundTimeStamp {
  std::int64_t stuff = 0;
  std::int64_t timeDifference(SoundTimeStamp other) const { return other.stuff - stuff; }
  SoundTimeStamp getFutureStamp(std::int64_t delta) const { return {stuff + delta}; }
};

enum class MidiState {
  DISABLED,  // never played
  ACTIVE,
  PAUSED,   // on request
  STOPPED,  // starts again as soon as somebody sings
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
  // Its tracks, which the song follows in silence.
  int tracks() const { return static_cast<int>(tracks_.size()); }
  const std::shared_ptr<MidiTrack>& track(int index) const { return tracks_.at(index); }
  int findTrack(std::string_view name) const;  // the first, or -1
  // Half a second before the song's time came to the track's latest event, on the clock of the sound.
  std::optional<double> getEventAbsoluteTime(int track) const;

  // --- playing
  void play(double startTime = -1);  // does nothing while it plays
  void stop();
  void pause();
  MidiState State() const { return state_; }
  void tick();  // once a frame
  double currentTime() const { return currentTime_; }

  // --- speed
  double MidiTempo() const { return midiTempo_; }              // seconds for a quarter note
  double MidiCombinedTempo() const { return combinedTempo_; }  // the same at the current rate
  double Rate() const { return rate_; }
  double BPM() const { return 60 / combinedTempo_; }
  void setPlayRate(double rate);

  // --- the stretch that is repeated, and what is left out of it
  float loopStart() const { return loopStart_; }
  float loopEnd() const { return loopEnd_; }
  void setLoopStart(float start) { loopStart_ = start; }
  void setLoopEnd(float end) { loopEnd_ = end; }  // one that has passed counts from the next time round
  using SkipPoint = std::pair<float, float>;      // from, to
  const std::vector<SkipPoint>& skipPoints() const { return skipPoints_; }
  void addSkipPoint(float from, float to) { skipPoints_.emplace_back(from, to); }
  void clearSkipPoints() { skipPoints_.clear(); }

  // --- loudness and pitch
  void setVolume(float volume) { volume_ = volume; }
  // Of the notes that sound, 2 for an octave higher; of those to come only the song's counts.
  void setPitch(float pitch);
  void setTrackPitch(MidiTrack& singer, float pitch);
  void setFade(float target, float speed);
  // How near a singer is heard at full volume.
  void setVolumeScale(float scale) { volumeScale_ = scale; }

  // --- who sings, each a track of their own
  // From where the song is.
  std::shared_ptr<MidiTrack> join(int track, SceneObject& singer);
  void leave(const std::shared_ptr<MidiTrack>& track);
  const std::vector<std::shared_ptr<MidiTrack>>& singers() const { return singers_; }
  // A note of theirs, at once. The song does not end it when it has a pitch of its own.
  void playSound(MidiTrack& singer, int note, float volume, float pitch);
  // Begins anew where that singer has the most to sing, and for so many quarter notes nobody else is heard.
  // Says how many seconds from now the others join in.
  double playSolo(const std::shared_ptr<MidiTrack>& soloist, float quarters);

  void OnLateFrame() override { tick(); }

 private:
  SoundTimeStamp now() const;
  double songTimeAt(std::int64_t sample) const;
  std::int64_t samples(double quarters) const;
  double heardAt(double time) const;

  void updateCurrentTime(std::int64_t sample);
  void updateCombinedTempo(double tempo, double rate);
  void seek(double time);
  void jump(double from, double to, std::int64_t passed);
  void oldTick();
  void advance(MidiTrack& track);
  void silence();

  void sing(MidiTrack& track, const MidiEvent& event);
  void generateNote(MidiTrack& track, int note, float volume, float pitch, double when);
  bool waitsForSolo(const MidiTrack& track) const;
  StereoGain gainOf(const MidiTrack& track) const;
  void updateVoices();

  std::shared_ptr<const MidiSong> song_ = std::make_shared<MidiSong>();
  std::vector<std::shared_ptr<MidiTrack>> tracks_, singers_;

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
  std::weak_ptr<MidiTrack> soloist_;
  double soloEnd_ = 0;  // on the clock of the sound
};

}  // namespace quav
