#include "media/stage/singer.h"

#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/template.h"

namespace quav {
namespace {

constexpr Color awake{1, 1, 1, 1}, dimmed{0.82f, 0.8f, 0.96f, 1};

}  // namespace

void Singer::describe(TypeBuilder<Singer>& type) {
  type.base<Component>();
  type.fields<&Singer::monster_, &Singer::surprise_, &Singer::notes_>();
  type.operation("Touch", &Singer::touch);
}

void Singer::OnCreated() {
  if (!monster_) return;
  auto& part = object().require<MidiTrackInstance>();
  if (monster_->NoteConfig) part.NoteConfig = *monster_->NoteConfig;
  if (monster_->AnimConfig) part.AnimConfig = *monster_->AnimConfig;
  object().require<SyncMidiAnim>().DefaultAnimData = monster_->DefaultAnimation;
  object().require<AnimRenderer2D>().SetAnimData(monster_->DefaultAnimation);
}

void Singer::OnStarted() {
  object().require<AnimRenderer2D>().OnAfterAnimChange.subscribe(this, &Singer::sing);
}

void Singer::touch() {
  asleep_ = !asleep_;
  object().require<MidiTrackInstance>().setMuted(asleep_);
  auto& dance = object().require<SyncMidiAnim>();
  dance.DefaultAnimData = asleep_ ? monster_->SleepAnimation : monster_->DefaultAnimation;
  dance.setEnabled(false);

  auto& renderer = object().require<AnimRenderer2D>();
  surprised_ = AnimController2D::Create();
  renderer.SetAnimData(surprise_, AnimRenderer2D::DEFAULT_START_TIME, surprised_);
  surprised_->TimeScale = static_cast<float>(dance.BPMtimeScale());
}

void Singer::OnFrame() {
  if (!surprised_ || !surprised_->IsAnimationDone()) return;
  surprised_.reset();
  object().require<AnimRenderer2D>().setTintColor(asleep_ ? dimmed : awake);
  auto& dance = object().require<SyncMidiAnim>();
  dance.setEnabled(true);
  dance.RefreshAnimation(dance.DefaultAnimData);
}

void Singer::sing(AnimRenderer2D&, const std::shared_ptr<AnimData2D>&,
                  const std::shared_ptr<AnimData2D>& animation) {
  const bool isSilent = !animation || animation == monster_->DefaultAnimation ||
                        animation == monster_->SleepAnimation || animation == surprise_;
  if (!notes_ || isSilent) return;
  ++notes_->seed;  // each takes another way
  notes_->play();
}

}  // namespace quav
