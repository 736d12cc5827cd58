#include "island/structures/ui_hotel.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/entities/entity_selection_icon.h"
#include "island/entities/ui_entity_touchable.h"
#include "island/entities/ui_monster.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/scene_object_selection.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_script.h"

namespace quav {

void UIHotel::describe(TypeBuilder<UIHotel>& type) {
  type.base<UIStructure>();
  type.fields<&UIHotel::storingContext_, &UIHotel::selectionIconTemplate_>();
  type.operation("BeginStoring", &UIHotel::BeginStoring);
  type.operation("ConfirmStoring", &UIHotel::ConfirmStoring);
  type.operation("CancelStoring", &UIHotel::CancelStoring);
}

std::string UIHotel::GetUpgradeStat() const {
  return levelChange(tuning().getHotelBeds(GameStateManager::Instance().GetCurrentIslandId()));
}

std::shared_ptr<ContextStatic> UIHotel::SelectedContext() const {
  return isStoring_ ? storingContext_ : UIStructure::SelectedContext();
}

// --- storing

void UIHotel::BeginStoring() {
  if (isStoring_ || !grid) return;
  Log::info("Storing...");
  isStoring_ = true;
  CloseActiveMenu();
  if (MenuScript* menu = openMenu("menu_hotel_storing"))
    menu->PopEvent.subscribe(this, &UIHotel::leaveStoring);
  HudPort::current().QueueContext(SelectedContext());
  HudPort::current().showStoring(true);
  grid->ObjectSelectionForwarding.subscribe(this, &UIHotel::tapped);
  markMonsters();
  if (CameraScroller* camera = CameraScroller::main(scene())) camera->setZoom(camera->maxZoom);
}

void UIHotel::markMonsters() {
  for (UIMonster* view : grid->all<UIMonster>()) {
    if (!view->monster() || view->monster()->isBusy()) continue;
    auto& mark = selectionIconTemplate_->copy(scene(), &view->WorldHUDRoot()).require<EntitySelectionIcon>();
    mark.Init(*view);
    marks_[*view] = mark;
  }
}

void UIHotel::tapped(SceneObject* picked) {
  const Ref<UIMonster> view = dynamic_cast<UIMonster*>(SceneObjectSelection::viewOf(picked));
  const auto mark = marks_.find(view);
  if (!view || mark == marks_.end()) return;
  Log::info("Selecting: {}", view->EntityName());
  const bool isNew = std::erase(selectedEntities_, view) == 0;
  if (isNew) selectedEntities_.push_back(view);
  if (mark->second) mark->second->SetSelected(isNew);
  if (auto* touchable = view->object().getInChildren<UIEntityTouchable>()) touchable->Poke();
  OnEntitySelectionUpdated();
}

void UIHotel::ConfirmStoring() {
  if (!isStoring_) return;
  std::vector<UIGameEntity*> guests;
  for (const Ref<UIMonster>& view : selectedEntities_) {
    if (view) guests.push_back(view.get());
  }
  grid->StoreGameEntity(guests);
  CancelStoring();
}

void UIHotel::CancelStoring() {
  if (!isStoring_) return;
  leaveStoring();
  HudPort::current().QueueContext(SelectedContext());
  DisplayMenu();
}

void UIHotel::leaveStoring() {
  if (!std::exchange(isStoring_, false)) return;
  Log::info("End storing.");
  if (grid) grid->ObjectSelectionForwarding.unsubscribeAll(this);
  for (const auto& [view, mark] : std::exchange(marks_, {})) {
    if (mark) mark->object().destroy();
  }
  selectedEntities_.clear();
  HudPort::current().showStoring(false);
  CloseActiveMenu();
}

void UIHotel::Deselect() {
  leaveStoring();
  UIStructure::Deselect();
}

void UIHotel::OnDestroyed() {
  leaveStoring();
  UIStructure::OnDestroyed();
}

// --- who leaves it

void UIHotel::ReturnAfterPlacement() {
  grid->ObjectPlacementSuccessful.subscribe(this, [this](Grid& island, UIGameEntity*, bool) {
    island.ObjectPlacementSuccessful.unsubscribeAll(this);
    island.AttemptSelectEntity(this, true);
  });
}

}  // namespace quav
