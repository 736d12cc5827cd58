/*
 * Turns note events into sounding voices and decides how loud each one is. A singer performs on a
 * track of their own over a part shared with the song, so each has their own place in it and their
 * own list of notes. Events pass through sing, which works out when they are heard, and beginnings
 * go on to generateNote, which starts a voice. The gain set there is worked out again by
 * updateVoices, so that moving, muting, fading and solos also reach notes that already sound.
 */
#include <algorithm>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "media/midi/midi_file.h"

namespace quav {

std::shared_ptr<MidiTrack> MidiFile::join(int track, SceneObject& singer) {
  const auto joined = std::make_shared<MidiTrack>(tracks_.at(track)->part_);
  joined->singer = singer;
  // The note that is being sung has begun before.
  const auto& events = joined->events();
  // With events at 0, 1 and 2 and the song at 1.5 this finds index 2, and the singer begins at
  // index 1.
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

double MidiFile::playSolo(const std::shared_ptr<MidiTrack>& soloist, float quarters) {
  constexpr float bar = 4;
  float start = soloist->loopStart(), most = 0;
  // Stretches begin on whole bars and must end within the loop: a loop from 5 to 40 and 16
  // quarters give 8, 12, 16, 20 and 24. If none fits or none has a note, the solo begins at the
  // loop's start.
  for (float from = std::ceil(start / bar) * bar; from + quarters <= soloist->loopEnd(); from += bar) {
    const auto notes = [&](float end) {
      return static_cast<float>(std::ranges::count_if(soloist->events(), [&](const MidiEvent& event) {
        return event.type == MidiEvent::noteOn && event.time >= from && event.time < end;
      }));
    };
    // Nobody should wait for the first one.
    const float worth = notes(from + quarters) * (notes(from + 1) > 0 ? 2 : 1);
    // Of equals the earliest stays.
    if (worth <= most) continue;
    most = worth;
    start = from;
  }
  // Without this, play would do nothing in a running song.
  pause();
  play(start);
  soloist_ = soloist;
  soloEnd_ = heardAt(start + quarters);
  return soloEnd_ - engine().audio().time();
}

bool MidiFile::waitsForSolo(const MidiTrack& track) const {
  const auto soloist = soloist_.lock();
  // When the soloist's track no longer exists, the lock gives null and nobody waits.
  return soloist && soloist.get() != &track && engine().audio().time() < soloEnd_;
}

void MidiFile::setFade(float target, float speed) {
  fadeTarget_ = target;
  fade_speed_ = target < fade_ ? -speed : speed;
}

void MidiFile::setPitch(float pitch) {
  pitch_ = pitch;
  for (const auto& singer : singers_) setTrackPitch(*singer, singer->pitch);
}

void MidiFile::setTrackPitch(MidiTrack& singer, float pitch) {
  singer.pitch = pitch;
  for (MidiActiveNote& note : singer.note_)
    note.voice.setPitch(static_cast<float>(rate_) * pitch_ * pitch * note.pitch);
}

// --- notes

void MidiFile::playSound(MidiTrack& singer, int note, float volume, float pitch) {
  generateNote(singer, note, volume, pitch, engine().audio().time());
}

void MidiFile::sing(MidiTrack& track, const MidiEvent& event) {
  // Long enough to let a voice go softly into the next note.
  constexpr double release = 0.12;

  const double when = heardAt(event.time);
  if (event.type == MidiEvent::noteOff) {
    // The number of the note is not compared, so the end of one note has to come before the
    // beginning of the next.
    for (MidiActiveNote& note : track.note_) {
      // One that ends already must not be held by the end of the next note.
      if (note.pitch == 1 && !std::exchange(note.isEnding, true)) note.voice.endAt(when + release, release);
    }
    return;
  }
  // A velocity of 100 gives volume 1, and 127 gives 1.27.
  generateNote(track, event.param1, static_cast<float>(event.param2) / 100, 1, when);
}

void MidiFile::generateNote(MidiTrack& track, int note, float volume, float pitch, double when) {
  const auto clip = track.bank ? track.bank->sample.at(note) : nullptr;
  if (!clip) return;
  // Of a note that has begun, the rest is heard.
  const double missed = std::max(0.0, engine().audio().time() - when) * pitch * clip->sampleRate();
  // At 44100 samples a second and pitch 1, a note 0.25 seconds late skips 11025 samples. The
  // negated test also turns away an empty clip and a NaN, which must not reach the cast below.
  if (!(missed < static_cast<double>(clip->sampleCount()))) return;
  // The voice starts even at gain zero, so that a singer unmuted halfway through a note can be
  // heard.
  track.note_.push_back({engine().audio().play({.clip = clip,
                                                .startAt = when,
                                                .gain = gainOf(track) * volume,
                                                .pitch = pitch_ * pitch,
                                                .firstSample = static_cast<std::size_t>(missed)}),
                         volume, pitch});
}

StereoGain MidiFile::gainOf(const MidiTrack& track) const {
  constexpr float farthest = 500;  // beyond it nobody gets quieter
  if (!track.isPerforming() || !track.singer || !track.singer->isActive() || waitsForSolo(track))
    return {0, 0};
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
