/*
 * Keeps a song in step with the audio clock and hands its events to the voices. tick() stops a
 * song that no track performs, then updateCurrentTime() derives the song's time from
 * soundStartTime_, applies fade, loop and skips, and lets oldTick() pass on the events that have
 * come due. Holding, repeating, skipping and changes of tempo all work by moving soundStartTime_.
 * Each track's currentLocation_ marks its next event and has to be set again with seekQuarter()
 * after a jump.
 */
#include "views/midi/midi_file.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"

namespace quav {
namespace {

constexpr int clockRate = 44100;
// After a longer pause between two frames, such as one in the background, the song goes on where it was.
constexpr std::int64_t longestFrame = clockRate / 2;

}  // namespace

void MidiFile::readMidi(const BytesAsset& asset) {
  deleteActive();
  tick();  // brings the clock up to date while nothing plays
  song_ = readMidiSong(asset.bytes(), asset.name());
  if (!song_) song_ = std::make_shared<MidiSong>();
  for (const auto& part : song_->parts) {
    tracks_.push_back(std::make_shared<MidiTrack>(part));
    tracks_.back()->trackindex_ = tracks() - 1;
  }
  loopStart_ = song_->loopStart;
  loopEnd_ = currentLoopEnd_ = song_->loopEnd;
  skipPoints_.clear();
  midiTempo_ = song_->tempo;
  updateCombinedTempo(midiTempo_, rate_);
  currentTime_ = 0;
}

int MidiFile::countNotes(int track, float start, float end) const {
  return static_cast<int>(std::ranges::count_if(tracks_.at(track)->events(), [&](const MidiEvent& event) {
    return event.type == MidiEvent::noteOn && event.time >= start && event.time < end;
  }));
}

double MidiFile::nextNoteEnd(int track, float start, float end) const {
  const auto& events = tracks_.at(track)->events();
  const auto next = std::ranges::find_if(events, [&](const MidiEvent& event) {
    return event.type == MidiEvent::noteOff && event.time >= start;
  });
  return next == events.end() ? 0 : combinedTempo_ * (end - next->time);
}

// --- the clock

SoundTimeStamp MidiFile::now() const {
  return {truncateTo<std::int64_t>(engine().audio().time() * clockRate)};
}

// At 0.5 seconds a quarter, 44100 samples after the start are 1 / 0.5 = 2 quarters; samples() goes
// the other way.
double MidiFile::songTimeAt(std::int64_t sample) const {
  return static_cast<double>(sample - soundStartTime_.stuff) / clockRate / combinedTempo_;
}

std::int64_t MidiFile::samples(double quarters) const {
  return truncateTo<std::int64_t>(quarters * clockRate * combinedTempo_);
}

// Worked out from the song's start alone: the frame in which a note is handed on must not show in it.
double MidiFile::heardAt(const MidiEvent& event) const {
  return static_cast<double>(soundStartTime_.stuff) / clockRate + combinedTempo_ * event.time + MIDI_DELAY;
}

void MidiFile::play(double startTime) {
  if (state_ == MidiState::ACTIVE) return;
  lastUpdatedTime_ = now();
  // With the default of -1 the start lies one quarter ahead of now, which leaves a beat before the
  // song's time reaches 0.
  soundStartTime_ = lastUpdatedTime_.getFutureStamp(-samples(startTime));
  seekQuarter(startTime);
  state_ = MidiState::ACTIVE;
  fade_ = 1;
  fade_speed_ = 0;
}

void MidiFile::stop() {
  state_ = MidiState::STOPPED;
  stopTracks();
}

void MidiFile::pause() {
  state_ = MidiState::PAUSED;
  stopTracks();
}

void MidiFile::tick() {
  if (state_ != MidiState::DISABLED && state_ != MidiState::PAUSED &&
      std::ranges::none_of(tracks_, &MidiTrack::isPerforming)) {
    stop();
  }
  updateCurrentTime(now().stuff);
}

void MidiFile::updateCurrentTime(std::int64_t sample) {
  std::int64_t passed = sample - lastUpdatedTime_.stuff;
  lastUpdatedTime_ = {sample};
  if (state_ != MidiState::ACTIVE) {
    // Moves the start along with the clock, so the song's time stands still until it plays again.
    soundStartTime_.stuff += passed;
    return;
  }
  if (fade_speed_ != 0) {
    fade_ += fade_speed_ * static_cast<float>(passed) / clockRate;
    // Rising, the target is reached once fade_ is at or above it; falling, once fade_ is below it.
    // Either way fade_ then lands exactly on the target.
    if ((fade_speed_ > 0) == (fadeTarget_ <= fade_)) {
      fade_ = fadeTarget_;
      fade_speed_ = 0;
    }
    setVolume(volume_);
  }
  if (passed > longestFrame) {
    soundStartTime_.stuff += passed;
    passed = 0;
  }

  const double before = songTimeAt(sample - passed);
  currentTime_ = songTimeAt(sample);
  // With the end moved from 16 to 8 while the song is at 10, the old 16 holds for this round.
  if (loopEnd_ > currentTime_) currentLoopEnd_ = loopEnd_;
  if (currentTime_ > currentLoopEnd_) {
    if (before <= currentLoopEnd_) {
      // Hands on what is left up to the end before jumping. In a loop from 0 to 16, a frame that
      // reaches 16.1 goes on at 0.1, so the overshoot is kept.
      currentTime_ = currentLoopEnd_;
      oldTick();
      soundStartTime_.stuff += samples(currentLoopEnd_ - loopStart_);
    } else {
      soundStartTime_.stuff += passed + samples(currentTime_ - loopStart_);
    }
    seekQuarter(loopStart_);
    currentTime_ = songTimeAt(sample);
  } else {
    for (const auto& [from, to] : skipPoints_) {
      if (currentTime_ < from || currentTime_ >= to) continue;
      if (before < from) {
        currentTime_ = from;
        oldTick();
        // The difference is negative and sets the start back: with a skip from 4 to 8, a time of
        // 4.1 becomes 8.1.
        soundStartTime_.stuff += samples(from - to);
      } else {
        soundStartTime_.stuff += passed + samples(currentTime_ - to);
      }
      // Without it, all that was left out would sound at once.
      seekQuarter(to);
      currentTime_ = songTimeAt(sample);
    }
  }
  oldTick();
}

void MidiFile::seekTime(double seconds) { seekQuarter(seconds / combinedTempo_); }

void MidiFile::seekQuarter(double time) {
  currentTime_ = time;
  for (const auto& track : tracks_) {
    const auto& events = track->events();
    // Finds the first event not before the given time, so one exactly at it is still handed on.
    // The search needs the events in order of time.
    track->currentLocation_ = std::ranges::lower_bound(events, time, {}, &MidiEvent::time) - events.begin();
  }
}

// Hands on what the song has reached by now.
void MidiFile::oldTick() {
  for (const auto& track : tracks_) {
    const auto& events = track->events();
    for (std::size_t& next = track->currentLocation_;
         next < events.size() && events[next].time <= currentTime_;) {
      process(*track, events[next++]);
    }
    auto& notes = track->note_;
    for (int i = 0; i < static_cast<int>(notes.size()); ++i) {
      if (!notes[i].isPlaying()) i = deleteNote(*track, i);
    }
  }
}

void MidiFile::process(MidiTrack& track, const MidiEvent& event) {
  // Long enough to let a voice go softly into the next note.
  constexpr double release = 0.12;

  track.currentEvent_ = &event;
  if (event.type == MidiEvent::noteOn) {
    if (track.status_ != MidiState::ACTIVE || track.instrumentBank_ < 0) return;
    const auto& clip = instrument_[track.instrumentBank_].sample[event.param1];
    return generateNote(track, clip, static_cast<float>(event.param2) / 100, 1, heardAt(event));
  }
  // Whatever is not a note-on ends the voices at pitch 1, the pitch that notes of the song are
  // started with above. Voices started through playSound() at another pitch sound on.
  for (MidiActiveNote& note : track.note_) {
    // One that ends already must not be held by the end of the next note.
    if (note.pitch != 1 || !note.isPlaying() || std::exchange(note.isEnding, true)) continue;
    note.handle->endAt(heardAt(event) + release, release);
  }
}

void MidiFile::setPlayRate(double rate) {
  if (!(rate > 0)) return;  // no song stands still or runs backward
  updateCombinedTempo(midiTempo_, rate);
  for (const auto& track : tracks_) applyPitch(*track);
}

// The song stays where it was at its last update.
void MidiFile::updateCombinedTempo(double tempo, double rate) {
  const double combined = tempo / rate;
  // After 88200 samples at 0.5 seconds a quarter the song is at 4. For 0.25 the start moves up by
  // half of them, and the 44100 left still give 4. This needs the old combinedTempo_, so that is
  // replaced only afterwards.
  soundStartTime_.stuff +=
      truncateTo<std::int64_t>((1 - combined / combinedTempo_) *
                               static_cast<double>(soundStartTime_.timeDifference(lastUpdatedTime_)));
  combinedTempo_ = combined;
  rate_ = rate;
}

double MidiFile::getEventRelativeTime(const MidiTrack& track) const {
  if (!track.currentEvent_) return 0;
  // At 0.5 seconds a quarter, an event at 4 is heard when currentTime_ is 5: 0.5 * 1 - 0.5 = 0.
  return combinedTempo_ * (currentTime_ - track.currentEvent_->time) - MIDI_DELAY;
}

double MidiFile::getEventAbsoluteTime(int track) const {
  const MidiEvent* event = getCurrentEvent(track);
  if (!event) return 0;
  return static_cast<double>(soundStartTime_.stuff) / clockRate + combinedTempo_ * event->time - MIDI_DELAY;
}

}  // namespace quav
