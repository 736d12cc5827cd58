#include "island/entities/highlight_on_unlock.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/grid/area_opening.h"
#include "island/structures/ui_structure.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/player/player_state.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void HighlightOnUnlock::describe(TypeBuilder<HighlightOnUnlock>& type) {
  type.base<Component>();
  type.fields<&HighlightOnUnlock::particleEffect_, &HighlightOnUnlock::sfx_, &HighlightOnUnlock::time_>();
}

void HighlightOnUnlock::OnStarted() {
  target_ = object().get<UIStructure>();
  const GameServerState& game = GameServerState::Instance();
  if (!target_ || !target_->staticData || game.isVisiting()) return destroy();
  const std::int32_t level = game.activePlayer->info.level, opensAt = target_->staticData->level;
  // What comes with land that opens just now is as new as the land.
  const bool isNew = level == opensAt && CameraLead::isTaken();
  if (level >= opensAt && !isNew) return destroy();
  target_->showLocked(true);
  if (isNew) {
    showing_ = startRoutine(highlight());
  } else {
    startRoutine(waitForLevel());
  }
}

// The island may be there before the HUD is.
Routine<> HighlightOnUnlock::waitForLevel() {
  co_await until(UIManager::Exists);
  HudPort::current().PlayerLevelUp.subscribe(this, [this](std::int32_t level) {
    if (level >= target_->staticData->level && !showing_.running()) showing_ = startRoutine(highlight());
  });
}

Routine<> HighlightOnUnlock::highlight() {
  constexpr float zoom = 0.4f, slowness = 1.75f;
  co_await until(CameraLead::isFree);
  const CameraLead lead;
  if (CameraScroller* camera = CameraScroller::main(scene())) {
    camera->FocusOn(object(), Vec2(0, static_cast<float>(target_->height()) / 2), zoom, slowness);
    co_await arrivalOfCamera(scene());
  }
  target_->showLocked(false);
  if (particleEffect_) {
    particleEffect_->copy(scene(), &object()).transform().setPosition(target_->NotificationOffset());
  }
  AudioManager::PlaySound(sfx_, AudioManager::SoundContext::ANY);
  co_await seconds(time_);
  destroy();
}

}  // namespace quav
