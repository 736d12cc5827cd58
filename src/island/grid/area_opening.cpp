#include "island/grid/area_opening.h"

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "foundation/singletons/per_engine.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_hatchery.h"

namespace quav {
namespace {

bool& leadIsTaken() {
  static auto& isTaken = *new PerEngine<bool>;
  return *isTaken;
}

}  // namespace

CameraLead::CameraLead() { leadIsTaken() = true; }
CameraLead::~CameraLead() {
  if (Engine::exists()) leadIsTaken() = false;
}
bool CameraLead::isTaken() { return leadIsTaken(); }
bool CameraLead::isFree() {
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  return !isTaken() && !(grid && grid->MovingEntity);
}

Routine<> arrivalOfCamera(Scene& scene) {
  co_await until([&scene] {
    const CameraScroller* camera = CameraScroller::main(scene);
    return !camera || !camera->IsMoving();
  });
}

Routine<bool> visitHatchery(Ref<Grid> grid) {
  const UIHatchery* hatchery = grid->first<UIHatchery>();
  if (!hatchery) co_return false;
  hatchery->FocusOnStructure();
  co_await arrivalOfCamera(grid->scene());
  co_await seconds(0.75);
  // A full sync may have made another view of it meanwhile.
  if (UIHatchery* now = grid->first<UIHatchery>()) now->OnUpgrade();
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
