#include "world/area_opening.h"

#include "engine/scene/scene.h"
#include "model/rules/roles.h"
#include "ui/widgets/followers.h"
#include "views/entities/ui_game_entity.h"
#include "world/camera_scroller.h"
#include "world/grid.h"

namespace quav {
namespace {

UIGameEntity* findHatchery(const Grid& grid) {
  for (UIGameEntity* view : grid.all<UIGameEntity>()) {
    if (view->InstanceItem() && isHatchery(*view->InstanceItem())) return view;
  }
  return nullptr;
}

void focusOn(const UIGameEntity& view) {
  if (const auto* focus = view.object().get<UIFocusEntity>()) return focus->Focus(view.object());
  if (CameraScroller* camera = CameraScroller::main(view.scene())) {
    camera->FocusOn(view.object(), Vec2(0), 0, 1);
  }
}

}  // namespace

Routine<> arrivalOfCamera(Scene& scene) {
  co_await until([&scene] {
    const CameraScroller* camera = CameraScroller::main(scene);
    return !camera || !camera->IsMoving();
  });
}

Routine<bool> visitHatchery(Ref<Grid> grid) {
  const UIGameEntity* hatchery = findHatchery(*grid);
  if (!hatchery) co_return false;
  focusOn(*hatchery);
  co_await arrivalOfCamera(grid->scene());
  co_await seconds(0.75);
  // A full sync may have replaced its view meanwhile.
  if (const UIGameEntity* now = findHatchery(*grid)) now->object().send("LevelUpHatchery");
  co_await seconds(2);
  co_return true;
}

void showNewLand(const GridChunk& chunk) {
  CameraScroller* camera = CameraScroller::main(chunk.scene());
  if (!camera) return;
  const Vec3 middle = chunk.middleOf({0, 0}, {chunk.gridWidth(), chunk.gridHeight()});
  camera->FocusOn(chunk.object().transform().pointToWorld(middle), camera->maxZoom, 3);
}

}  // namespace quav
