#include "island/placing.h"

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/rules/placement.h"

namespace quav {
namespace {

bool isOpen(const GridChunk& chunk) {
  return IsGridUnlocked(GameStateManager::Instance().GetCurrentIslandId(), chunk.chunkId());
}

// The middle of the open land that is nearest to what the player looks at, if that is large enough.
GridSpot spotNear(const Grid& grid) {
  const Camera* camera = Camera::main(grid.scene());
  const auto ground = grid.engine().physics().cast(camera->viewportToRay({0.5f, 0.5f}),
                                                   {.layers = LayerMask::of({"Camera Mesh"})});
  if (!ground) return {};
  constexpr int large = 6;
  const auto distance = [&](const GridChunk& chunk) {
    return glm::distance(chunk.object().transform().worldPosition(), ground->point);
  };
  GridChunk* best = nullptr;
  for (const Ref<GridChunk>& chunk : grid.chunks) {
    if (!chunk || !isOpen(*chunk)) continue;
    const bool isBetter = best && chunk->gridWidth() >= large && chunk->gridHeight() >= large &&
                          distance(*chunk) < distance(*best);
    if (!best || isBetter) best = chunk.get();
  }
  if (!best) return {};
  const auto half = [](int cells) { return truncateTo<int>(roundHalfEven(cells / 2.0)); };
  return {best, {half(best->gridWidth()), half(best->gridHeight())}};
}

}  // namespace

GridSpot spotInSight(const Grid& grid) {
  const Vec2 middle = Vec2(grid.engine().input().screen().size) / 2.0f;
  const GridSpot spot = grid.ScreenPointToGrid(middle, true);
  return spot.chunk && isOpen(*spot.chunk) ? spot : spotNear(grid);
}

Routine<UIGameEntity*> putIntoHand(Grid& grid, const EntityStatic& entry, bool usesPlaceholder) {
  const GridSpot spot = spotInSight(grid);
  if (!spot.chunk) co_return nullptr;
  co_return co_await grid.putIntoHand(entry, *spot.chunk, spot.cell, usesPlaceholder);
}

}  // namespace quav
