#include "island/grid/draggable_to_grid.h"

#include <cmath>

#include "base/log.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/entity_static.h"

namespace quav {
namespace {

// The grid runs it: the menu may close meanwhile.
Routine<> takeOut(Grid& grid, Ref<DraggableToGrid> element, GridSpot spot) {
  const EntityStatic& entry = *element->entityStatic;
  const WorldEntityPtr stored = element->worldEntity;
  const std::shared_ptr<const ServerCommand> promised = element->promised;
  const bool useLoadingEntity = entry.getType() != EntityType::MONSTER;
  UIGameEntity* view = co_await grid.CreateEntityAt(entry, spot.chunk, spot.cell, true, useLoadingEntity);
  if (!view) co_return;
  if (!element) {
    Log::routineWarning("Draggable was cancelled: {}", view->object().name());
    co_return grid.CancelPlaceObject();
  }
  if (stored) view->setInstanceItem(stored);
  grid.whenPlaced(grid, [&grid, isStored = stored != nullptr, promised](const ObjectPlacementArgs& placed) {
    isStored ? grid.PlaceFromStorage(placed) : grid.PurchaseNewEntity(placed, promised);
  });
  if (auto* picture = element->object().get<SpriteWidget>()) picture->setEnabled(false);
  element->DraggedToGrid(*element, grid);
}

}  // namespace

void DraggableToGrid::OnDragged(const PointerEvent& event) {
  ScrollDraggableElement::OnDragged(event);
  static RoutineHandle running;  // one at a time, whichever element it is
  Grid* grid = GameStateManager::Instance().grid.get();
  if (std::abs(dragDist_.x) < THRESHOLD_TO_GRID || !grid || !entityStatic || running.running()) return;
  if (grid->MovingEntity) return;
  const GridSpot spot = grid->ScreenPointToGrid(event.position);
  if (spot.chunk) running = grid->startRoutine(takeOut(*grid, this, spot));
}

}  // namespace quav
