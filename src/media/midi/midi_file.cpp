#include "media/midi/midi_file.h"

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
  for (const auto& part : song_->parts) tracks_.push_back(std::make_shared<MidiTrack>(part));
  loopStart_ = song_->loopStart;
  loopEnd_ = currentLoopEnd_ = song_->loopEnd;
  skipPoints_.clear();
  midiTempo_ = song_->tempo;
  updateCombinedTempo(midiTempo_, rate_);
  currentTime_ = 0;
}

void MidiFile::deleteActive() {
  silence();
  singers_.clear();
  tracks_.clear();
  state_ = MidiState::DISABLED;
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

int MidiFile::findTrack(std::string_view name) const {
  const auto found = std::ranges::find(tracks_, name, &MidiTrack::name);
  return found == tracks_.end() ? -1 : static_cast<int>(found - tracks_.begin());
}

std::optional<double> MidiFile::getEventAbsoluteTime(int track) const {
  const auto& heard = tracks_.at(track)->heard_;
  if (heard.empty()) return {};
  return heardAt(heard.back().event.time) - 2 * MIDI_DELAY;
}

// --- the clock

SoundTimeStamp MidiFile::now() const {
  return {truncateTo<std::int64_t>(engine().audio().time() * clockRate)};
}

double MidiFile::songTimeAt(std::int64_t sample) const {
  return static_cast<double>(sample - soundStartTime_.stuff) / clockRate / combinedTempo_;
}

std::int64_t MidiFile::samples(double quarters) const {
  return truncateTo<std::int64_t>(quarters * clockRate * combinedTempo_);
}

// Worked out from the song's start alone: the frame in which a note is handed on must not show in it.
double MidiFile::heardAt(double time) const {
  return static_cast<double>(soundStartTime_.stuff) / clockRate + combinedTempo_ * time + MIDI_DELAY;
}

void MidiFile::play(double startTime) {
  if (state_ == MidiState::ACTIVE) return;
  lastUpdatedTime_ = now();
  soundStartTime_ = lastUpdatedTime_.getFutureStamp(-samples(startTime));
  seek(startTime);
  state_ = MidiState::ACTIVE;
  fade_ = 1;
  fade_speed_ = 0;
}

void MidiFile::stop() {
  state_ = MidiState::STOPPED;
  silence();
}

void MidiFile::pause() {
  state_ = MidiState::PAUSED;
  silence();
}

void MidiFile::tick() {
  if (state_ == MidiState::ACTIVE && std::ranges::none_of(singers_, &MidiTrack::isPerforming)) stop();
  updateCurrentTime(now().stuff);
  updateVoices();
}

void MidiFile::updateCurrentTime(std::int64_t sample) {
  std::int64_t passed = sample - lastUpdatedTime_.stuff;
  lastUpdatedTime_ = {sample};
  if (state_ != MidiState::ACTIVE) {
    soundStartTime_.stuff += passed;
    return;
  }
  if (fade_speed_ != 0) {
    fade_ += fade_speed_ * static_cast<float>(passed) / clockRate;
    if ((fade_speed_ > 0) == (fadeTarget_ <= fade_)) {
      fade_ = fadeTarget_;
      fade_speed_ = 0;
    }
  }
  if (passed > longestFrame) {
    soundStartTime_.stuff += passed;
    passed = 0;
  }

  currentTime_ = songTimeAt(sample);
  if (loopEnd_ > currentTime_) currentLoopEnd_ = loopEnd_;
  if (currentTime_ > currentLoopEnd_) {
    jump(currentLoopEnd_, loopStart_, passed);
  } else {
    for (const auto& [from, to] : skipPoints_) {
      if (currentTime_ >= from && currentTime_ < to) jump(from, to, passed);
    }
  }
  oldTick();
}

// Goes on elsewhere in the song. What was passed since the last update counts there when it led beyond
// `from`.
void MidiFile::jump(double from, double to, std::int64_t passed) {
  const std::int64_t sample = lastUpdatedTime_.stuff;
  const bool isReached = songTimeAt(sample - passed) <= from;
  if (isReached) {
    currentTime_ = from;
    oldTick();
  }
  // The end of a note that is held may lie in what is left out.
  for (const auto& track : tracks_) {
    auto& heard = track->heard_;
    if (!heard.empty() && heard.back().event.type == MidiEvent::noteOn) {
      heard.push_back({{.time = static_cast<float>(currentTime_)}, heardAt(currentTime_)});
    }
  }
  soundStartTime_.stuff += samples(currentTime_ - to) + (isReached ? 0 : passed);
  seek(to);
  currentTime_ = songTimeAt(sample);
}

void MidiFile::seek(double time) {
  currentTime_ = time;
  for (const auto* tracks : {&tracks_, &singers_}) {
    for (const auto& track : *tracks) {
      const auto& events = track->events();
      track->currentLocation_ = std::ranges::lower_bound(events, time, {}, &MidiEvent::time) - events.begin();
    }
  }
}

// Hands on what the song has reached by now.
void MidiFile::oldTick() {
  for (const auto* tracks : {&tracks_, &singers_}) {
    for (const auto& track : *tracks) advance(*track);
  }
}

void MidiFile::advance(MidiTrack& track) {
  auto& heard = track.heard_;
  const double time = engine().audio().time();
  while (heard.size() > 1 && heard[1].since <= time) heard.erase(heard.begin());

  const auto& events = track.events();
  for (std::size_t& next = track.currentLocation_; next < events.size() && events[next].time <= currentTime_;
       ++next) {
    heard.push_back({events[next], heardAt(events[next].time)});
    if (track.singer) sing(track, events[next]);
  }
}

void MidiFile::setPlayRate(double rate) {
  if (!(rate > 0)) return;  // no song stands still or runs backward
  updateCombinedTempo(midiTempo_, rate);
  setPitch(pitch_);
}

// The song stays where it was at its last update.
void MidiFile::updateCombinedTempo(double tempo, double rate) {
  const double combined = tempo / rate;
  soundStartTime_.stuff +=
      truncateTo<std::int64_t>((1 - combined / combinedTempo_) *
                               static_cast<double>(soundStartTime_.timeDifference(lastUpdatedTime_)));
  combinedTempo_ = combined;
  rate_ = rate;
}

}  // namespace quav
