#include "tutorials/tutorial_locks.h"

#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/selection_context_static.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

HUDScript* hud() {
  const auto manager = UIManager::Instance();
  return manager ? manager->hud.get() : nullptr;
}

// Taps on anything else go nowhere. Without a context the island's own rules hold.
void setTouchable(bool touchable, std::shared_ptr<SelectionContextStatic> context) {
  Grid* grid = GameStateManager::Instance().grid.get();
  if (!grid) return;
  grid->gridTouchable = touchable;
  grid->SetSelectionContext(std::move(context));
}

void setCamera(bool followsFingers) {
  const auto manager = UIManager::Instance();
  CameraScroller* camera = manager ? CameraScroller::main(manager->scene()) : nullptr;
  if (camera) camera->followsFingers = followsFingers;
}

// A button that does nothing would only puzzle.
void showClose(MenuScript& menu, bool visible) {
  const MenuColliderPopper* close = menu.object().getInChildren<MenuColliderPopper>(Inactive::include);
  if (close) close->object().setActive(visible);
}

}  // namespace

TutorialLocks::TutorialLocks() { lockAll(); }

TutorialLocks::~TutorialLocks() {
  releaseMenus();
  if (!hud()) return;  // the game that it was for has ended
  setTouchable(true, nullptr);
  setCamera(true);
  hud()->setTeaching(false);
  hud()->contextbar_->AllowAllButtons();
}

void TutorialLocks::lockAll() {
  releaseMenus();
  setTouchable(false, nullptr);
  setCamera(false);
  if (!hud()) return;
  hud()->setTeaching(true);
  hud()->contextbar_->AllowOnly(std::vector<std::string>());
}

void TutorialLocks::releaseMenus() {
  for (const Ref<MenuScript>& menu : std::exchange(kept_, {})) {
    if (!menu) continue;
    menu->allowPop = true;
    showClose(*menu, true);
  }
}

void TutorialLocks::allowTouching(std::span<const EntityStatic* const> things) {
  auto context = std::make_shared<SelectionContextStatic>();
  for (const EntityStatic* thing : things) context->WhiteListEntity.emplace_back(thing);
  context->BlackListAll = things.empty();
  setTouchable(true, std::move(context));
}

void TutorialLocks::allowCrystals() {
  auto context = std::make_shared<SelectionContextStatic>();
  context->WhiteList = {"UIHiddenObject"};
  setTouchable(true, std::move(context));
}

void TutorialLocks::allowPlacing() {
  allowTouching({});
  setCamera(true);
}

void TutorialLocks::keepSelection() { setTouchable(false, nullptr); }
void TutorialLocks::allowLookingAround() { setCamera(true); }

void TutorialLocks::allowButtons(std::vector<std::string> names) {
  if (hud()) hud()->contextbar_->AllowOnly(std::move(names));
}

void TutorialLocks::allowFeature(HudFeature feature) {
  if (hud()) hud()->setTeaching(true, feature);
}

void TutorialLocks::keepOpen(MenuScript& menu) {
  menu.allowPop = false;
  showClose(menu, false);
  kept_.emplace_back(menu);
  keepSelection();
  setCamera(false);
}

void TutorialLocks::closeMenus() {
  releaseMenus();
  if (Grid* grid = GameStateManager::Instance().grid.get()) grid->CloseMenus();
  if (const auto manager = UIManager::Instance()) manager->PopAll();
}

}  // namespace quav
