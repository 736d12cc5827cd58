#include "island/grid/fog_handler.h"

#include "engine/animator/animator.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_object.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/area_opening.h"
#include "island/grid/grid.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/rules/placement.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void FogHandler::describe(TypeBuilder<FogHandler>& type) {
  type.base<Component>();
  type.fields<&FogHandler::targetRoot_, &FogHandler::sfx_, &FogHandler::auxilaryGrids_>();
}

void FogHandler::OnStarted() {
  chunk_ = object().get<GridChunk>();
  Grid* grid = chunk_ ? chunk_->Owner() : nullptr;
  if (!grid || !targetRoot_) return;
  showAsItIs();
  grid->DataSyncComplete.subscribe(this, [this] { showAsItIs(); });
  startRoutine(listenToLevels());
}

// The island may be there before the HUD is.
Routine<> FogHandler::listenToLevels() {
  co_await until(UIManager::Exists);
  HudPort::current().PlayerLevelUp.subscribe(this, &FogHandler::UIManager_PlayerLevelUp);
}

bool FogHandler::isUnlocked() const {
  return IsGridUnlocked(GameStateManager::Instance().GetCurrentIslandId(), chunk_->chunkId());
}

void FogHandler::showAsItIs() {
  const bool isOpen = isUnlocked();
  targetRoot_->setActive(!isOpen);
  for (const Ref<GridChunk>& chunk : land()) chunk->setEnabled(isOpen);
}

std::vector<Ref<GridChunk>> FogHandler::land() const {
  std::vector<Ref<GridChunk>> land{chunk_};
  for (const std::int32_t id : auxilaryGrids_) {
    if (GridChunk* chunk = chunk_->Owner()->chunk(id)) land.emplace_back(chunk);
  }
  return land;
}

void FogHandler::UIManager_PlayerLevelUp(std::int32_t level) {
  const bool isLying = targetRoot_ && targetRoot_->isActive() && !opening_.running();
  if (!isLying || !chunk_->GridData || !chunk_->Owner()->SyncToGridComplete) return;
  if (isUnlocked() && level >= chunk_->GridData->UnlockAtLevel) opening_ = startRoutine(disperse());
}

Routine<> FogHandler::disperse() {
  co_await until(CameraLead::isFree);
  const CameraLead lead;
  const bool isAnnounced = co_await visitHatchery(chunk_->Owner());
  if (!isAnnounced || !targetRoot_->isActive()) co_return;  // or a full sync was faster
  UnlockIsland();
  co_await arrivalOfCamera(scene());
  if (!targetRoot_->getInChildren<Animator>()) targetRoot_->setActive(false);  // its last state hides it
}

void FogHandler::UnlockIsland() {
  AudioManager::PlaySound(sfx_, AudioManager::SoundContext::ANY);
  if (auto* animator = targetRoot_->getInChildren<Animator>()) animator->setTrigger("DisperseFog");
  showNewLand(*chunk_);
  for (const Ref<GridChunk>& chunk : land()) {
    chunk->setEnabled(true);
    chunk->Owner()->LoadWorldEntitiesForGridChunk(*chunk);
  }
}

}  // namespace quav
