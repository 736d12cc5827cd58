#include <cmath>
#include <limits>
#include <optional>

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/entities/moving.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_fog.h"
#include "island/entities/ui_game_entity.h"
#include "island/entities/ui_loading_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/rules/placement.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

constexpr float heldAbove = 0.1f;  // the ground, so that what is held covers what stands there

std::int32_t currentIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

// What a thing covers on the screen, roughly: across and upwards, in halves of a cell. Things are about as
// tall as they are wide.
struct Outline {
  float left, right, bottom, top;

  float overlap(const Outline& other) const {
    const float width = std::min(right, other.right) - std::max(left, other.left);
    const float height = std::min(top, other.top) - std::max(bottom, other.bottom);
    return std::max(width, 0.0f) * std::max(height, 0.0f);
  }
  float area() const { return (right - left) * (top - bottom); }
};

// Something that stands there, or could. It rather goes farther than hide another one or be hidden: by how
// many cells, squared, is what these give.
struct Thing {
  Outline outline;
  float middle = 0, feet = 0;
  bool isMonster = false;

  // Edges don't matter.
  float crowding(const Outline& other) const {
    const float common = outline.overlap(other);
    if (common == 0) return 0;
    const float hidden = common / std::min(outline.area(), other.area());
    return 5000 * std::pow(std::max(hidden - 0.1f, 0.0f), 2.0f);
  }
  // But a monster's face does, and the heart over one in front hides it as well.
  float hidesFace(const Thing& behind) const {
    if (!behind.isMonster || feet >= behind.feet) return 0;
    constexpr float chin = 1, brow = 5, heart = 7.5f;
    const Outline face = behind.slice(chin, brow);
    return 3000 * (isMonster ? slice(0, heart) : outline).overlap(face) / face.area();
  }
  Outline slice(float from, float to) const { return {middle - 1, middle + 1, feet + from, feet + to}; }
};

Thing thing(const GridChunk& chunk, IVec2 cell, IVec2 size, const WorldEntityStatic* entry) {
  const Vec3 corner = chunk.object().transform().worldPosition() + chunk.chunkToWorldCoords(cell);
  const float across = corner.x - corner.z, up = corner.x + corner.z;
  const auto width = static_cast<float>(size.x), depth = static_cast<float>(size.y);
  const Outline outline = {across - depth, across + width, up, up + 3 * std::max(width, depth) + 1};
  return {outline, across + (width - depth) / 2, up + (width + depth) / 2,
          entry && entry->getType() == EntityType::MONSTER};
}

// The ground is seen from half above: across, a half cell is 0.71 units on the screen, upwards 0.35.
Outline outline(const SpriteRenderer& cloud) {
  const Vec3 place = cloud.object().transform().worldPosition();
  const Vec2 size =
      cloud.sprite->size() / cloud.sprite->pixelsPerUnit * Vec2(cloud.object().transform().worldScale());
  const float across = place.x - place.z, up = place.x + place.z, half = size.x / 0.71f / 2;
  const float below = cloud.sprite->pivot.y / cloud.sprite->size().y;
  return {across - half, across + half, up - size.y * below / 0.35f, up + size.y * (1 - below) / 0.35f};
}

bool standsOnIsland(const WorldEntityPtr& item) { return item && item->islandDatabaseId == currentIsland(); }

}  // namespace

// --- taking something into the hand

void Grid::LiftGameEntity(UIGameEntity& view, bool doFocus) {
  GridObject* place = view.GridObj();
  if (!place || !place->gridChunk) return;
  putAway();
  view.object().setParent(&place->gridChunk->object());
  place->object().destroy();
  islandEntityMap_.erase(view.InstanceId());
  view.Draggable = true;
  view.OnEntityLifted();
  takeIntoHand(view, *place->gridChunk, place->cell);
  CameraScroller* camera = doFocus ? CameraScroller::main(scene()) : nullptr;
  if (camera) camera->FocusOn(view.object(), Vec2(0), 0.65f, 1);
  whenPlaced(*this, [this](const ObjectPlacementArgs& placed) { moveGridObject(placed); });
}

void Grid::takeIntoHand(UIGameEntity& view, GridChunk& chunk, IVec2 cell) {
  MovingEntity = view;
  view.Draggable = true;
  movingChunk_ = chunk;
  movingCell_ = cell;
  showOverlay();
  moveTo(chunk, cell);
  HudPort::current().QueueContext(view.movingContext);
  GridObjectLifted(view);
}

// For something else, or another player.
void Grid::putAway() {
  CancelPlaceObject();
  CancelPlaceGameEntity();  // when somebody was about to place it
}

void Grid::letGo() {
  hideOverlay();
  if (MovingEntity) {
    MovingEntity->Draggable = MovingEntity->dragging = false;
    MovingEntity->Tint(Color());
  }
  MovingEntity = nullptr;
  movingChunk_ = nullptr;
  decide_ = nullptr;
  decisionOwner_ = {};
}

// --- moving it

void Grid::moveTo(GridChunk& chunk, IVec2 cell) {
  if (!MovingEntity) return;
  movingChunk_ = chunk;
  movingCell_ = cell;
  SceneObject& object = MovingEntity->object();
  if (object.parent() != &chunk.object()) object.setParent(&chunk.object());
  const Vec3 up(0, MovingEntity->GetLocalPosY() + heldAbove, 0);
  object.transform().setPosition(chunk.middleOf(cell, MovingEntity->flippedSize()) + up);
  colourOverlay();
}

void Grid::dragTo(Vec2 finger) {
  if (!MovingEntity) return;
  Transform& place = MovingEntity->object().transform();
  const Vec3 up(0, MovingEntity->GetLocalPosY() + heldAbove, 0);
  const GridSpot spot = ScreenPointToGrid(finger, true);
  if (spot.chunk && !spot.chunk->ignoreGridIndicator) {
    if (movingChunk_.get() != spot.chunk || movingCell_ != spot.cell) moveTo(*spot.chunk, spot.cell);
    place.setPosition(spot.chunk->middleOf(spot.ground, MovingEntity->flippedSize()) + up);
    return;
  }
  const Camera* camera = Camera::main(scene());
  const auto ground =
      camera ? engine().physics().cast(camera->screenToRay(finger), {LayerMask::of({"Camera Mesh"})})
             : std::nullopt;
  if (ground) place.setWorldPosition(ground->point + up);
}

void Grid::dropDragged() {
  if (movingChunk_) moveTo(*movingChunk_, movingCell_);
}

void Grid::moveToFreeCell() {
  if (!MovingEntity || !movingChunk_ || CanEntityBePlaced(*MovingEntity, *movingChunk_, movingCell_)) return;
  const GridSpot spot = freeCellNear(*MovingEntity->staticData, *movingChunk_, movingCell_);
  moveTo(*spot.chunk, spot.cell);
}

void Grid::FlipMovingObject() {
  if (!MovingEntity) return;
  MovingEntity->FlipLocally();
  showOverlay();
  dropDragged();
}

bool Grid::CanEntityBePlaced(const UIGameEntity& view, const GridChunk& chunk, IVec2 cell) const {
  return canMoveItem(*GameServerState::Instance().activePlayer, view.InstanceId(), currentIsland(),
                     chunk.chunkId(), cell.x, cell.y, view.width(), view.height(),
                     view.Flipped()) == ValidationCode::SUCCESS;
}

// --- the footprint, green where it fits

void Grid::showOverlay() {
  hideOverlay();
  if (!MovingEntity || !movingChunk_) return;
  overlay_ = scene().create("GridOverlayRoot", &movingChunk_->object());
  const IVec2 size = MovingEntity->flippedSize();
  for (int y = 0; y < size.y && gridOverlayTemplate_; ++y) {
    for (int x = 0; x < size.x; ++x) {
      SceneObject& tile = gridOverlayTemplate_->copy(scene(), overlay_.get());
      tile.transform().setPosition(movingChunk_->middleOf({x, y}, {1, 1}));
    }
  }
  for (const Ref<GridChunk>& chunk : chunks) {
    if (!chunk) continue;
    chunk->RefreshGridIndicator(MovingEntity.get());
    chunk->ShowGridIndicator(true);
  }
  HudPort::current().ToggleButtons(false);
  colourOverlay();
}

void Grid::colourOverlay() {
  if (!overlay_ || !MovingEntity || !movingChunk_) return;
  overlay_->setParent(&movingChunk_->object(), Keep::localPlace);
  overlay_->transform().setPosition(movingChunk_->chunkToWorldCoords(movingCell_));
  const bool fits = CanEntityBePlaced(*MovingEntity, *movingChunk_, movingCell_);
  for (SpriteRenderer* tile : overlay_->allInChildren<SpriteRenderer>()) {
    tile->color = fits ? Color{0, 1, 0, 0.5f} : Color{1, 0, 0, 0.5f};
  }
  MovingEntity->Tint(fits ? Color() : Color{1, 0.7f, 0.7f, 1});
  HudPort::current().SetButtonEnabled("ContextButton_Confirm", fits);
}

void Grid::hideOverlay() {
  if (!overlay_) return;
  overlay_->destroy();
  overlay_ = nullptr;
  for (const Ref<GridChunk>& chunk : chunks) {
    if (chunk) chunk->ShowGridIndicator(false);
  }
  HudPort::current().ToggleButtons(true);
}

// --- what becomes of it

void Grid::whenPlaced(const Tracked& owner, Decision decide) {
  decisionOwner_ = owner.liveness();
  decide_ = std::move(decide);
}

void Grid::endPlacement(bool confirmed) {
  if (!MovingEntity) return;
  SendObjectPlacementSubmission({MovingEntity->staticData, confirmed, movingChunk_, movingCell_,
                                 MovingEntity->Flipped(), MovingEntity});
}

void Grid::SendObjectPlacementSubmission(const ObjectPlacementArgs& placed) {
  // A routine that has its answer goes on later in this frame.
  if (!decide_ && decisionOwner_.alive()) return;
  hideOverlay();
  ObjectPlacementSubmission(placed);
  const Decision decide = std::exchange(decide_, nullptr);
  const bool isHeard = decide && decisionOwner_.alive();
  if (!placed.Confirmed || !isHeard) CancelPlaceGameEntity();
  if (isHeard) decide(placed);
}

Routine<ObjectPlacementArgs> Grid::placement() {
  struct : Tracked {
    std::optional<ObjectPlacementArgs> answer;
  } waiting;  // gone when nobody waits any more
  whenPlaced(waiting, [&waiting](const ObjectPlacementArgs& placed) { waiting.answer = placed; });
  co_await until([&waiting] { return waiting.answer.has_value(); });
  co_return *waiting.answer;
}

Routine<ObjectPlacementArgs> Grid::letPlace(const EntityStatic& entry, GridChunk* chunk, IVec2 cell,
                                            bool useLoadingEntity) {
  if (!chunk || !co_await putIntoHand(entry, *chunk, cell, useLoadingEntity)) co_return ObjectPlacementArgs();
  co_return co_await placement();
}

Routine<UIGameEntity*> Grid::putIntoHand(const EntityStatic& entry, GridChunk& chunk, IVec2 cell,
                                         bool useLoadingEntity) {
  GridSpot spot{&chunk, cell};
  if (const auto* thing = dynamic_cast<const WorldEntityStatic*>(&entry))
    spot = freeCellNear(*thing, chunk, cell);
  UIGameEntity* view = co_await CreateEntityAt(entry, spot.chunk, spot.cell, true, useLoadingEntity);
  CameraScroller* camera = view ? CameraScroller::main(scene()) : nullptr;
  if (camera) camera->comeNear(view->object());
  co_return view;
}

GridSpot Grid::freeCellNear(const WorldEntityStatic& entry, GridChunk& wanted, IVec2 cell) const {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const std::int32_t island = currentIsland();
  const IVec2 size(entry.getWidth(island), entry.getHeight(island));
  std::vector<Thing> others;
  std::vector<Outline> clouds;
  for (const UIGameEntity* view : all<UIGameEntity>()) {
    const GridObject* place = view->GridObj();
    if (place && place->gridChunk)
      others.push_back(thing(*place->gridChunk, place->cell, view->flippedSize(), view->staticData));
  }
  for (const UIFog* fog : scene().all<UIFog>()) {
    for (const SpriteRenderer* cloud : fog->object().allInChildren<SpriteRenderer>())
      if (cloud->sprite) clouds.push_back(outline(*cloud));
  }
  const Vec3 goal = wanted.middleOf(cell, size) + wanted.object().transform().worldPosition();

  GridSpot best{&wanted, cell};
  float least = std::numeric_limits<float>::max();
  for (const Ref<GridChunk>& chunk : chunks) {
    if (!chunk || (chunk->ignoreGridIndicator && chunk.get() != &wanted)) continue;
    constexpr float elsewhere = 600;  // rather where it is wanted
    const float start = chunk.get() == &wanted ? 0 : elsewhere;
    for (int x = 0; x < chunk->gridWidth(); ++x) {
      for (int y = 0; y < chunk->gridHeight(); ++y) {
        const Vec3 way = chunk->middleOf({x, y}, size) + chunk->object().transform().worldPosition() - goal;
        float cost = start + glm::dot(way, way);
        if (cost >= least || canMoveItem(player, 0, island, chunk->chunkId(), x, y, size.x, size.y, false) !=
                                 ValidationCode::SUCCESS)
          continue;
        const Thing own = thing(*chunk, {x, y}, size, &entry);
        for (const Outline& cloud : clouds) cost += own.crowding(cloud);
        for (const Thing& other : others)
          cost += own.crowding(other.outline) + own.hidesFace(other) + other.hidesFace(own);
        if (cost >= least) continue;
        best = {chunk.get(), {x, y}};
        least = cost;
      }
    }
  }
  return best;
}

// The player's own thing, to another place. What may not go there goes back.
void Grid::moveGridObject(const ObjectPlacementArgs& placed) {
  if (!placed.Confirmed) return;
  const Ref<UIGameEntity> view = placed.Ent;
  const bool isMoved = CanEntityBePlaced(*view, *placed.Chunk, placed.cell) &&
                       act<GameEntityMove>({}, view->InstanceId(), currentIsland(), placed.Chunk->chunkId(),
                                           placed.cell.x, placed.cell.y, placed.Flipped);
  if (!isMoved || !PlaceGameEntity()) CancelPlaceGameEntity();
  if (view) view->Deselect();
}

GridObject* Grid::PlaceGameEntity() {
  const Ref<UIGameEntity> view = MovingEntity;
  if (!view || !view->InstanceItem() || !movingChunk_) return nullptr;
  GridObject* place = PlaceGameEntityAt(*movingChunk_, movingCell_, *view);
  if (!place) return nullptr;
  if (view->staticData) {
    AudioManager::PlaySound(view->staticData->SoundOnPlace, AudioManager::SoundContext::ANY);
  }
  letGo();
  view->OnEntityPlaced(false);
  cameraMoved();
  SelectedEntity = nullptr;
  return place;
}

void Grid::CancelPlaceGameEntity() {
  const Ref<UIGameEntity> view = MovingEntity;
  if (!view) return;
  letGo();
  const WorldEntityPtr item = view->InstanceItem();
  GridChunk* home = standsOnIsland(item) ? chunk(item->gridId) : nullptr;
  if (home && PlaceGameEntityAt(*home, {item->x, item->y}, *view, true)) {
    if (view->getLocalFlip() != item->getFlip()) view->FlipLocally();
    view->OnEntityPlaced(true);
  } else {
    DestroyGameEntity(*view);
    HudPort::current().Show();
  }
  DeselectEntity();
}

GridObject* Grid::PlaceGameEntityAt(GridChunk& chunk, IVec2 cell, UIGameEntity& view,
                                    bool ignoreValidPlacementCheck, bool fromLoadingEntity) {
  const IVec2 last = IVec2(chunk.gridWidth(), chunk.gridHeight()) - view.flippedSize();
  if (cell.x < 0 || cell.y < 0 || cell.x > last.x || cell.y > last.y) return nullptr;
  if (!ignoreValidPlacementCheck && !CanEntityBePlaced(view, chunk, cell)) return nullptr;
  auto& place = scene().create("GridObject", &chunk.object()).add<GridObject>();
  place.Init(chunk, cell, view);
  if (view.InstanceItem()) {
    Ref<UIGameEntity>& known = islandEntityMap_[view.InstanceId()];
    if (known && known.get() != &view) {
      Log::error("Duplicate instance ID: {} - {}", view.InstanceId(), view.EntityName());
    } else {
      known = view;
    }
  }
  if (!fromLoadingEntity) cameraMoved();
  if (dynamic_cast<UILoadingEntity*>(&view)) startRoutine(swapLoadingEntity(view));
  UIGameEntityCreated(view);
  return &place;
}

}  // namespace quav
