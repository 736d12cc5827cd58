#include "island/structures/ui_crystal_spawner.h"

#include "client/game_server_state.h"
#include "commands/exploring/hidden_objects.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/entities/ui_hidden_object.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/hidden_object_state.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/work_results.h"

namespace quav {

void UICrystalSpawner::InitOnGrid(GridObject& place) {
  UIStructure::InitOnGrid(place);
  const auto* spawner = dynamic_cast<const Structure*>(InstanceItem().get());
  GameServerState& game = GameServerState::Instance();
  if (!spawner || game.isVisiting()) return;
  // Those that an earlier view has made are among those that are due.
  game.activePlayer->hiddenObjectState.RemoveCrystals(InstanceId());
  amountSpawned_ = numEssencesSpawned_ = totalEssencesCollected_ = 0;
  forceSpawned_ = false;

  constexpr std::size_t essences = 2;  // behind the time, which takes two numbers
  const std::vector<std::int32_t>& data = spawner->craftingQueue.specializedData;
  if (data.size() > essences) {
    ServerTime start;
    start.read2ints(data);
    if (!game.getTime().isAfter(start.nextDay())) totalEssencesCollected_ = data[essences];
  }
  spawnWhatIsDue();
}

void UICrystalSpawner::Tick() {
  UIGameEntity::Tick();
  if (InitializedOnGrid && !isMoving()) spawnWhatIsDue();
}

void UICrystalSpawner::spawnWhatIsDue() {
  const GameServerState& game = GameServerState::Instance();
  auto* spawner = dynamic_cast<Structure*>(InstanceItem().get());
  // One that is at work keeps other numbers in place of the time.
  if (!spawner || game.isVisiting() || spawner->craftingQueue.peek()) return;
  const ServerTime now = game.getTime();
  const std::int32_t due = resultsCrystalSpawner(*spawner, *game.activePlayer, now).currentCount(now);
  for (std::int32_t i = amountSpawned_; i < due; ++i) SpawnCrystal();
  amountSpawned_ = due;  // fewer once some were collected
}

bool UICrystalSpawner::isAdmitted(const HiddenObjectStatic& kind) const {
  constexpr std::int32_t mostEssences = 2;
  const GameServerState& game = GameServerState::Instance();
  const bool admitsEssences = game.activePlayer->info.tutorialComplete &&
                              numEssencesSpawned_ < mostEssences &&
                              numEssencesSpawned_ + totalEssencesCollected_ < tuning().maxEssencesPerDay;
  if (!admitsEssences && tuning().isSeasonalEssence(kind.getDatabaseID())) return false;
  const auto collect = game.command<GameHiddenObjCollect>(
      kind.getDatabaseID(), std::int32_t{InstanceItem()->islandDatabaseId}, InstanceId());
  game.applyBestOffer(*collect);
  return !kind.getIsLocked(&collect->offer());
}

void UICrystalSpawner::SpawnCrystal() {
  constexpr std::size_t FIXED_SPAWN_INDEX = 10;
  PlayerState& player = *GameServerState::Instance().activePlayer;
  HiddenObjectState& crystals = player.hiddenObjectState;
  const WorldEntity& spawner = *InstanceItem();
  const IslandStatic* island = findDefinition<IslandStatic>(spawner.islandDatabaseId);
  if (!island) return;
  const auto places = crystals.getValidCrystalPlacements(
      player, *island, spawner.gridId, [this](const HiddenObjectStatic& kind) { return isAdmitted(kind); });
  if (places.empty()) return;
  const bool isFixed = std::exchange(forceSpawned_, false) && places.size() > FIXED_SPAWN_INDEX;
  const auto drawn = static_cast<std::size_t>(crystals.uiRng.rand(static_cast<std::int32_t>(places.size())));
  const GeneralInitialEntityPlacement& place = *places[isFixed ? FIXED_SPAWN_INDEX : drawn];
  if (place.entity->isLocked) ++numEssencesSpawned_;  // only an offer lets them appear
  startRoutine(CreateCrystalObject(crystals.SpawnCrystal(*island, place, InstanceId())));
}

Routine<> UICrystalSpawner::CreateCrystalObject(std::weak_ptr<HiddenObject> crystal) {
  const HiddenObjectStatic& kind = *crystal.lock()->staticData;
  if (!kind.TemplateInstance) co_return;
  const auto source = co_await WaitForObjLoadRequest(kind.TemplateInstance);
  const auto shown = crystal.lock();
  GridChunk* chunk = grid ? grid->chunk(InstanceItem()->gridId) : nullptr;
  if (!source || !shown || !chunk) co_return;
  SceneObject& made = source->copy(scene(), &chunk->object());
  made.setName(kind.entityName);
  made.transform().setWorldPosition(shown->pt);
  if (auto* view = made.get<UIHiddenObject>()) {
    view->madeFrom = source;
    view->grid = grid;
    view->HiddenObjInstance = crystal;
  }
}

Routine<> UICrystalSpawner::WaitForSpawnCommand() {
  GameServerState& game = GameServerState::Instance();
  const auto spawn =
      game.command<GameHiddenObjForceSpawn>(std::int32_t{InstanceItem()->islandDatabaseId}, InstanceId());
  while (!game.isValidCommand(*spawn, false)) co_await nextFrame();
  forceSpawned_ = true;
  game.commandExecute(spawn);
}

}  // namespace quav
