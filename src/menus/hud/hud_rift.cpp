#include "menus/hud/hud_rift.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/util/utils.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_chromatic_rift.h"
#include "localization/vyk_localization.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/rift.h"
#include "model/rules/schedules/schedules.h"
#include "model/rules/work.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

UIGameEntity* shownRift() {
  const Grid* grid = GameStateManager::Instance().grid.get();
  UIChromaticRift* rift = grid ? grid->first<UIChromaticRift>() : nullptr;
  return rift && rift->IsVisible() ? rift : nullptr;
}

bool hasResult(std::int32_t structureId) {
  const GameServerState& game = GameServerState::Instance();
  const auto found = game.activePlayer->findItemInstance(structureId);
  const auto* structure = dynamic_cast<const Structure*>(found.get());
  const int queued = structure ? structure->craftingQueue.internalQueueCount() : 0;
  return queued > 0 && craftingProgress(*structure, game.getTime()).complete >= queued;
}

}  // namespace

void HudRift::describe(TypeBuilder<HudRift>& type) {
  type.base<Component>();
  type.needs<&HudRift::riftTimer_, &HudRift::riftNotification_>();
}

void HudRift::OnStarted() {
  GameStateManager& world = GameStateManager::Instance();
  world.IslandLoadComplete.subscribe(this, &HudRift::checkForNewRift);
  world.arrivals.Arrived.subscribe(this, &HudRift::checkForNewRift);
}

void HudRift::OnFrame() {
  if (engine().time() < nextUpdate_) return;
  nextUpdate_ = engine().time() + 1;
  updateRift();
}

void HudRift::updateRift() {
  const auto schedules = Schedules::Instance();
  bool isOpen = false, isReady = false;
  std::int64_t remaining = 0;
  if (schedules && isRiftUnlocked()) {
    const UIGameEntity* here = shownRift();
    const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
    isOpen = here ? schedules->IsAnyRiftOpenOnIsland(island) : schedules->IsAnyRiftOpen();
    remaining = here ? schedules->GetShortestRiftTimeOnIsland(island) : schedules->GetShortestRiftTime();
    isReady = here ? hasResult(here->InstanceId())
                   : std::ranges::any_of(GameServerState::Instance().activePlayer->findRifts(), hasResult);
  }
  HudPort::current().ShowFeature(HudFeature::rift, isOpen || isReady);
  riftNotification_->setActive(isReady);
  if (isOpen) {
    riftTimer_->setText(Utils::FormatTimePXNFormat(remaining));
  } else if (isReady) {
    riftTimer_->setText(VykLocalization::getString("CHROMATIC_RIFT_CLOSED_SHORT"));
  }
}

void HudRift::checkForNewRift() {
  const UIGameEntity* rift = isRiftUnlocked() ? shownRift() : nullptr;
  const auto schedules = Schedules::Instance();
  if (!rift || rift->grid->SelectedEntity) return;  // who has come for something else is shown it next time
  if (!schedules || !schedules->SetRiftSeen(GameStateManager::Instance().GetCurrentIslandId())) return;
  if (CameraScroller* camera = CameraScroller::main(scene())) camera->lookAt(rift->object());
  GameServerState::Instance().saveScheduleData();
}

}  // namespace quav
