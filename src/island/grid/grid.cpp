#include "island/grid/grid.h"

#include "base/containers.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/finger_speed.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_root.h"
#include "foundation/input/input_manager.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/scene_object_selection.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/selection_context_static.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr float pressTime = 1.5f;  // seconds until a monster is lifted

// What is being dragged does not count.
bool isBehindHud(Vec2 point) {
  const auto manager = UIManager::Instance();
  const auto* root = manager ? manager->object().getInParents<UiRoot>() : nullptr;
  return root &&
         manager->engine().physics().cast(root->camera().screenToRay(point), {LayerMask::of({"HUD"}), 1000});
}

}  // namespace

bool isOnHud(Vec2 point) {
  const auto manager = UIManager::Instance();
  return manager && manager->HUDElementTouched(point);
}

float slipLimit(const Engine& engine) {
  const float density = const_cast<Engine&>(engine).input().screen().density;
  return density < 1 ? 16 : 0.1f * density;
}

void Grid::describe(TypeBuilder<Grid>& type) {
  type.base<Component>();
  type.fields<&Grid::tileWidth, &Grid::tileHeight, &Grid::minZoom, &Grid::maxZoom, &Grid::updateBoundingArea,
              &Grid::boundingXMin, &Grid::boundingXMax, &Grid::boundingZMin, &Grid::boundingZMax,
              &Grid::defaultGroundPt, &Grid::ignorePositionalGridSorting, &Grid::availableGridVisualTemplate,
              &Grid::gridOverlayTemplate_, &Grid::defaultSelectionContext_, &Grid::monsterTemplate_,
              &Grid::loadingMonsterTemplate_, &Grid::loadingDecorationTemplate_,
              &Grid::loadingStructureTemplate_, &Grid::plainTemplate_>();
}

void Grid::OnCreated() {
  selectionContext_ = defaultSelectionContext_;
  for (GridChunk* chunk : object().allInChildren<GridChunk>(Inactive::include)) chunks.emplace_back(chunk);
}

void Grid::OnStarted() {
  if (CameraScroller* camera = CameraScroller::main(scene())) {
    camera->CameraDragged.subscribe(this, &Grid::cameraMoved);
    camera->CameraZoomed.subscribe(this, &Grid::cameraMoved);
  }
  HudPort::current().HudButtonPressed.subscribe(this, &Grid::hudButtonPressed);
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  for (const EntityStatic* entry :
       GameServerState::Instance().getStaticData()->itemsOfType(EntityType::MONSTER)) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
    if (monster && monster->isValidIsland(island)) PlacableMonsters.push_back(monster);
  }
}

void Grid::OnDestroyed() {
  if (MovingEntity) HudPort::current().ToggleButtons(true);
}

void Grid::OnFrame() {
  tellWhenLoaded();
  if (InputManager::IsNewTouchDown(0)) press(InputManager::GetTouchDown(0));
  // Who zooms with a thumb that rests, or is called away, means neither a tap nor a long press.
  const bool isZoom =
      InputManager::IsTouchDown(1) && glm::length(InputManager::GetTouchDragTotal(1)) >= slipLimit(engine());
  if (engine().input().isCancelled(0) || isZoom) pressedGround_.reset();
  if (!gridTouchable || InputLock::isHeld() || !UIManager::Instance()) return;
  if (MovingEntity) return touchMoving();
  const Vec2 from = InputManager::GetTouchDownStart(0), to = InputManager::GetTouchUp(0);
  const Camera* camera = Camera::main(scene());
  if (InputManager::IsNewTouchUp(0) && pressedGround_ && camera && !isOnHud(to) &&
      glm::distance(from, to) < slipLimit(engine())) {
    tap(Vec2(camera->worldToScreen(*pressedGround_)));
  }
  if (pressedGround_) pressToMove();
}

// --- what stands here

UIGameEntity* Grid::view(std::int32_t instanceId) const {
  const auto found = islandEntityMap_.find(instanceId);
  return found == islandEntityMap_.end() ? nullptr : found->second.get();
}

UIGameEntity* Grid::Castle() const {
  UIGameEntity* castle = nullptr;
  for (UIGameEntity* view : all<UIGameEntity>()) {
    const auto* entry = dynamic_cast<const StructureStatic*>(view->staticData);
    if (!entry || entry != tuning().castle.Object() || !view->InstanceItem()) continue;
    if (view->InstanceItem()->getLevel() < entry->maxLevel) return view;
    if (!castle) castle = view;
  }
  return castle;
}

// --- the ground

GridChunk* Grid::chunk(std::int32_t gridId) const {
  for (const Ref<GridChunk>& chunk : chunks) {
    if (chunk && chunk->chunkId() == gridId) return chunk.get();
  }
  return nullptr;
}

GridSpot Grid::CastRayToGrid(const Ray& ray) const {
  std::vector<RayHit> hits = engine().physics().castAll(ray);
  std::ranges::sort(hits, {}, &RayHit::distance);
  for (const RayHit& hit : hits) {
    auto* chunk = hit.object().get<GridChunk>();
    if (!chunk || !chunk->isActive()) continue;
    const Vec3 ground = hit.point - chunk->object().transform().worldPosition();
    const GridSpot spot{
        chunk, chunk->worldToChunkCoords(hit.point), {ground.x / tileWidth, ground.z / tileHeight}};
    if (!chunk->blocked(spot.cell)) return spot;
  }
  return {};
}

GridSpot Grid::ScreenPointToGrid(Vec2 point, bool castThroughHud) const {
  const Camera* camera = Camera::main(scene());
  if (!camera || (!castThroughHud && isBehindHud(point))) return {};
  return CastRayToGrid(camera->screenToRay(point));
}

GridSpot Grid::DoTouch() const { return ScreenPointToGrid(InputManager::GetTouchDown(0)); }

// --- selecting

bool Grid::AttemptSelectEntity(UIGameEntity* view, bool ignoreChecks, bool doSelect) {
  if (!view || (!ignoreChecks && (!view->CanSelect() || !AllowTouch(*view)))) return false;
  if (MovingEntity && MovingEntity.get() != view) CancelPlaceObject();  // its buttons go with the selection
  if (SelectedEntity.get() != view) {
    DeselectEntity();
    GridObjectSelected();
  }
  PreviouslySelectedEntity = std::exchange(SelectedEntity, view);
  if (doSelect) view->Select();
  view->AllowTouch = true;
  return true;
}

void Grid::DeselectEntity() {
  if (!SelectedEntity || !gridTouchable) return;
  // Its buttons go with the selection, so what is in the hand is put back.
  if (MovingEntity && MovingEntity == SelectedEntity) CancelPlaceObject();
  dropSelection();
}

// What closes with it may want to deselect as well.
void Grid::dropSelection() {
  if (SelectedEntity) std::exchange(SelectedEntity, nullptr)->Deselect();
}

void Grid::CloseMenus() {
  dropSelection();
  for (UIGameEntity* view : all<UIGameEntity>()) view->CloseActiveMenu();
}

void Grid::SetSelectionContext(std::shared_ptr<SelectionContextStatic> context) {
  selectionContext_ = context ? std::move(context) : defaultSelectionContext_;
}

// Only the first list that is not empty counts.
bool Grid::AllowTouch(const UIGameEntity& view) const {
  if (!selectionContext_) return true;
  const SelectionContextStatic& context = *selectionContext_;
  if (context.BlackListAll) return false;
  const auto hasClass = [&](const std::vector<std::string>& classes) {
    return contains(classes, view.type().name());
  };
  const auto hasEntry = [&](const std::vector<EntityStaticDbRef>& entries) {
    return contains(entries, view.EntityId(), &EntityStaticDbRef::Id);
  };
  if (!context.WhiteList.empty()) return hasClass(context.WhiteList);
  if (!context.BlackList.empty()) return !hasClass(context.BlackList);
  if (!context.WhiteListEntity.empty()) return hasEntry(context.WhiteListEntity);
  return !hasEntry(context.BlackListEntity);
}

void Grid::cameraMoved() {
  if (!MovingEntity && !ObjectSelectionForwarding.hasListeners()) DeselectEntity();
}

void Grid::hudButtonPressed() { DeselectEntity(); }

// --- touches

void Grid::press(Vec2 point) {
  pressedGround_.reset();
  pressSpeed_ = Vec2(0);
  const Camera* camera = Camera::main(scene());
  if (!camera || isOnHud(point)) return;
  const Ray ray = camera->screenToRay(point);
  const Transform& ground = object().transform();
  if (const auto distance = distanceToPlane(ray, ground.worldPosition(), ground.up())) {
    pressedGround_ = ray.at(*distance);
  }
}

void Grid::touchMoving() {
  const Vec2 point = InputManager::GetTouchDown(0);
  if (!InputManager::IsNewTouchDown(0) || isOnHud(point)) return;
  UIGameEntity* touched = SceneObjectSelection::viewOf(SceneObjectSelection::SelectAt(scene(), point));
  if (touched && MovingEntity == touched) touched->BeginDrag();
}

void Grid::tap(Vec2 point) {
  SceneObject* picked = SceneObjectSelection::SelectAt(scene(), point);
  if (ObjectSelectionForwarding.hasListeners()) return ObjectSelectionForwarding(picked);
  if (!AttemptSelectEntity(SceneObjectSelection::viewOf(picked))) return DeselectEntity();
  if (SelectedEntity) engine().pointer().endClick();
}

// A monster is lifted when a finger has rested on it for long enough.
void Grid::pressToMove() {
  const auto manager = UIManager::Instance();
  const HudPort& display = HudPort::current();
  if (SelectedEntity || display.ViewModeEnabled() || TutorialPort::current().isTeaching() ||
      manager->ActiveMenus() > 0)
    return;
  followFinger(pressSpeed_, InputManager::GetTouchDragDelta(0), 0, static_cast<float>(engine().delta()));
  const bool hasSlipped = glm::length(pressSpeed_) >= 30 * slipLimit(engine());  // as far in a thirtieth
  if (hasSlipped || InputManager::IsNewTouchUp(0)) isPressLocked_ = true;
  if (InputManager::IsNewTouchDown(0)) isPressLocked_ = false;
  if (isPressLocked_ || !InputManager::IsTouchDown(0)) return;
  const Vec2 point = InputManager::GetTouchDown(0);
  if (InputManager::GetTouchDownTime(0) < pressTime || isOnHud(point)) return;
  isPressLocked_ = true;  // whatever is there: the next press is another one
  UIGameEntity* view = SceneObjectSelection::viewOf(SceneObjectSelection::SelectAt(scene(), point));
  const bool isMonster = view && view->staticData && view->staticData->getType() == EntityType::MONSTER;
  if (!isMonster || !view->movingContext || !AttemptSelectEntity(view, false, false)) return;
  LiftGameEntity(*view, false);
  view->BeginDrag();
}

// --- coins

void Grid::RegisterCollectableEntities(UIGameEntity& view) { collectable_.insert(view); }
void Grid::UnregisterCollectableEntites(UIGameEntity& view) { collectable_.erase(view); }

void Grid::CollectAllCoinsFromGrid() {
  for (const Ref<UIGameEntity>& view : std::set(collectable_)) {
    if (auto* maker = dynamic_cast<CoinMaker*>(view.get())) maker->CollectCoin(true);
  }
  if (const auto& data = AllData::Instance()) {
    AudioManager::PlaySound(data->menuData.SoundGainCoins, AudioManager::SoundContext::ANY);
  }
}

std::int64_t Grid::TotalCollectableCoinsFromGrid() const {
  std::int64_t coins = 0;
  for (const Ref<UIGameEntity>& view : collectable_) {
    if (const auto* maker = dynamic_cast<const CoinMaker*>(view.get()))
      coins += maker->TotalCollectableCoins();
  }
  return coins;
}

WorldEntityPtr Grid::GetEntityForCoinCollection(const EntityStatic& entry) const {
  const auto all = getEntityCoinCollectionLookup(*GameServerState::Instance().uiPlayer,
                                                 GameStateManager::Instance().GetCurrentIslandId());
  const auto found = all.find(entry.getDatabaseID());
  return found == all.end() ? nullptr : found->second;
}

}  // namespace quav
