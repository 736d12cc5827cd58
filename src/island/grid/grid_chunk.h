#pragma once

#include <cstdint>
#include <vector>

#include "engine/math.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Grid;
class GridStatic;
class SpriteRenderer;
class UIGameEntity;

// A rectangle of an island's ground on which things can stand, as one of the island's grids defines it. Cells
// count from its corner: x to the side, y along the ground.
class GridChunk : public Component {
 public:
  static void describe(TypeBuilder<GridChunk>& type);

  // --- the ground
  const GridStatic* GridData = nullptr;  // of the island that is shown; none when it has no such grid
  std::int32_t chunkId() const { return chunkId_; }
  std::int32_t gridWidth() const;
  std::int32_t gridHeight() const;
  bool blocked(IVec2 cell) const;  // closed for good, or not there at all
  void LogNumOpenTiles() const;
  Grid* Owner() const;

  // --- places, counted from the chunk's corner
  Vec3 chunkToWorldCoords(Vec2 cell) const;
  IVec2 worldToChunkCoords(Vec3 point) const;
  // Where a view of that size stands: in the middle of its cells.
  Vec3 middleOf(Vec2 cell, IVec2 size) const { return chunkToWorldCoords(cell + Vec2(size) * 0.5f); }

  // --- where something small would still find a place
  void RefreshGridIndicator(const UIGameEntity* leftOut = nullptr);  // whose own cells count as free
  void ShowGridIndicator(bool show);

  // --- from the template
  float sortingMod = 0;              // moves all that stands here to the front
  bool ignoreGridIndicator = false;  // has none, and what is dragged over it does not snap to it

  void OnCreated() override;

 private:
  void createGridIndicator();

  std::int32_t chunkId_ = 0;
  Ref<SceneObject> gridVisualRoot_;
  std::vector<Ref<SpriteRenderer>> availableGridVisuals_;  // row after row
};

// Holds a view on its cells.
class GridObject : public Component {
 public:
  static void describe(TypeBuilder<GridObject>& type) { type.base<Component>(); }

  void Init(GridChunk& chunk, IVec2 cell, UIGameEntity& view);

  Ref<GridChunk> gridChunk;
  Ref<UIGameEntity> gameEntity;
  IVec2 cell{0};
  IVec2 size{0};  // not mirrored
};

}  // namespace quav
