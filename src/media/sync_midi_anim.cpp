#include "media/sync_midi_anim.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "media/midi/midi_manager.h"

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
  // Notes that follow each other leave a moment between them. Nobody rests in it.
  constexpr double shortestRest = 0.05;

  const auto track = trackinstance ? trackinstance->animtrack() : nullptr;
  const double now = engine().audio().time();
  const MidiTrack::Heard* heard = track ? track->heardAt(now) : nullptr;
  if (!heard) return {};
  if (heard->event.type == MidiEvent::noteOff) heard = track->heardAt(now + shortestRest);
  const double time = std::max(0.0, now - heard->since);
  if (heard->event.type == MidiEvent::noteOff || !trackinstance->AnimConfig) return {nullptr, time};
  const auto& gestures = trackinstance->AnimConfig->anims;
  const auto gesture = std::ranges::find(gestures, heard->event.param1, &MidiAnimConfig::note);
  return {gesture == gestures.end() ? nullptr : gesture->anim, time};
}

void SyncMidiAnim::RefreshAnimation(const std::shared_ptr<AnimData2D>& animation) {
  if (!animrenderer_) return;
  const double time = currentGesture().time;
  ComputeBpmStuff(animation.get());
  animrenderer_->SetAnimData(animation, static_cast<float>(time * BPMtimeScale_));
  animrenderer_->setTimeScale(static_cast<float>(BPMtimeScale_));
}

void SyncMidiAnim::Rest(const std::shared_ptr<AnimData2D>& animation) {
  DefaultAnimData = animation;
  firsttime_ = false;
  object().require<AnimRenderer2D>().SetAnimData(animation, AnimRenderer2D::DEFAULT_START_TIME,
                                                 AnimController2D::Create());
}

void SyncMidiAnim::OnFrame() {
  if (!animrenderer_ || (!animrenderer_->AnimController() && !firsttime_)) return;
  auto [animation, time] = currentGesture();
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
