#include "tutorials/tutorial_base.h"

#include "client/game_server_state.h"
#include "commands/entities/buying_entities.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/entities/ui_loading_entity.h"
#include "island/entities/ui_monster.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/grid/object_placement_args.h"
#include "island/structures/ui_structure.h"
#include "menus/context/context_bar_button_script.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "model/player/entities/structure.h"
#include "model/rules/entities.h"
#include "model/rules/work.h"
#include "ui/actions/player_action.h"

namespace quav {
namespace {

std::shared_ptr<Structure> structureAmong(const std::vector<WorldEntityPtr>& placed) {
  return placed.empty() ? nullptr : std::dynamic_pointer_cast<Structure>(placed.front());
}

// How much of the island is seen stays up to the player.
void glideTo(CameraScroller& camera, const UIGameEntity& view, float slowness) {
  camera.FocusOn(view.object().transform().worldPosition() + view.CameraCenterOffset(), camera.view().zoom,
                 slowness);
}

}  // namespace

void TutorialBase::Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks) {
  data_ = &data;
  menu_ = &menu;
  locks_ = &locks;
}

TutorialBase::~TutorialBase() { removeSigns(); }

Routine<> TutorialBase::sayAndWait() {
  co_await say(Others::wait);
  co_await menu().Next();
}

Routine<> TutorialBase::tell() { co_await menu().Popup(data().popup); }

// --- signs

SceneObject& TutorialBase::addSign(std::string_view name) {
  SceneObject& sign = menu().engine().assets().find<Template>(name)->copy(menu().scene(), &menu().object());
  signs_.emplace_back(sign);
  return sign;
}

void TutorialBase::pointAt(SceneObject& thing, NotificationDirection side, bool keepsOthers) {
  if (!keepsOthers) removeSigns();
  addSign("tutorials/pointer").require<TutorialPointer>().Init(thing, side);
}

void TutorialBase::showDragging(SceneObject& from, SceneObject& to) {
  removeSigns();
  addSign("tutorials/hand").require<TutorialHand>().Init(from, to);
}

Routine<> TutorialBase::guide(std::function<std::optional<Sign>()> next) {
  Ref<SceneObject> thing, target;
  for (auto sign = next(); sign; co_await nextFrame(), sign = next()) {
    if (sign->thing == thing.get() && sign->target == target.get()) continue;
    thing = sign->thing;
    target = sign->target;
    removeSigns();
    if (thing && target) {
      showDragging(*thing, *target);
    } else if (thing) {
      pointAt(*thing, sign->side);
    }
  }
}

void TutorialBase::removeSigns() {
  for (const Ref<SceneObject>& sign : std::exchange(signs_, {})) {
    if (sign) sign->destroy();
  }
}

// --- the island

const EntityStatic& TutorialBase::entity(std::size_t index) const {
  if (index >= data().entities.size())
    throw NotFoundError(fmt::format("the tutorial {} names too few entities", data().name));
  return *data().entities[index];
}

std::vector<WorldEntityPtr> TutorialBase::placed(const EntityStatic& thing) {
  return findEntities(*GameServerState::Instance().activePlayer, thing,
                      GameStateManager::Instance().GetCurrentIslandId());
}

bool TutorialBase::isPlacing() {
  const Grid* grid = GameStateManager::Instance().grid.get();
  return grid && grid->MovingEntity;
}

TutorialBase::Sign TutorialBase::confirmPlace() {
  Grid& grid = *GameStateManager::Instance().grid;
  if (!grid.MovingEntity->dragging) grid.moveToFreeCell();
  return {contextButton("ContextButton_Confirm")};
}

UIGameEntity* TutorialBase::viewOf(const EntityStatic& thing) {
  const Grid* grid = GameStateManager::Instance().grid.get();
  if (!grid) return nullptr;
  for (const WorldEntityPtr& item : placed(thing)) {
    if (UIGameEntity* view = grid->view(item->instanceId))
      return dynamic_cast<UILoadingEntity*>(view) ? nullptr : view;
  }
  return nullptr;
}

Routine<Ref<UIGameEntity>> TutorialBase::findView(const EntityStatic& thing) {
  co_await until([&thing] { return viewOf(thing) && viewOf(thing)->AnimationsLoaded; });
  co_return viewOf(thing);
}

Routine<> TutorialBase::lookAt(Ref<UIGameEntity> view, float slowness) {
  CameraScroller* camera = view ? CameraScroller::main(view->scene()) : nullptr;
  if (!camera) co_return;
  glideTo(*camera, *view, slowness);
  co_await until([camera = Ref(camera)] { return !camera || !camera->IsMoving(); });
}

void TutorialBase::bringIntoSight(const UIGameEntity& view) {
  if (CameraScroller* camera = CameraScroller::main(view.scene())) camera->comeNear(view.object());
}

void TutorialBase::lookAtWhoeverIsPlaced() {
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  if (!grid) return;
  grid->ObjectPlacementSubmission.subscribe(this, [](const ObjectPlacementArgs& placed) {
    CameraScroller* camera = placed.Ent ? CameraScroller::main(placed.Ent->scene()) : nullptr;
    if (camera && placed.Confirmed) glideTo(*camera, *placed.Ent, 1);
  });
}

void TutorialBase::showIsland(float zoom, float slowness) const {
  CameraScroller* camera = CameraScroller::main(menu().scene());
  if (camera) camera->FocusOnDefault(zoom, slowness);
}

Routine<> TutorialBase::leadTo(const EntityStatic& thing, Words words, float slowness) {
  locks().closeMenus();
  const Ref<UIGameEntity> view = co_await findView(thing);
  letTouch({&thing});  // at once: quick ones do not wait for words and arrow
  if (words == Words::first) co_await say();
  co_await lookAt(view, slowness);
  pointAt(view->object());
  if (words == Words::last) co_await say();
}

int TutorialBase::queuedIn(const EntityStatic& structure) {
  const auto found = structureAmong(placed(structure));
  return found ? found->craftingQueue.internalQueueCount() : 0;
}

int TutorialBase::finishedIn(const EntityStatic& structure) {
  const auto found = structureAmong(placed(structure));
  return found ? craftingProgress(*found, GameServerState::Instance().getTime()).complete : 0;
}

std::vector<UIMonster*> TutorialBase::FindAllMonstersUI() {
  const Grid* grid = GameStateManager::Instance().grid.get();
  return grid ? grid->all<UIMonster>() : std::vector<UIMonster*>();
}

std::vector<UIStructure*> TutorialBase::FindAllStructuresUI() {
  const Grid* grid = GameStateManager::Instance().grid.get();
  return grid ? grid->all<UIStructure>() : std::vector<UIStructure*>();
}

void TutorialBase::ActivateMonster(const EntityStatic& kind, bool active) {
  auto* monster = dynamic_cast<UIMonster*>(viewOf(kind));
  if (!monster) return;
  monster->object().setActive(active);
  monster->setMute(!active);
}

Routine<> TutorialBase::SpawnEntity(const EntityStatic& thing) {
  const Ref<Grid> grid = GameStateManager::Instance().grid;
  if (!grid) co_return;
  const GridSpot spot = grid->ScreenPointToGrid(Vec2(grid->engine().input().screen().size / 2));
  const Ref<GridChunk> chunk = spot.chunk;
  const Ref<UIGameEntity> view = co_await grid->CreateEntityAt(thing, spot.chunk, spot.cell, false, false);
  if (!view || !chunk) co_return;
  ActionResult bought{.code = ValidationCode::INVALID_LOCATION};
  if (grid->CanEntityBePlaced(*view, *chunk, spot.cell)) {
    bought = act<GameEntityBuy>({}, thing.getDatabaseID(), GameStateManager::Instance().GetCurrentIslandId(),
                                chunk->chunkId(), spot.cell.x, spot.cell.y, false);
  }
  if (!bought) co_return grid->DestroyGameEntity(*view);
  view->setInstanceItem(bought.command->placed);
  grid->PlaceGameEntityAt(*chunk, spot.cell, *view);
}

// --- menus

SceneObject* TutorialBase::contextButton(std::string_view name) {
  SceneObject* button = UIManager::Instance()->hud->contextbar_->GetButtonObject(name);
  return button && button->require<ContextBarButtonScript>().Enabled() ? button : nullptr;
}

}  // namespace quav
