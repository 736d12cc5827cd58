#include "island/grid/grid_chunk.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/game/validation_code.h"
#include "model/rules/placement.h"

namespace quav {

void GridChunk::describe(TypeBuilder<GridChunk>& type) {
  type.base<Component>();
  type.fields<&GridChunk::chunkId_, &GridChunk::sortingMod, &GridChunk::ignoreGridIndicator>();
}

Grid* GridChunk::Owner() const { return object().getInParents<Grid>(); }
std::int32_t GridChunk::gridWidth() const { return GridData ? GridData->width : 0; }
std::int32_t GridChunk::gridHeight() const { return GridData ? GridData->height : 0; }

bool GridChunk::blocked(IVec2 cell) const {
  if (cell.x < 0 || cell.y < 0 || cell.x >= gridWidth() || cell.y >= gridHeight()) return true;
  const auto tile = static_cast<std::size_t>(cell.x + cell.y * gridWidth());
  return tile >= GridData->placeableTiles.size() || GridData->placeableTiles[tile];
}

void GridChunk::LogNumOpenTiles() const {
  const int all = gridWidth() * gridHeight();
  int open = 0;
  for (int tile = 0; tile < all; ++tile) open += !blocked({tile % gridWidth(), tile / gridWidth()});
  Log::info("\"{}\" Num Open Tiles: {}", object().name(), open);
  Log::info("% Open: {}", all > 0 ? static_cast<float>(open) / static_cast<float>(all) : 0);
}

// The chunk lies around the place that the template gives it. Its collider covers its cells.
void GridChunk::OnCreated() {
  if (const auto& island = GameStateManager::Instance().GetCurrentIsland()) {
    const auto* found = island->IslandInfo->grids.find(static_cast<std::uint8_t>(chunkId_));
    GridData = found ? found->get() : nullptr;
  }
  const Vec3 size = chunkToWorldCoords({gridWidth(), gridHeight()});
  Transform& place = object().transform();
  place.setPosition(place.position() - size * 0.5f);
  auto& collider = object().getOrAdd<BoxCollider>();
  collider.setSize(size + Vec3(0, 0.01f, 0));
  collider.setCenter(size * 0.5f);
}

Vec3 GridChunk::chunkToWorldCoords(Vec2 cell) const {
  const Grid* grid = Owner();
  return grid ? Vec3(cell.x * grid->tileWidth, 0, cell.y * grid->tileHeight) : Vec3(cell.x, 0, cell.y);
}

IVec2 GridChunk::worldToChunkCoords(Vec3 point) const {
  const Vec3 away = point - object().transform().worldPosition(), cell = chunkToWorldCoords({1, 1});
  return {static_cast<int>(away.x / cell.x), static_cast<int>(away.z / cell.z)};
}

// --- free cells

void GridChunk::createGridIndicator() {
  const Grid* grid = Owner();
  if (!grid || !grid->availableGridVisualTemplate) return;
  gridVisualRoot_ = scene().create("Available Grid Visual Root", &object());
  for (int y = 0; y < gridHeight(); ++y) {
    for (int x = 0; x < gridWidth(); ++x) {
      SceneObject& tile = grid->availableGridVisualTemplate->copy(scene(), gridVisualRoot_.get());
      tile.transform().setPosition(middleOf({x, y}, {1, 1}));
      availableGridVisuals_.emplace_back(tile.getInChildren<SpriteRenderer>());
    }
  }
}

void GridChunk::RefreshGridIndicator(const UIGameEntity* leftOut) {
  if (ignoreGridIndicator || !GridData) return;
  if (!gridVisualRoot_) createGridIndicator();
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  for (std::size_t i = 0; i < availableGridVisuals_.size(); ++i) {
    const auto x = static_cast<int>(i) % gridWidth(), y = static_cast<int>(i) / gridWidth();
    const bool isFree = canMoveItem(player, leftOut ? leftOut->InstanceId() : 0, island, chunkId_, x, y, 1, 1,
                                    leftOut && leftOut->Flipped()) == ValidationCode::SUCCESS;
    if (availableGridVisuals_[i]) availableGridVisuals_[i]->setEnabled(isFree);
  }
}

void GridChunk::ShowGridIndicator(bool show) {
  if (gridVisualRoot_) gridVisualRoot_->setActive(show);
}

// --- GridObject

void GridObject::Init(GridChunk& chunk, IVec2 newCell, UIGameEntity& view) {
  gridChunk = chunk;
  gameEntity = view;
  cell = newCell;
  size = {view.width(), view.height()};
  object().setParent(&chunk.object(), Keep::localPlace);
  object().transform().setPosition(chunk.chunkToWorldCoords(cell));
  view.object().setParent(&object(), Keep::localPlace);
  view.InitOnGrid(*this);
}

}  // namespace quav
