/*
 * Looks after the tracks, sample banks and voices of a MidiFile. A voice is a scene object with an
 * AudioSource: createNote() takes one from notePool_ or builds it and puts it in a track's note_,
 * and deleteNote() sends it back. Volume is a product of factors from the file, the track, the
 * note and the bank, so a setter stores its factor and applies the product again to the voices in
 * use. Tracks and banks are known by index, so a released duplicate or bank leaves a marked slot
 * to be reused.
 */
#include <algorithm>

#include "base/numbers.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "views/midi/midi_file.h"

namespace quav {

void MidiFile::deleteActive() {
  // Comes first, while the tracks still exist, so that their voices return to the pool. It leaves
  // the state at STOPPED, which is replaced below.
  stop();
  instrument_.clear();
  tracks_.clear();
  state_ = MidiState::DISABLED;
}

// --- tracks

int MidiFile::findTrack(std::string_view name) const {
  const auto found = std::ranges::find(tracks_, name, [](const auto& track) { return track->name(); });
  return found == tracks_.end() ? -1 : static_cast<int>(found - tracks_.begin());
}

int MidiFile::findTrack(const MidiTrack& track) const {
  const auto found = std::ranges::find(tracks_, &track, &std::shared_ptr<MidiTrack>::get);
  return found == tracks_.end() ? -1 : static_cast<int>(found - tracks_.begin());
}

int MidiFile::duplicateTrack(const MidiTrack& track) {
  // Fills the slot of a released duplicate if there is one; otherwise the list grows at its end.
  // Either way the other tracks keep their indices.
  auto slot = std::ranges::find(tracks_, MidiState::DELETED, [](const auto& one) { return one->status(); });
  if (slot == tracks_.end()) slot = tracks_.insert(slot, nullptr);
  *slot = track.cloneTrack();
  (*slot)->isDuplicate_ = true;
  return (*slot)->trackindex_ = static_cast<int>(slot - tracks_.begin());
}

// A track of the song itself stays to be found by its name.
void MidiFile::releaseTrack(MidiTrack& track) {
  deleteNotes(track);
  track.trackindex_ = -1;
  track.instrumentBank_ = -1;
  track.obj_ = nullptr;
  track.status_ = track.isDuplicate_ ? MidiState::DELETED : MidiState::DISABLED;
}

void MidiFile::seekTrack(MidiTrack& track) {
  const auto& events = track.events();
  const auto next = std::ranges::lower_bound(events, currentTime_, {}, &MidiEvent::time);
  track.currentLocation_ = 0;
  if (next == events.begin()) return;
  track.currentEvent_ = &*std::prev(next);
  // Steps back to the last event already passed, so that oldTick() hands it on again. With events
  // at 0, 2 and 4 and the song at 3, the one at 2 comes next, and a note that began there can
  // still be heard.
  track.currentLocation_ = next - events.begin() - 1;
}

// Muting sets the voices to volume 0 without ending them, so they can come back in the middle of a
// note. Unmuting also starts a stopped song, from the default position of play().
void MidiFile::muteTrack(MidiTrack& track, bool muted) {
  track.muted_ = muted;
  applyVolume(track);
  if (!muted && state_ == MidiState::STOPPED) play();
}

void MidiFile::setTrackVolume(MidiTrack& track, float volume) {
  track.volume_ = volume;
  applyVolume(track);
}

void MidiFile::setTrackPitch(MidiTrack& track, float pitch) {
  track.pitch_ = pitch;
  applyPitch(track);
}

void MidiFile::stopTracks() {
  for (const auto& track : tracks_) deleteNotes(*track);
}

// Unlike deleteNotes(), this destroys the voices and returns none to the pool.
void MidiFile::stopTrackSounds(MidiTrack& track) {
  for (MidiActiveNote& note : track.note_) {
    if (note.handle) note.handle->stop();
    if (note.obj) note.obj->destroy();  // nobody else knows it
  }
  track.note_.clear();
}

// --- loudness and pitch

void MidiFile::setVolume(float volume) {
  volume_ = volume;
  for (const auto& track : tracks_) applyVolume(*track);
}

void MidiFile::setPitch(float pitch) {
  pitch_ = pitch;
  for (const auto& track : tracks_) applyPitch(*track);
}

void MidiFile::setFade(float target, float speed) {
  fadeTarget_ = target;
  // The speed is given without a sign, as change per second: from 1 to 0 at 0.5 takes two seconds
  // of playing.
  fade_speed_ = target < fade_ ? -speed : speed;
}

void MidiFile::setVolumeScale(float scale) {
  volumeScale_ = scale;
  for (const auto& track : tracks_) {
    for (MidiActiveNote& note : track->note_) {
      if (note.handle) note.handle->minDistance = scale;
    }
  }
}

float MidiFile::volumeOf(const MidiTrack& track, const MidiActiveNote& note) const {
  const float bank = track.instrumentBank_ < 0 ? 1 : instrument_[track.instrumentBank_].vol;
  // A track at 0.5, a note at 0.8 and a fade of 0.5, with the rest at 1, give 0.2.
  return track.muted_ ? 0 : track.volume_ * note.vol * volume_ * fade_ * bank;
}

void MidiFile::applyVolume(MidiTrack& track) {
  for (MidiActiveNote& note : track.note_) {
    if (note.handle) note.handle->volume = volumeOf(track, note);
  }
}

void MidiFile::applyPitch(MidiTrack& track) {
  for (MidiActiveNote& note : track.note_) {
    if (note.handle) note.handle->pitch = static_cast<float>(rate_) * pitch_ * track.pitch_ * note.pitch;
  }
}

// --- sample banks

int MidiFile::findInstrument(std::string_view name) const {
  const auto found = std::ranges::find_if(
      instrument_, [&](const MidiSampleBank& bank) { return !bank.deleted && bank.name == name; });
  return found == instrument_.end() ? -1 : static_cast<int>(found - instrument_.begin());
}

void MidiFile::allocateNewInstrumentBank(int track, std::string_view trackName) {
  // An emptied bank is used again before the list grows. Growing may move the banks, so a
  // reference from instrument() must not be kept across this call.
  auto slot = std::ranges::find(instrument_, true, &MidiSampleBank::deleted);
  if (slot == instrument_.end()) slot = instrument_.emplace(slot);
  *slot = {};
  slot->name = trackName;
  tracks_.at(track)->instrumentBank_ = static_cast<int>(slot - instrument_.begin());
}

void MidiFile::loadInstrument(const MidiTrack& track, int note, std::shared_ptr<AudioClip> clip) {
  auto& samples = instrument(track.instrumentBank_).sample;
  if (note >= 0 && note < static_cast<int>(samples.size())) samples[note] = std::move(clip);
}

void MidiFile::addInstrumentReference(int index) {
  if (index >= 0) ++instrument(index).refCount;
}

void MidiFile::removeInstrumentReference(int index) {
  if (index < 0 || --instrument(index).refCount > 0) return;
  // The last reference lets go of the clips, but the slot stays, since erasing it would shift the
  // indices that tracks hold.
  instrument(index) = {};
  instrument(index).deleted = true;
}

// --- voices

MidiActiveNote& MidiFile::createNote(MidiTrack& track) {
  // A pooled voice whose AudioSource is gone can't be used again.
  std::erase_if(notePool_, [](const MidiActiveNote& note) { return !note.handle; });
  const auto idle = std::ranges::find(notePool_, false, &MidiActiveNote::isPlaying);
  MidiActiveNote note;
  if (idle != notePool_.end()) {
    note = {.obj = idle->obj, .handle = idle->handle};
    notePool_.erase(idle);
  } else {
    note.obj = scene().create("MidiActiveNote", &object());
    note.handle = note.obj->add<AudioSource>();
    note.handle->maxDistance = 500;
    note.handle->ignoreListenerVolume = true;
    note.handle->spatialBlend = 1;
  }
  note.handle->minDistance = volumeScale_;
  // Under the singer's object the voice moves with it; a track without one sounds from this
  // component's object.
  note.obj->setParent(track.obj_ ? track.obj_.get() : &object(), Keep::localPlace);
  note.obj->transform().setPosition(Vec3(0));
  note.obj->setActive(true);
  return track.note_.emplace_back(note);
}

void MidiFile::generateNote(MidiTrack& track, std::shared_ptr<AudioClip> clip, float volume, float pitch,
                            double when) {
  if (!clip) return;
  const double missed = engine().audio().time() - when;
  // A note 0.1 seconds late, at pitch 1 and 44100 samples a second, starts at sample 4410. For one
  // still to come, missed is negative and counts as 0.
  const double firstSample = std::max(0.0, missed) * pitch * clip->sampleRate();
  if (firstSample >= static_cast<double>(clip->sampleCount())) return;

  MidiActiveNote& note = createNote(track);
  note.pitch = pitch;
  note.vol = volume;
  note.handle->volume = volumeOf(track, note);
  note.handle->pitch = pitch_ * pitch;
  note.handle->clip = std::move(clip);
  note.handle->setSamplePosition(static_cast<std::size_t>(firstSample));
  note.handle->startAt(when);
}

void MidiFile::generateNote(MidiTrack& track, std::shared_ptr<AudioClip> clip, float volume, float pitch) {
  generateNote(track, std::move(clip), volume, pitch, engine().audio().time());
}

void MidiFile::playSound(int track, int note, float volume, float pitch) {
  MidiTrack& singer = *tracks_.at(track);
  if (singer.instrumentBank_ >= 0)
    generateNote(singer, instrument(singer.instrumentBank_).sample.at(note), volume, pitch);
}

// Gives the index before, so that who walks through the voices goes on with the next.
int MidiFile::deleteNote(MidiTrack& track, int index) {
  const MidiActiveNote note = track.note_[index];
  track.note_.erase(track.note_.begin() + index);
  if (note.handle) {  // else it went with its singer
    note.handle->stop();
    note.handle->clip = nullptr;
    // Taken away from the singer, so that the pooled voice does not go when the singer's object is
    // destroyed.
    note.obj->setParent(&object(), Keep::localPlace);
    note.obj->setActive(false);
    notePool_.push_back(note);
  }
  return index - 1;
}

void MidiFile::deleteNotes(MidiTrack& track) {
  while (!track.note_.empty()) deleteNote(track, static_cast<int>(track.note_.size()) - 1);
}

}  // namespace quav
