#include "views/midi/midi_manager.h"

#include <algorithm>

#include "foundation/log/output.h"
#include "views/midi/midi_track_config.h"

namespace quav {

// --- the song

void MidiManager::Load(const BytesAsset& asset, double startTime, bool autoPlay) {
  Unload();
  if (!midi_) midi_ = object().add<MidiFile>();
  midi_->readMidi(asset);
  for (int i = 0; i < midi_->tracks(); ++i) midi_->track(i)->setDisabled();
  if (autoPlay) {
    midi_->play(startTime);
    midi_->tick();
  } else {
    midi_->pause();
  }
  isLoaded_ = true;
  onLoad_();
}

void MidiManager::Unload() {
  if (!midi_ || !isLoaded_) return;
  onUnload_();
  activeTracks_.clear();
  midi_->deleteActive();
  isLoaded_ = false;
}

void MidiManager::OnDestroyed() {
  Unload();
  SingletonBehaviour::OnDestroyed();
}

void MidiManager::Play() {
  if (!midi_ || !isLoaded_) {
    return Output::LogError(MidiSong::MIDI, "ERROR: Attempting to start a non-existant midi.");
  }
  midi_->play(midi_->loopStart() - 1);
}

void MidiManager::Stop() {
  if (!midi_ || !isLoaded_) {
    return Output::LogError(MidiSong::MIDI, "ERROR: Attempting to stop a non-existant midi.");
  }
  midi_->pause();
}

void MidiManager::SetVolumeScale(float scale) {
  if (midi_) midi_->setVolumeScale(scale);
}

void MidiManager::SetVolume(float volume) {
  if (midi_) midi_->setVolume(volume);
}

// --- taking part

std::shared_ptr<MidiTrack> MidiManager::activateTrack(std::string_view name, SceneObject& obj, bool isMuted,
                                                      float volume) {
  int index = midi_ ? midi_->findTrack(name) : -1;
  if (index < 0) {
    Output::LogError(MidiSong::MIDI, "{} has nothing to sing: the song has no track {}", obj.name(), name);
    return nullptr;
  }
  if (midi_->track(index)->status() == MidiState::ACTIVE) index = midi_->duplicateTrack(*midi_->track(index));
  const auto track = midi_->track(index);
  track->instrumentBank_ = -1;
  track->trackindex_ = index;
  track->volume_ = volume;
  track->muted_ = isMuted;
  track->obj_ = obj;
  track->setActive();
  activeTracks_.push_back({obj, index, track});
  return track;
}

std::shared_ptr<MidiTrack> MidiManager::AddAudioTrackInstance(SceneObject& singer,
                                                              const MidiNoteTrackConfig& config, bool muted,
                                                              float volume) {
  const auto track = activateTrack(config.TrackName, singer, muted, volume);
  if (!track) return nullptr;
  track->instrumentBank_ = midi_->findInstrument(track->name());
  if (track->instrumentBank_ < 0) {
    midi_->allocateNewInstrumentBank(track->trackindex_, track->name());
    for (const MidiNoteConfig& note : config.notes) midi_->loadInstrument(*track, note.note, note.instrument);
  }
  midi_->addInstrumentReference(track->instrumentBank_);
  updateLoopMarkers();

  const auto performing = performingTracks();
  if (midi_->State() == MidiState::STOPPED && performing.size() == 1)
    playFrom(performing.back()->loopStart());
  else if (midi_->State() == MidiState::ACTIVE)
    midi_->seekTrack(*track);
  return track;
}

void MidiManager::RemoveTrackInstance(const std::shared_ptr<MidiTrack>& track) {
  if (!midi_) return;
  if (track) {
    midi_->removeInstrumentReference(track->instrumentBank_);
    midi_->releaseTrack(*track);
    const auto found = std::ranges::find(activeTracks_, track, &MidiTrackInfo::track);
    if (found != activeTracks_.end()) activeTracks_.erase(found);
  }
  updateLoopMarkers();
  if (activeTracks_.empty()) midi_->stop();
}

std::shared_ptr<MidiTrack> MidiManager::AddAnimTrackInstance(std::string_view trackName) {
  const int index = midi_ ? midi_->findTrack(trackName) : -1;
  return index > 0 ? midi_->track(index) : nullptr;
}

void MidiManager::muteTrack(const std::shared_ptr<MidiTrack>& track, bool muted) {
  if (!track || !midi_) return;
  const bool wasStopped = midi_->State() == MidiState::STOPPED;
  midi_->muteTrack(*track, muted);
  updateLoopMarkers();
  // Who sings late in the song would keep everybody waiting for the first note.
  if (wasStopped && !muted) playFrom(midi_->loopStart());
}

void MidiManager::volumeTrack(const std::shared_ptr<MidiTrack>& track, float volume) {
  if (track && midi_) midi_->setTrackVolume(*track, volume);
}

void MidiManager::playFrom(float loopStart) {
  midi_->stop();
  midi_->play(loopStart - 1);
}

// --- the loop

std::vector<const MidiTrack*> MidiManager::performingTracks() const {
  std::vector<const MidiTrack*> performing;
  for (const MidiTrackInfo& info : activeTracks_) {
    if (info.track->isPerforming()) performing.push_back(info.track.get());
  }
  return performing;
}

void MidiManager::updateBankVolumes(const std::vector<const MidiTrack*>& performing) {
  for (int i = 0; i < midi_->instrumentCount(); ++i) {
    const auto singers = std::ranges::count(performing, i, &MidiTrack::instrument);
    midi_->instrument(i).vol = 4 / static_cast<float>(std::min<std::ptrdiff_t>(singers, 20) + 3);
  }
}

void MidiManager::updateLoopMarkers() {
  if (!midi_) return;
  const auto performing = performingTracks();
  updateBankVolumes(performing);

  float start = midi_->lastEvent(), end = midi_->firstEvent();
  for (const MidiTrack* track : performing) {
    start = std::min(start, track->loopStart());
    end = std::max(end, track->loopEnd());
  }
  if (start == midi_->lastEvent()) start = midi_->firstEvent();
  if (end == midi_->firstEvent()) end = midi_->lastEvent();
  midi_->setLoopStart(start);
  midi_->setLoopEnd(end);

  midi_->clearSkipPoints();
  for (float sung = start; sung < end;) {
    float reach = sung, next = end;
    for (const MidiTrack* track : performing) {
      if (track->loopStart() <= sung)
        reach = std::max(reach, track->loopEnd());
      else
        next = std::min(next, track->loopStart());
    }
    if (reach == sung) midi_->addSkipPoint(sung, reach = next);
    sung = reach;
  }
}

}  // namespace quav
