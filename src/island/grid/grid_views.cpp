#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/entities/ui_game_entity.h"
#include "island/entities/ui_loading_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"

namespace quav {
namespace {

std::vector<WorldEntityPtr> itemsOf(const GridChunk& chunk) {
  std::vector<WorldEntityPtr> items;
  const auto& player = GameServerState::Instance().uiPlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  const WorldEntityMap* placed = player ? player->getGridItems(island, chunk.chunkId()) : nullptr;
  if (placed) {
    for (const auto& [id, item] : *placed) items.push_back(item);
  }
  return items;
}

}  // namespace

// --- all views anew

void Grid::SyncGridToData() {
  if (sync_.running()) {
    Log::routineWarning("*** Cancelled previous SyncGridToData ***");
    sync_.stop();
  }
  // What the player holds belongs to the old player.
  putAway();
  for (auto& [chunk, load] : std::exchange(chunkLoads_, {})) load.stop();
  waiting_.clear();
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  for (const Ref<GridChunk>& chunk : chunks) {
    if (IsGridUnlocked(island, chunk->chunkId())) waiting_.insert(chunk);
  }
  isLoading_ = true;
  SyncToGridComplete = false;
  sync_ = startRoutine(syncGridToData());
}

Routine<> Grid::syncGridToData() {
  co_await nextFrame();
  DeselectEntity();
  dropSelection();  // where a lesson lets nothing be touched it is still there, and its buttons would stay
  for (UIGameEntity* view : all<UIGameEntity>()) DestroyGameEntity(*view);
  islandEntityMap_.clear();
  appearing_.clear();
  Log::info("Loading Entities for island={}", GameStateManager::Instance().GetCurrentIslandId());
  std::vector<WorldEntityPtr> all;
  for (const Ref<GridChunk>& chunk : waiting_) {
    if (chunk) std::ranges::copy(itemsOf(*chunk), std::back_inserter(all));
  }
  const auto templates = co_await loadTemplates(std::move(all));  // kept until all views are made of them
  for (const Ref<GridChunk>& chunk : std::vector(chunks)) {
    // A new level may have opened it meanwhile.
    const bool isNew = chunk && !chunkLoads_.contains(chunk) &&
                       IsGridUnlocked(GameStateManager::Instance().GetCurrentIslandId(), chunk->chunkId());
    if (isNew || waiting_.contains(chunk)) co_await loadChunk(chunk, itemsOf(*chunk));
  }
  engine().assets().releaseUnused();
  SyncToGridComplete = true;
  DataSyncComplete();
}

void Grid::LoadWorldEntitiesForGridChunk(GridChunk& chunk) {
  chunkLoads_[chunk].stop();
  for (UIGameEntity* view : chunk.object().allInChildren<UIGameEntity>(Inactive::include)) {
    if (MovingEntity.get() != view) DestroyGameEntity(*view);
  }
  isLoading_ = true;
  chunkLoads_[chunk] = startRoutine(loadChunk(chunk, itemsOf(chunk)));
}

Routine<> Grid::loadChunk(Ref<GridChunk> chunk, std::vector<WorldEntityPtr> entities) {
  waiting_.erase(chunk);
  const auto templates = co_await loadTemplates(entities);
  WorkBudget budget;
  for (const WorldEntityPtr& entity : entities) {
    const auto* entry = dynamic_cast<const WorldEntityStatic*>(entity->staticData.Object());
    UIGameEntity* view = entry ? co_await CreateEntityFromData(*entry) : nullptr;
    if (!view) continue;
    appearing_.insert(view);
    view->OnIntroScaleComplete.subscribe(this, [this](UIGameEntity& shown) { appearing_.erase(shown); });
    view->setInstanceItem(entity);
    if (!PlaceGameEntityAt(*chunk, {entity->x, entity->y}, *view, true)) DestroyGameEntity(*view);
    co_await budget;
  }
}

// Asked every frame: whatever keeps a view from appearing, the island gets ready without it.
void Grid::tellWhenLoaded() {
  if (!isLoading_ || !waiting_.empty()) return;
  for (const auto& [chunk, load] : chunkLoads_) {
    if (load.running()) return;
  }
  std::erase_if(appearing_, [](const Ref<UIGameEntity>& view) { return !view; });
  if (!appearing_.empty() || !SyncToGridComplete) return;
  isLoading_ = false;
  GridEntitiesLoaded = true;
  AllEntitiesLoaded();
}

// --- one view

TemplateRef Grid::templateOf(const EntityStatic& entry, bool isPlaceholder) const {
  TemplateRef source;
  if (entry.getType() == EntityType::MONSTER) {
    source = isPlaceholder ? loadingMonsterTemplate_ : monsterTemplate_;
  } else if (const auto* decoration = dynamic_cast<const DecorationStatic*>(&entry)) {
    source = isPlaceholder ? loadingDecorationTemplate_ : decoration->InstanceTemplate;
  } else if (const auto* structure = dynamic_cast<const StructureStatic*>(&entry)) {
    source = isPlaceholder ? loadingStructureTemplate_ : structure->InstanceTemplate;
  }
  return source ? source : plainTemplate_;
}

// Those who are needed together do not wait for each other.
Routine<std::vector<std::shared_ptr<Template>>> Grid::loadTemplates(std::vector<WorldEntityPtr> entities) {
  std::map<std::string, WaitForObjLoadRequest<Template>> loads;
  for (const WorldEntityPtr& entity : entities) {
    const TemplateRef source = entity->staticData ? templateOf(*entity->staticData, false) : TemplateRef();
    if (source && templates_[source.guid].expired()) loads.try_emplace(source.guid, source);
  }
  std::vector<std::shared_ptr<Template>> loaded;
  for (const auto& [path, load] : loads) {
    if (load.keepWaiting()) co_await load;
    loaded.push_back(load.Result());
    templates_[path] = loaded.back();
  }
  co_return loaded;
}

Routine<std::shared_ptr<Template>> Grid::findTemplate(const EntityStatic& entry, bool isPlaceholder) {
  const TemplateRef source = templateOf(entry, isPlaceholder);
  if (!source) co_return nullptr;
  if (auto known = templates_[source.guid].lock()) co_return known;
  const auto loaded = co_await WaitForObjLoadRequest(source);
  templates_[source.guid] = loaded;
  co_return loaded;
}

UIGameEntity* Grid::makeView(const std::shared_ptr<Template>& source, const EntityStatic& entry) {
  SceneObject& made = source->copy(scene(), &object());
  made.setName(entry.entityName);
  auto* view = made.get<UIGameEntity>();
  if (!view) {
    Log::error("The template {} has no view", source->path());
    made.destroy();
    return nullptr;
  }
  view->madeFrom = source;
  view->grid = this;
  view->Init(entry);
  return view;
}

Routine<UIGameEntity*> Grid::CreateEntityFromData(const EntityStatic& entry, bool useLoadingEntity) {
  const auto source = co_await findTemplate(entry, useLoadingEntity);
  UIGameEntity* view = source ? makeView(source, entry) : nullptr;
  if (view && useLoadingEntity) view->Show();
  co_return view;
}

Routine<UIGameEntity*> Grid::CreateEntityAt(const EntityStatic& entry, GridChunk* chunk, IVec2 cell,
                                            bool isMoving, bool useLoadingEntity) {
  if (!chunk || cell.x < 0 || cell.y < 0) co_return nullptr;
  const Ref<GridChunk> place = chunk;
  UIGameEntity* view = co_await CreateEntityFromData(entry, useLoadingEntity);
  if (!view || !place) co_return nullptr;
  if (isMoving) {
    putAway();
    DeselectEntity();
    SelectedEntity = view;
    view->object().setParent(&place->object(), Keep::localPlace);
    takeIntoHand(*view, *place, cell);
    view->StartMoving();
    view->BeginDrag();
    view->Show();
  }
  co_return view;
}

// A placeholder that the player has lifted meanwhile is swapped when it is placed again.
Routine<> Grid::swapLoadingEntity(Ref<UIGameEntity> placeholder) {
  const EntityStatic& entry = *placeholder->staticData;
  const auto source = co_await findTemplate(entry, false);
  auto* loading = source ? dynamic_cast<UILoadingEntity*>(placeholder.get()) : nullptr;
  if (!loading) co_return;
  co_await loading->startRoutine(loading->OnLoadComplete());
  const GridObject* place = placeholder ? placeholder->GridObj() : nullptr;
  if (!place || !place->gridChunk) co_return;
  const Ref<GridChunk> chunk = place->gridChunk;
  const IVec2 cell = place->cell;
  const WorldEntityPtr item = placeholder->InstanceItem();
  if (placeholder->IsSelected()) dropSelection();  // its buttons would stay, and do nothing
  DestroyGameEntity(*placeholder);
  UIGameEntity* view = makeView(source, entry);
  if (!view) co_return;
  view->setInstanceItem(item);
  PlaceGameEntityAt(*chunk, cell, *view, true, true);
}

}  // namespace quav
