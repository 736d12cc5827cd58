#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "media/midi/midi_file.h"

namespace quav {

std::shared_ptr<MidiTrack> MidiFile::join(int track, SceneObject& singer) {
  const auto joined = std::make_shared<MidiTrack>(tracks_.at(track)->part_);
  joined->singer = singer;
  // The note that is being sung has begun before.
  const auto& events = joined->events();
  const auto next = std::ranges::lower_bound(events, currentTime_, {}, &MidiEvent::time);
  joined->currentLocation_ = next - events.begin() - (next == events.begin() ? 0 : 1);
  return singers_.emplace_back(joined);
}

void MidiFile::leave(const std::shared_ptr<MidiTrack>& track) {
  track->stopNotes();
  std::erase(singers_, track);
}

void MidiFile::silence() {
  for (const auto* tracks : {&tracks_, &singers_}) {
    for (const auto& track : *tracks) {
      track->stopNotes();
      track->heard_.clear();
    }
  }
}

void MidiFile::setFade(float target, float speed) {
  fadeTarget_ = target;
  fade_speed_ = target < fade_ ? -speed : speed;
}

// --- notes

void MidiFile::sing(MidiTrack& track, const MidiEvent& event) {
  // Long enough to let a voice go softly into the next note.
  constexpr double release = 0.12;

  const double when = heardAt(event.time);
  if (event.type == MidiEvent::noteOff) {
    for (MidiActiveNote& note : track.note_) {
      // One that ends already must not be held by the end of the next note.
      if (!std::exchange(note.isEnding, true)) note.voice.endAt(when + release, release);
    }
    return;
  }
  const auto clip = track.bank ? track.bank->sample.at(event.param1) : nullptr;
  if (!clip) return;
  // Of a note that has begun, the rest is heard.
  const double missed = std::max(0.0, engine().audio().time() - when) * clip->sampleRate();
  if (missed >= static_cast<double>(clip->sampleCount())) return;
  const float volume = static_cast<float>(event.param2) / 100;
  track.note_.push_back({engine().audio().play({.clip = clip,
                                                .startAt = when,
                                                .gain = gainOf(track) * volume,
                                                .firstSample = static_cast<std::size_t>(missed)}),
                         volume});
}

StereoGain MidiFile::gainOf(const MidiTrack& track) const {
  constexpr float farthest = 500;  // beyond it nobody gets quieter
  if (!track.isPerforming() || !track.singer || !track.singer->isActive()) return {0, 0};
  const Vec3 place = track.singer->transform().worldPosition();
  return engine().audio().gainAt(place, volumeScale_, farthest) *
         (track.volume * volume_ * fade_ * track.bank->vol);
}

void MidiFile::updateVoices() {
  for (const auto& track : singers_) {
    std::erase_if(track->note_, [](const MidiActiveNote& note) { return !note.voice.isPlaying(); });
    const StereoGain gain = gainOf(*track);
    for (MidiActiveNote& note : track->note_) note.voice.setGain(gain * note.vol);
  }
}

}  // namespace quav
