#include "menus/hatching/insufficient_beds_menu_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_castle.h"
#include "localization/vyk_localization.h"
#include "ui/core/ui_manager.h"

namespace quav {

void InsufficientBedsMenuScript::describe(TypeBuilder<InsufficientBedsMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&InsufficientBedsMenuScript::text_>();
  type.operation("UpgradeCastle", &InsufficientBedsMenuScript::UpgradeCastle);
}

void InsufficientBedsMenuScript::Init() {
  MenuScript::Init();
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  const auto* castle = grid ? dynamic_cast<const UICastle*>(grid->Castle()) : nullptr;
  if (castle && castle->isGrowing())
    text_->setText(VykLocalization::getString(castle->hasGrown() ? "LABEL_BEDS_READY" : "LABEL_BEDS_COMING"));
}

void InsufficientBedsMenuScript::UpgradeCastle() {
  UIManager::Instance()->PopAll();
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  UIGameEntity* castle = grid ? grid->Castle() : nullptr;
  if (!castle || !grid->AttemptSelectEntity(castle)) return;
  if (CameraScroller* camera = CameraScroller::main(scene())) {
    camera->FocusOn(castle->object(), Vec2(0), 0.4f, 1);
  }
}

}  // namespace quav
