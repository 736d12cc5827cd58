#include "island/overlay/object_progress_bar.h"

#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"
#include "foundation/util/utils.h"
#include "island/entities/ui_game_entity.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/player/entities/structure.h"
#include "model/rules/work.h"

namespace quav {
namespace {

CraftingProgress progressOf(const UIGameEntity& view) {
  const auto* structure = dynamic_cast<const Structure*>(view.InstanceItem().get());
  return structure ? craftingProgress(*structure, GameServerState::Instance().getTime()) : CraftingProgress();
}

std::int64_t elapsedSeconds(const CraftingProgress& progress) {
  return progress.currentStart.elapsedSeconds(GameServerState::Instance().getTime());
}

}  // namespace

void ObjectProgressBar::describe(TypeBuilder<ObjectProgressBar>& type) {
  type.base<Component>();
  type.needs<&ObjectProgressBar::fill_, &ObjectProgressBar::timerLabel_>();
}

void ObjectProgressBar::Init(UIGameEntity& holder, Vec2 offset, SceneObject& root, UIGameEntity& source) {
  constexpr float unitsInTheWorld = 0.01f;
  panel_ = object().require<Panel>();
  target_ = source;
  object().setParent(&root);
  object().transform().setPosition(Vec3(offset, 0));
  object().transform().setScale(Vec3(unitsInTheWorld));
  showSelected(false);

  const CraftingProgress progress = progressOf(source);
  const auto& data = AllData::Instance();
  if (data && progress.currentStart.isValid() && elapsedSeconds(progress) <= 1) {
    AudioManager::PlaySound(data->menuData.SoundProgressBarStarts, AudioManager::SoundContext::ANY);
  }
  holder.onSelectEvent.subscribe(this, [this] { showSelected(true); });
  holder.onDeselectEvent.subscribe(this, [this] { showSelected(false); });
  holder.onTickEvent.subscribe(this, &ObjectProgressBar::UpdateProgress);
  UpdateProgress();
}

void ObjectProgressBar::UpdateProgress() {
  constexpr float least = 0.03f;  // so that one that has just begun is seen
  if (!target_) return;
  const CraftingProgress progress = progressOf(*target_);
  const std::int64_t elapsed = elapsedSeconds(progress), required = progress.currentRequired;
  const float part = required > 0 ? static_cast<float>(elapsed) / static_cast<float>(required) : 0;
  fill_->setValue(least + (1 - least) * part);
  timerLabel_->setText(Utils::FormatTimePXNFormat(std::max<std::int64_t>(required - elapsed, 0)));
}

void ObjectProgressBar::setOrderInLayer(int order) {
  if (panel_->sortingOrder == deselectedOrder_) panel_->sortingOrder = order;
  deselectedOrder_ = order;
}

void ObjectProgressBar::showSelected(bool selected) {
  constexpr int overAllOthers = 9999;
  panel_->sortingOrder = selected ? overAllOthers : deselectedOrder_;
  timerLabel_->object().setActive(selected);
}

void ObjectProgressBar::FadeOut(const std::string& reason) {
  if (!noFadeReasons_.contains(reason)) fadeTo(0);
}

void ObjectProgressBar::fadeTo(float alpha) {
  fade_.kill();
  fade_ = engine().tweens().to(alphaOf(*panel_), alpha, {.duration = 0.35});
}

}  // namespace quav
