#include "world/fog_handler.h"

#include "engine/animator/animator.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_object.h"
#include "model/rules/placement.h"
#include "ui/core/ui_manager.h"
#include "ui/hud/hud_script.h"
#include "views/sounds/audio_manager.h"
#include "world/camera_scroller.h"
#include "world/game_state_manager.h"
#include "world/grid.h"

namespace quav {

void FogHandler::describe(TypeBuilder<FogHandler>& type) {
  type.base<Component>();
  type.fields<&FogHandler::targetRoot_, &FogHandler::sfx_>();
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
  UIManager::Instance()->hud->PlayerLevelUp.subscribe(this, [this](std::int32_t) {
    if (targetRoot_ && targetRoot_->isActive() && chunk_->Owner()->SyncToGridComplete && isUnlocked())
      UnlockIsland();
  });
}

bool FogHandler::isUnlocked() const {
  return IsGridUnlocked(GameStateManager::Instance().GetCurrentIslandId(), chunk_->chunkId());
}

void FogHandler::showAsItIs() {
  if (targetRoot_ && chunk_) targetRoot_->setActive(!isUnlocked());
}

void FogHandler::UnlockIsland() {
  AudioManager::PlaySound(sfx_, AudioManager::SoundContext::ANY);
  if (auto* animator = targetRoot_->getInChildren<Animator>()) animator->setTrigger("DisperseFog");
  if (CameraScroller* camera = CameraScroller::main(scene())) {
    const Vec3 middle = chunk_->middleOf({0, 0}, {chunk_->gridWidth(), chunk_->gridHeight()});
    camera->FocusOn(object().transform().pointToWorld(middle), camera->maxZoom, 3);
  }
  chunk_->Owner()->LoadWorldEntitiesForGridChunk(*chunk_);
}

}  // namespace quav
