/*
 * Puts songs into one player, made at the first load and kept for later ones, and ties it to those
 * who take part. When a singer comes, goes or is muted, the loop, the gaps in it and the loudness
 * of the sample banks are worked out anew from who performs now. The song is stopped when the last
 * singer leaves, and the next unmuted one sets it going again.
 */
#include "media/midi/midi_manager.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
#include "foundation/log/output.h"
#include "media/midi/midi_track_config.h"

namespace quav {
namespace {

constexpr const char *noMusic = "no music", *musicVolume = "music volume";  // preferences

}  // namespace

// --- the song

void MidiManager::Load(const BytesAsset& asset, double startTime, bool autoPlay) {
  Unload();
  if (!midi_) midi_ = object().add<MidiFile>();
  midi_->readMidi(asset);
  midi_->setVolume(Volume());
  if (autoPlay) {
    midi_->play(startTime);
    midi_->tick();
  } else {
    // A paused song, unlike a stopped one, is not started by muteTrack when a singer joins.
    midi_->pause();
  }
  // Set before the event is raised, so that a listener can already call Play.
  isLoaded_ = true;
  onLoad_();
}

void MidiManager::Unload() {
  if (!midi_ || !isLoaded_) return;
  // Listeners are told while the song is still there.
  onUnload_();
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

bool MidiManager::IsMuted() {
  return Engine::current().platform().preferences().get(noMusic, false).boolean();
}

float MidiManager::Volume() {
  if (IsMuted()) return 0;
  const Value volume = Engine::current().platform().preferences().get(musicVolume, 1.0);
  return std::clamp(static_cast<float>(volume.number()), 0.0f, 1.0f);
}

void MidiManager::SetVolume(float volume) {
  Preferences& preferences = engine().platform().preferences();
  preferences.set(noMusic, volume <= 0);
  // Zero only sets the mute: after 0.7 and then 0, the stored loudness is still 0.7.
  if (volume > 0) preferences.set(musicVolume, static_cast<double>(volume));
  if (midi_) midi_->setVolume(volume);
}

// --- taking part

std::shared_ptr<MidiTrack> MidiManager::AddAudioTrackInstance(SceneObject& singer,
                                                              const MidiNoteTrackConfig& config, bool muted,
                                                              float volume) {
  const int index = midi_ ? midi_->findTrack(config.TrackName) : -1;
  if (index < 0) {
    Output::LogError(MidiSong::MIDI, "{} has nothing to sing: the song has no track {}", singer.name(),
                     config.TrackName);
    return nullptr;
  }
  const auto& others = midi_->singers();
  const auto same = std::ranges::find(others, config.TrackName, &MidiTrack::name);
  // Singers of one track share a bank, filled from the first one's config. It is fetched before
  // join, which can grow the list of singers and so invalidate the iterator.
  auto bank = same == others.end() ? std::make_shared<MidiSampleBank>() : (*same)->bank;
  if (same == others.end()) {
    for (const auto& [clip, note] : config.notes) {
      if (note >= 0 && std::cmp_less(note, bank->sample.size())) bank->sample[note] = clip;
    }
  }
  const auto track = midi_->join(index, singer);
  track->bank = std::move(bank);
  track->volume = volume;
  // The bank has to be in place by now, because updateLoopMarkers writes to the bank of each
  // performing track.
  muteTrack(*track, muted);
  return track;
}

void MidiManager::RemoveTrackInstance(const std::shared_ptr<MidiTrack>& track) {
  if (!midi_ || !track) return;
  midi_->leave(track);
  updateLoopMarkers();
  if (midi_->singers().empty()) midi_->stop();
}

std::shared_ptr<MidiTrack> MidiManager::AddAnimTrackInstance(std::string_view trackName) {
  const int index = midi_ ? midi_->findTrack(trackName) : -1;
  return index > 0 ? midi_->track(index) : nullptr;
}

void MidiManager::muteTrack(MidiTrack& track, bool muted) {
  track.muted = muted;
  if (!midi_) return;
  // Comes first, so that the song below starts from a loop that already counts this singer.
  updateLoopMarkers();
  // Whoever sings late in the song would else keep everybody waiting for the first note.
  if (!muted && midi_->State() == MidiState::STOPPED) midi_->play(midi_->loopStart() - 1);
}

// --- the loop

void MidiManager::updateLoopMarkers() {
  std::vector<const MidiTrack*> performing;
  std::map<MidiSampleBank*, int> singers;
  for (const auto& track : midi_->singers()) {
    if (!track->isPerforming()) continue;
    performing.push_back(track.get());
    ++singers[track->bank.get()];
  }
  // One singer gets 1, five get 0.5 each, and from twenty on it stays at 4/23, so a growing choir
  // gets louder only slowly.
  for (const auto& [bank, count] : singers) bank->vol = 4 / static_cast<float>(std::min(count, 20) + 3);

  // Both begin at the opposite end of the song, so that any performer's loop narrows or widens
  // them. If they are still there afterwards, the whole song is taken.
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
  // Walks from start to end, with sung as the point reached so far. Loops of 0 to 8, 4 to 12 and
  // 20 to 24 take it to 8, then 12; there nobody goes on, so 12 to 20 is skipped, and it ends at
  // 24.
  for (float sung = start; sung < end;) {
    float reach = sung, next = end;
    for (const MidiTrack* track : performing) {
      if (track->loopStart() <= sung)
        reach = std::max(reach, track->loopEnd());
      else
        next = std::min(next, track->loopStart());
    }
    // The assignment to reach also carries the walk over the gap; without it the loop would never
    // end.
    if (reach == sung) midi_->addSkipPoint(sung, reach = next);
    sung = reach;
  }
}

}  // namespace quav
