#include "island/structures/ui_cave.h"

#include <utility>

#include "engine/scene/template.h"
#include "island/grid/grid.h"
#include "island/overlay/monster_display_widget.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/work_results.h"
#include "ui/core/ui_manager.h"
#include "ui/widgets/followers.h"

namespace quav {

// --- UICave

void UICave::describe(TypeBuilder<UICave>& type) {
  type.base<UIMissionStructure>();
  type.fields<&UICave::caveMonsterDisplayTemplate_>();
}

std::shared_ptr<const Monster> UICave::explorer() const {
  const bool isExplored = isOnMission() && !isGrowing();
  const auto mission = isExplored ? resultsCaveCollect(*structure()) : std::nullopt;
  return mission ? std::dynamic_pointer_cast<const Monster>(mission->worldEntity) : nullptr;
}

void UICave::InitOnGrid(GridObject& place) {
  UIMissionStructure::InitOnGrid(place);
  grid->UIGameEntityCreated.unsubscribeAll(this);
  grid->UIGameEntityCreated.subscribe(this, [this](UIGameEntity&) { updatePlaceholder(); });
}

// The monster's view may come later than this one, and never while it is in storage. While all views are made
// anew, the old cave hears of them as well.
void UICave::updatePlaceholder() {
  if (grid->view(InstanceId()) != this) return;
  const auto away = explorer();
  if (placeholder_ && !away) std::exchange(placeholder_, nullptr)->Dismiss();
  UIGameEntity* view = away ? grid->view(away->instanceId) : nullptr;
  if (!view || view->ActivePlaceholder || !view->GridObj() || !placeholderTemplate) return;
  placeholder_ = placeholderTemplate->copy(scene(), view->object().parent()).require<UICavePlaceholder>();
  placeholder_->Init(*view, *this);
}

void UICave::UpdateCraftingProgress() {
  UIMissionStructure::UpdateCraftingProgress();
  updatePlaceholder();
  if (finished(0)) hideExplorer();
}

// --- who is away

void UICave::DisplayMenu() {
  if (!isOnMission()) return UIMissionStructure::DisplayMenu();
  if (!caveMonsterDisplay_) caveMonsterDisplay_ = showExplorer(*this);
}

MonsterDisplayWidget* UICave::showExplorer(const UIGameEntity& view) const {
  const auto away = explorer();
  if (!away || !caveMonsterDisplayTemplate_) return nullptr;
  return MonsterDisplayWidget::show(*caveMonsterDisplayTemplate_, view, *away);
}

void UICave::hideExplorer() {
  if (caveMonsterDisplay_) std::exchange(caveMonsterDisplay_, nullptr)->Hide();
}

void UICave::Deselect() {
  UIMissionStructure::Deselect();
  hideExplorer();
}

// --- UICavePlaceholder

void UICavePlaceholder::Init(UIGameEntity& replaced, UICave& cave) {
  constexpr float drawnFor = 2;  // cells
  sourceCave_ = cave;
  staticData = replaced.staticData;
  UIPlaceholder::Init(replaced);
  VisualExtraScale = Vec2(static_cast<float>(width()) / drawnFor);
  UpdateAnimScale();
  replaced.OnReplacedWithPlaceholder(object());
}

void UICavePlaceholder::Tick() {
  UIPlaceholder::Tick();
  if (sourceCave_ && sourceCave_->finished(0)) DestroyProgressBar();
}

void UICavePlaceholder::Select() {
  // The bar tells the time once it hears of the selection.
  if (sourceCave_ && !sourceCave_->finished(0)) CreateProgressBar(ProgressBarOffset(), sourceCave_.get());
  UIGameEntity::Select();
  if (sourceCave_ && !caveMonsterDisplay_) caveMonsterDisplay_ = sourceCave_->showExplorer(*this);
  if (const auto* focus = object().get<UIFocusEntity>()) focus->Focus(object());
}

void UICavePlaceholder::Deselect() {
  UIGameEntity::Deselect();
  DestroyProgressBar();
  if (caveMonsterDisplay_) std::exchange(caveMonsterDisplay_, nullptr)->Hide();
}

void UICavePlaceholder::ConfirmSpeedUp() {
  if (sourceCave_) sourceCave_->ConfirmSpeedUp();
}

}  // namespace quav
