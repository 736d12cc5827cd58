#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/routine.h"
#include "foundation/content/object_ref.h"
#include "island/grid/grid_chunk.h"
#include "island/grid/object_placement_args.h"
#include "model/player/entities/inventory_entity.h"
#include "model/player/entities/world_entity.h"

namespace quav {

class EntityStatic;
class MonsterStatic;
class SelectionContextStatic;
class ServerCommand;
class Template;
class WorldEntityStatic;
enum class ValidationCode : std::int32_t;

bool isOnHud(Vec2 point);               // of the screen
float slipLimit(const Engine& engine);  // how many pixels a finger may slip in a tap

// A cell of an island, as a ray or a finger has found it; without a chunk there is none.
struct GridSpot {
  GridChunk* chunk = nullptr;
  IVec2 cell{-1};
  Vec2 ground{-1};  // the same in cells and parts of one
};

// A view whose coins can be collected along with all others.
class CoinMaker {
 public:
  virtual ~CoinMaker() = default;
  virtual std::int64_t TotalCollectableCoins() const = 0;  // 0 while there is nothing to be had
  virtual void CollectCoin(bool silent) = 0;
};

// The island that is shown: its ground, the views of all that stands there, what the player has selected, and
// the one thing that they hold in their hand. Its source files: `grid` selects and finds, `grid_placement`
// moves, `grid_trade` buys, sells and stores, `grid_views` makes the views.
//
// Something new gets its place like this:
//
//   const ObjectPlacementArgs placed = co_await grid.letPlace(*entry, chunk, cell);
//   if (!placed.Confirmed) co_return;
//   if (!act<...>(...)) co_return grid.CancelPlaceGameEntity();
//   placed.Ent->setInstanceItem(...);
//   grid.PlaceGameEntity();
class Grid : public Component {
 public:
  static void describe(TypeBuilder<Grid>& type);

  // --- what stands here, what the player holds included
  UIGameEntity* view(std::int32_t instanceId) const;  // none when it is not on a cell
  // All views of a class, or of one derived from it, chunk by chunk: all<UIMonster>(), first<UICave>().
  template <class View>
  std::vector<View*> all() const;
  template <class View>
  View* first() const;
  UIGameEntity* Castle() const;                        // one that can still grow, if there is one
  std::vector<const MonsterStatic*> PlacableMonsters;  // all who could

  // --- the ground
  std::vector<Ref<GridChunk>> chunks;
  GridChunk* chunk(std::int32_t gridId) const;  // none when the island has none of that id
  GridSpot CastRayToGrid(const Ray& ray) const;
  GridSpot ScreenPointToGrid(Vec2 point, bool castThroughHud = false) const;  // none on the HUD
  GridSpot DoTouch() const;                                                   // under the first finger

  // --- selecting. One view at a time, which ends when the camera is moved or a button of the HUD is pressed
  Ref<UIGameEntity> SelectedEntity, PreviouslySelectedEntity;
  // With `doSelect` the view answers, as if it had been tapped.
  bool AttemptSelectEntity(UIGameEntity* view, bool ignoreChecks = false, bool doSelect = true);
  void DeselectEntity();
  void CloseMenus();  // of all views, whatever is selected
  bool AllowTouch(const UIGameEntity& view) const;
  void SetSelectionContext(std::shared_ptr<SelectionContextStatic> context);  // none for the island's own
  bool gridTouchable = true;   // otherwise touches and deselecting do nothing
  Event<> GridObjectSelected;  // another one than before
  // Whoever listens gets what is tapped, or none, and nothing is selected.
  Event<SceneObject*> ObjectSelectionForwarding;

  // --- moving. What is being placed hangs below a chunk and follows the finger
  Ref<UIGameEntity> MovingEntity;
  void LiftGameEntity(UIGameEntity& view, bool doFocus);
  void moveTo(GridChunk& chunk, IVec2 cell);
  void dragTo(Vec2 finger);
  void dropDragged();     // the finger has left it, wherever that was
  void moveToFreeCell();  // the nearest, unless it fits where it is
  void FlipMovingObject();
  void ConfirmPlaceObject() { endPlacement(true); }
  void CancelPlaceObject() { endPlacement(false); }
  void SendObjectPlacementSubmission(const ObjectPlacementArgs& placed);  // as somebody else has decided
  Event<UIGameEntity&> GridObjectLifted;
  Event<const ObjectPlacementArgs&> ObjectPlacementSubmission;  // confirmed or cancelled, for those who watch

  // Who answers for the placement that is going on, and is told how it ends. What is confirmed they place, or
  // take back; a cancelled view is back already, or gone. When the owner is gone, nothing can be confirmed.
  using Decision = std::function<void(const ObjectPlacementArgs&)>;
  void whenPlaced(const Tracked& owner, Decision decide);
  // The same as a wait, which goes on in the frame of the answer.
  Routine<ObjectPlacementArgs> placement();
  // Puts something new into the player's hand, as near to that cell as it has room and can be seen, and the
  // camera follows. A placeholder stands in for what is still to be loaded.
  Routine<UIGameEntity*> putIntoHand(const EntityStatic& entry, GridChunk& chunk, IVec2 cell,
                                     bool useLoadingEntity = false);
  // The same, and waits for where it goes.
  Routine<ObjectPlacementArgs> letPlace(const EntityStatic& entry, GridChunk* chunk, IVec2 cell,
                                        bool useLoadingEntity = false);

  // Where it has room and neither hides others nor is hidden, as near to that cell as can be. On other land
  // when that is crowded, and the cell itself when all is full.
  GridSpot freeCellNear(const WorldEntityStatic& entry, GridChunk& wanted, IVec2 cell) const;

  // --- the answers
  bool CanEntityBePlaced(const UIGameEntity& view, const GridChunk& chunk, IVec2 cell) const;
  GridObject* PlaceGameEntity();  // what the player holds, and owns now; none when there is no room
  void CancelPlaceGameEntity();   // back to where it stood; what is not the player's goes
  // For the price that was promised by such a command.
  void PurchaseNewEntity(const ObjectPlacementArgs& placed,
                         const std::shared_ptr<const ServerCommand>& promised = nullptr);
  // Of something new. Tells what can be done about missing beds; others explain themselves.
  bool explainsRefusal(ValidationCode code) const;
  void PlaceFromStorage(const ObjectPlacementArgs& placed);
  Event<Grid&, UIGameEntity*, bool> ObjectPlacementSuccessful;  // from storage; whether it was

  // --- views without the player's hand
  GridObject* PlaceGameEntityAt(GridChunk& chunk, IVec2 cell, UIGameEntity& view,
                                bool ignoreValidPlacementCheck = false, bool fromLoadingEntity = false);
  void DestroyGameEntity(UIGameEntity& view);
  Event<UIGameEntity&> UIGameEntityCreated;  // each time that a view is put on a cell

  // --- selling and storing, as the player has decided; what comes of it flies to the HUD
  void SellGameEntity(UIGameEntity& view, const std::shared_ptr<ServerCommand>& sale);
  void StoreGameEntity(const std::vector<UIGameEntity*>& views);
  void StoreGameEntityOnce(UIGameEntity& view);  // whatever is being done with it
  void StoreEntity(UIGameEntity& view);          // and nobody is told

  // --- coins of all who have some; they register while they do
  void RegisterCollectableEntities(UIGameEntity& view);
  void UnregisterCollectableEntites(UIGameEntity& view);
  void CollectAllCoinsFromGrid();
  std::int64_t TotalCollectableCoinsFromGrid() const;
  // Who stands for all of that kind here: the first that the player had. None when there is none.
  WorldEntityPtr GetEntityForCoinCollection(const EntityStatic& entry) const;

  // --- making the views of the player's things
  void SyncGridToData();  // all of them anew
  void LoadWorldEntitiesForGridChunk(GridChunk& chunk);
  // None when there is no template. The view is not on the grid yet.
  Routine<UIGameEntity*> CreateEntityFromData(const EntityStatic& entry, bool useLoadingEntity = false);
  // In the player's hand when it is moving.
  Routine<UIGameEntity*> CreateEntityAt(const EntityStatic& entry, GridChunk* chunk, IVec2 cell,
                                        bool isMoving, bool useLoadingEntity);
  bool SyncToGridComplete = false;
  bool GridEntitiesLoaded = false;  // all have appeared, once at least
  Event<> AllEntitiesLoaded, DataSyncComplete;

  // Hold one while something of a view is loading: the island's song waits for it.
  using AsyncLoad = std::shared_ptr<const void>;
  [[nodiscard]] AsyncLoad StartAsyncLoad() const { return asyncLoads_; }
  bool HasAsyncLoads() const { return asyncLoads_.use_count() > 1; }

  // --- from the island's template
  float tileWidth = 1, tileHeight = 1;
  float minZoom = 0.35f, maxZoom = 1;
  bool updateBoundingArea = false;  // by the zoom, within these limits
  float boundingXMin = 0, boundingXMax = 0, boundingZMin = 0, boundingZMax = 0;
  Ref<SceneObject> defaultGroundPt;  // where the camera looks first
  bool ignorePositionalGridSorting = false;
  std::shared_ptr<Template> availableGridVisualTemplate;  // marks a free cell

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // --- touches
  void press(Vec2 point);
  void touchMoving();
  void tap(Vec2 point);
  void pressToMove();
  void cameraMoved();
  void hudButtonPressed();
  void dropSelection();  // also where nothing may be touched

  // --- moving
  void endPlacement(bool confirmed);
  void takeIntoHand(UIGameEntity& view, GridChunk& chunk, IVec2 cell);
  void putAway();
  void letGo();
  void moveGridObject(const ObjectPlacementArgs& placed);
  void showOverlay();
  void colourOverlay();
  void hideOverlay();

  // --- buying and storing
  bool store(UIGameEntity& view, InventoryEntityList& gains);
  void tellLikes(std::int32_t instanceId, bool isNear) const;

  // --- views
  Routine<> syncGridToData();
  Routine<> loadChunk(Ref<GridChunk> chunk, std::vector<WorldEntityPtr> entities);
  TemplateRef templateOf(const EntityStatic& entry, bool isPlaceholder) const;
  Routine<std::vector<std::shared_ptr<Template>>> loadTemplates(std::vector<WorldEntityPtr> entities);
  Routine<std::shared_ptr<Template>> findTemplate(const EntityStatic& entry, bool isPlaceholder);
  UIGameEntity* makeView(const std::shared_ptr<Template>& source, const EntityStatic& entry);
  Routine<> swapLoadingEntity(Ref<UIGameEntity> placeholder);
  void tellWhenLoaded();

  std::map<std::int32_t, Ref<UIGameEntity>> islandEntityMap_;  // by instance id
  std::set<Ref<UIGameEntity>> collectable_;

  std::shared_ptr<SelectionContextStatic> defaultSelectionContext_, selectionContext_;
  // Where the finger came down, unless on the HUD: the island moves along when it slips.
  std::optional<Vec3> pressedGround_;
  Vec2 pressSpeed_{0};         // of that finger, in pixels a second
  bool isPressLocked_ = true;  // until a finger comes down anew

  // --- the placement that is going on
  Liveness decisionOwner_;
  Decision decide_;
  Ref<GridChunk> movingChunk_;
  IVec2 movingCell_{0};
  std::shared_ptr<Template> gridOverlayTemplate_;
  Ref<SceneObject> overlay_;

  TemplateRef monsterTemplate_, loadingMonsterTemplate_, loadingDecorationTemplate_,
      loadingStructureTemplate_;
  TemplateRef plainTemplate_;                                 // for what has no look of its own yet
  std::map<std::string, std::weak_ptr<Template>> templates_;  // by path, while views made of them live
  RoutineHandle sync_;
  std::map<Ref<GridChunk>, RoutineHandle> chunkLoads_;
  std::set<Ref<GridChunk>> waiting_;  // open chunks whose views nobody has begun to make
  std::set<Ref<UIGameEntity>> appearing_;
  bool isLoading_ = false;  // AllEntitiesLoaded is still to come
  AsyncLoad asyncLoads_ = std::make_shared<char>();
};

// ------------------------------------------------------------------------------------------------------------

template <class View>
std::vector<View*> Grid::all() const {
  std::vector<View*> found;
  for (const Ref<GridChunk>& chunk : chunks) {
    if (!chunk) continue;
    for (View* view : chunk->object().template allInChildren<View>(Inactive::include)) found.push_back(view);
  }
  return found;
}

template <class View>
View* Grid::first() const {
  for (const Ref<GridChunk>& chunk : chunks) {
    View* view = chunk ? chunk->object().template getInChildren<View>(Inactive::include) : nullptr;
    if (view) return view;
  }
  return nullptr;
}

}  // namespace quav
