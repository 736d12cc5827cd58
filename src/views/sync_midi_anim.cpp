#include "views/sync_midi_anim.h"

#include <cmath>

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "views/midi/midi_manager.h"

namespace quav {
namespace {

constexpr float allowedDrift = 0.05f;  // seconds

}  // namespace

void SyncMidiAnim::describe(TypeBuilder<SyncMidiAnim>& type) {
  type.base<Component>();
  type.fields<&SyncMidiAnim::trackinstance, &SyncMidiAnim::DefaultAnimData>();
}

void SyncMidiAnim::OnStarted() {
  const auto manager = MidiManager::Instance();
  manager->OnLoad().subscribe(this, &SyncMidiAnim::Instance_OnLoad);
  manager->OnUnload().subscribe(this, &SyncMidiAnim::Instance_OnUnload);
  animrenderer_ = object().get<AnimRenderer2D>();
  if (manager->IsLoaded()) Instance_OnLoad();
}

void SyncMidiAnim::OnDestroyed() {
  if (!MidiManager::Exists()) return;
  MidiManager::Instance()->OnLoad().unsubscribe(this, &SyncMidiAnim::Instance_OnLoad);
  MidiManager::Instance()->OnUnload().unsubscribe(this, &SyncMidiAnim::Instance_OnUnload);
}

void SyncMidiAnim::Instance_OnLoad() {
  animrenderer_ = object().get<AnimRenderer2D>();
  if (!trackinstance) trackinstance = object().get<MidiTrackInstance>();
  ComputeBpmStuff(animrenderer_ ? animrenderer_->AnimData().get() : nullptr);
}

void SyncMidiAnim::ComputeBpmStuff(const AnimData2D* animation) {
  BPMtimeScale_ = 1;
  if (!animation || !MidiManager::Exists() || !MidiManager::Instance()->Midi()) return;
  const auto authored = animation->Properties.find("BPM");
  if (authored == animation->Properties.end()) return;
  const double tempo = readNumber<double>(authored->second).value_or(0);
  if (tempo > 0) BPMtimeScale_ = MidiManager::Instance()->Midi()->BPM() / tempo;
}

SyncMidiAnim::Gesture SyncMidiAnim::currentGesture() const {
  const auto track = trackinstance ? trackinstance->animtrack() : nullptr;
  if (!track || !track->currentEvent()) return {};
  const MidiFile& song = *MidiManager::Instance()->Midi();
  const auto sinceHeard = [&](const MidiEvent& event) {
    return song.MidiCombinedTempo() * (song.currentTime() - event.time) - MidiFile::MIDI_DELAY;
  };
  // The song is half a second ahead of what is heard, which may be several notes.
  const MidiEvent* event = track->currentEvent();
  while (event != &track->events().front() && sinceHeard(*event) < 0) --event;
  return {event, sinceHeard(*event)};
}

std::shared_ptr<AnimData2D> SyncMidiAnim::animationOf(const MidiEvent* event) const {
  if (!event || event->type != MidiEvent::noteOn || !trackinstance->AnimConfig) return nullptr;
  for (const MidiAnimConfig& gesture : trackinstance->AnimConfig->anims) {
    if (gesture.note == event->param1) return gesture.anim;
  }
  return nullptr;
}

void SyncMidiAnim::RefreshAnimation(const std::shared_ptr<AnimData2D>& animation) {
  if (!animrenderer_) return;
  const double time = currentGesture().time;
  ComputeBpmStuff(animation.get());
  animrenderer_->SetAnimData(animation, static_cast<float>(time * BPMtimeScale_));
  animrenderer_->setTimeScale(static_cast<float>(BPMtimeScale_));
}

void SyncMidiAnim::OnFrame() {
  if (!animrenderer_ || (!animrenderer_->AnimController() && !firsttime_)) return;
  const auto [event, time] = currentGesture();
  if (!(time >= 0)) return;  // still to be heard

  auto animation = animationOf(event);
  if (animation != animrenderer_->AnimData() || firsttime_) {
    if (!animation) {
      if (!DefaultAnimData || (animrenderer_->AnimData() == DefaultAnimData && !firsttime_)) return;
      animation = DefaultAnimData;
    }
    firsttime_ = false;
    RefreshAnimation(animation);
    return;
  }
  // A note may last longer than a round of its gesture.
  const float due = animrenderer_->AnimController()->TimeInRange(static_cast<float>(time * BPMtimeScale_));
  if (std::abs(animrenderer_->CurrentTime() - due) > allowedDrift) {
    animrenderer_->setTimeScale(static_cast<float>(BPMtimeScale_));
    animrenderer_->setCurrentTime(due);
  }
}

}  // namespace quav
