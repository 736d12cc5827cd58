#pragma once

#include "model/player/entities/world_entity.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {

class EntityStatic;
class Grid;
class ServerCommand;

// Something in a menu that the player can pull onto the island: a thing to buy, or one from storage. Once it
// has gone far enough to the side, its view takes its place under the finger.
class DraggableToGrid : public ScrollDraggableElement {
 public:
  DraggableToGrid() { validDragDirection = Down; }
  static void describe(TypeBuilder<DraggableToGrid>& type) { type.base<ScrollDraggableElement>(); }
  static constexpr float THRESHOLD_TO_GRID = 100;

  const EntityStatic* entityStatic = nullptr;
  WorldEntityPtr worldEntity;                     // from storage; none for what is to be bought
  std::shared_ptr<const ServerCommand> promised;  // whose price is shown beside it
  Event<DraggableToGrid&, Grid&> DraggedToGrid;   // its view is in the player's hand

  void OnDragged(const PointerEvent& event) override;
};

}  // namespace quav
