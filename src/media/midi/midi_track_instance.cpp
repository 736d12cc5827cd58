#include "media/midi/midi_track_instance.h"

#include "engine/scene/template.h"

namespace quav {

void MidiTrackInstance::describe(TypeBuilder<MidiTrackInstance>& type) {
  type.base<Component>();
  type.fields<&MidiTrackInstance::TrackData>();
}

void MidiTrackInstance::Init() {
  letGo();  // of what an earlier call took up
  if (!TrackData) TrackData = object().get<MidiTrackData>();
  manager_ = MidiManager::Instance();
  if (TrackData) {
    NoteConfig = TrackData->NoteConfig;
    AnimConfig = TrackData->AnimConfig;
  }
  if (!manager_ || !NoteConfig || NoteConfig->TrackName.empty() || !AnimConfig) return;
  manager_->OnLoad().subscribe(this, &MidiTrackInstance::join);
  manager_->OnUnload().subscribe(this, &MidiTrackInstance::letGo);
  if (manager_->IsLoaded()) join();
}

void MidiTrackInstance::join() {
  audiotrack_ = manager_->AddAudioTrackInstance(place ? *place : object(), *NoteConfig, isMuted_, volume_);
  setMuted(isMuted_);
}

void MidiTrackInstance::setMuted(bool muted) {
  isMuted_ = muted;
  if (!manager_ || !manager_->IsLoaded()) return;
  if (audiotrack_) manager_->muteTrack(*audiotrack_, muted);
  if (muted) {
    animtrack_ = nullptr;
  } else if (!animtrack_ && AnimConfig) {
    animtrack_ = manager_->AddAnimTrackInstance(AnimConfig->TrackName);
  }
}

void MidiTrackInstance::setVolume(float volume) {
  volume_ = volume;
  if (audiotrack_) audiotrack_->volume = volume;
}

double MidiTrackInstance::singAlone(int bars) {
  if (!audiotrack_ || !manager_->Midi()) return 0;
  return manager_->Midi()->playSolo(audiotrack_, 4 * static_cast<float>(bars));
}

void MidiTrackInstance::letGo() {
  if (manager_) {
    if (audiotrack_) manager_->RemoveTrackInstance(audiotrack_);
    manager_->OnLoad().unsubscribe(this, &MidiTrackInstance::join);
    manager_->OnUnload().unsubscribe(this, &MidiTrackInstance::letGo);
  }
  audiotrack_ = animtrack_ = nullptr;
}

void MidiTrackInstance::OnDestroyed() { letGo(); }

}  // namespace quav
