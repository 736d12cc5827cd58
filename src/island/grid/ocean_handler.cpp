#include "island/grid/ocean_handler.h"

#include "engine/audio/audio_clip.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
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
namespace {

void fade(SceneObject& shore, float to, double duration, double delay) {
  auto* tween = shore.get<TweenAlpha>();
  if (!tween) return;
  tween->from = to == 0 ? 1 : 0;
  tween->to = to;
  tween->duration = duration;
  tween->delay = delay;
  if (to == 0) tween->onFinishedOnce.subscribe(tween, [tween] { tween->object().setActive(false); });
  tween->playFromStart();
}

}  // namespace

void OceanHandler::describe(TypeBuilder<OceanHandler>& type) {
  type.base<Component>();
  type.fields<&OceanHandler::startingChunk_, &OceanHandler::oceanHeightLookup_, &OceanHandler::sfx_>();
}

void OceanHandler::OnStarted() {
  grid_ = object().getInParents<Grid>();
  positionTween_ = object().get<TweenPosition>();
  if (!grid_ || !startingChunk_) return;
  showAsItIs();
  grid_->DataSyncComplete.subscribe(this, &OceanHandler::showAsItIs);
  startRoutine(listenToLevels());
}

Routine<> OceanHandler::listenToLevels() {
  co_await until(UIManager::Exists);
  HudPort::current().PlayerLevelUp.subscribe(this, &OceanHandler::UIManager_PlayerLevelUp);
}

bool OceanHandler::isUnlocked(const GridChunk& chunk) {
  return IsGridUnlocked(GameStateManager::Instance().GetCurrentIslandId(), chunk.chunkId());
}

std::vector<GridChunk*> OceanHandler::floodedLand() const {
  std::vector<GridChunk*> land;
  for (const Ref<GridChunk>& chunk : grid_->chunks) {
    if (chunk && oceanHeightLookup_.contains(chunk->chunkId())) land.push_back(chunk.get());
  }
  return land;
}

const OceanHandler::OceanData* OceanHandler::TargetOceanData() const {
  const OceanData* lowest = oceanHeightLookup_.find(startingChunk_->chunkId());
  for (const GridChunk* chunk : floodedLand()) {
    const OceanData* data = oceanHeightLookup_.find(chunk->chunkId());
    if (isUnlocked(*chunk) && (!lowest || data->height < lowest->height)) lowest = data;
  }
  return lowest;
}

void OceanHandler::showAsItIs() {
  for (GridChunk* chunk : floodedLand()) chunk->setEnabled(isUnlocked(*chunk));
  const OceanData* target = TargetOceanData();
  if (!target) return;
  const Vec3 place = object().transform().position();
  object().transform().setPosition({place.x, target->height, place.z});
  for (const auto& [id, data] : oceanHeightLookup_) {
    if (data.waterEdge) data.waterEdge->setActive(&data == target);
  }
}

void OceanHandler::UIManager_PlayerLevelUp(std::int32_t level) {
  if (!grid_ || !grid_->SyncToGridComplete) return;
  GridChunk* last = nullptr;
  for (GridChunk* chunk : floodedLand()) {
    const bool isNew = !chunk->enabled() && isUnlocked(*chunk) && chunk->GridData->UnlockAtLevel <= level;
    if (isNew) UnlockGridChunk(*(last = chunk));
  }
  if (!last) return;
  falling_.stop();
  falling_ = startRoutine(lower(last));
}

void OceanHandler::UnlockGridChunk(GridChunk& chunk) {
  constexpr double fadeOutTime = 0.5, fadeInTime = 2;
  AudioManager::PlaySound(sfx_, AudioManager::SoundContext::ANY);
  chunk.setEnabled(true);
  for (const GridChunk* other : floodedLand()) {
    SceneObject* shore = oceanHeightLookup_.find(other->chunkId())->waterEdge.get();
    if (!shore) continue;
    if (shore->isActive()) {
      fade(*shore, 0, fadeOutTime, 0);
    } else if (other == &chunk) {
      shore->setActive(true);
      fade(*shore, 1, fadeInTime, positionTween_ ? positionTween_->duration : 0);  // once the sea is there
    }
  }
  grid_->LoadWorldEntitiesForGridChunk(chunk);
}

Routine<> OceanHandler::lower(Ref<GridChunk> chunk) {
  co_await until(CameraLead::isFree);
  const CameraLead lead;
  if (!co_await visitHatchery(grid_)) co_return;
  const Vec3 from = object().transform().position();
  const float height = oceanHeightLookup_.find(chunk->chunkId())->height;
  if (positionTween_) {
    positionTween_->from = from;
    positionTween_->to = {from.x, height, from.z};
    positionTween_->playFromStart();
  }
  showNewLand(*chunk);
  co_await arrivalOfCamera(scene());
}

}  // namespace quav
