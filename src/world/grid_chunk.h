#pragma once

#include <cstdint>
#include <memory>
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
  Grid* Owner() const;

  // --- the world; what is moved hangs right below the chunk, so that its local place is its cell
  Vec3 chunkToWorldCoords(IVec2 cell) const;  // counted from the chunk's corner
  IVec2 worldToChunkCoords(Vec3 point) const;
  IVec2 cellOf(const UIGameEntity& view) const;  // the nearest one

  // --- where something small would still find a place
  void RefreshGridIndicator(const UIGameEntity* leftOut = nullptr);  // whose own cells count as free
  void ShowGridIndicator(bool show);

  // --- from the template
  float sortingMod = 0;              // moves all that stands here to the front
  bool ignoreGridIndicator = false;  // has none, and what is dragged over it does not snap to it

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void CreateGridIndicator();
  void Center();

  std::int32_t chunkId_ = 0;
  Ref<SceneObject> gridVisualRoot_;
  std::vector<Ref<SpriteRenderer>> availableGridVisuals_;  // row after row
};

// Holds a view on its cell.
class GridObject : public Component {
 public:
  static void describe(TypeBuilder<GridObject>& type) { type.base<Component>(); }

  void Init(GridChunk& chunk, IVec2 cell, UIGameEntity& view);
  // The view hangs below the chunk again, where it was, and this object goes.
  void letGo();

  Ref<GridChunk> chunk;
  Ref<UIGameEntity> gameEntity;
  IVec2 cell{0};
  IVec2 size{0};  // in cells, not mirrored
};

// Passes on to the view what a part of it was told, when that part was touched.
class GridObjectDisplay : public Component {
 public:
  static void describe(TypeBuilder<GridObjectDisplay>& type);
  void BeginDrag();
};

}  // namespace quav
