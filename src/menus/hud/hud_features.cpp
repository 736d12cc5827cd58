#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

#include "base/enum_names.h"
#include "base/error.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_entity_touchable.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_sale_sticker.h"
#include "menus/hud/hud_script.h"
#include "model/rules/roles.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// The view of the one structure that plays this role on the island that is shown, if it is to be seen.
UIGameEntity* viewOf(bool (*plays)(const Entity&)) {
  const Grid* grid = GameStateManager::Instance().grid.get();
  if (!grid) return nullptr;
  for (UIGameEntity* view : grid->all<UIGameEntity>()) {
    if (view->InstanceItem() && plays(*view->InstanceItem()) && view->CanSelect()) return view;
  }
  return nullptr;
}

}  // namespace

SceneObject& HUDScript::featureButton(HudFeature feature) const {
  const std::string name = nameOf(feature);
  if (SceneObject* button = leftMenuBar_->object().child(name)) return *button;
  throw NotFoundError("the HUD has no button " + name);
}

void HUDScript::ShowFeature(HudFeature feature, bool visible) {
  SceneObject& button = featureButton(feature);
  if (button.activeSelf() == visible) return;
  button.setActive(visible);
  repositionMenu_ = true;
}

void HUDScript::FocusOn(HudFeature feature) {
  constexpr std::array<bool (*)(const Entity&), 6> roles{nullptr,       isTeleporter,    isCave,
                                                         isWishingWell, isDeconstructor, isRift};
  const auto plays = roles.at(static_cast<std::size_t>(feature));
  if (const UIGameEntity* view = plays ? viewOf(plays) : nullptr) {
    if (CameraScroller* camera = CameraScroller::main(scene())) camera->lookAt(view->object());
    // The player may look at it already.
    if (auto* touchable = view->object().getInChildren<UIEntityTouchable>()) touchable->Poke();
    return HudButtonPressed();
  }
  if (feature != HudFeature::rift) return;
  // It is on another island.
  const auto manager = UIManager::Instance();
  manager->PopAll();
  if (const auto& grid = GameStateManager::Instance().grid) grid->DeselectEntity();
  openMenu("menu_map");
}

void HUDScript::SetLeftMenuButtonsClickable(bool clickable) {
  Button::setAllUsable(leftMenuBar_->object(), clickable && !isTeaching_);
  if (taughtFeature_) featureButton(*taughtFeature_).require<Button>().setUsable(clickable);
}

void HUDScript::ToggleButtons(bool usable) {
  usable = usable && !isTeaching_;
  for (Button* button : object().allInChildren<Button>()) {
    if (!button->object().isBelow(contextbar_->object())) button->setUsable(usable);
  }
  saleSticker_->allowTouch = usable;
  if (taughtFeature_) featureButton(*taughtFeature_).require<Button>().setUsable(true);
}

}  // namespace quav
