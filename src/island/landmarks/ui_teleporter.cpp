#include "island/landmarks/ui_teleporter.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/overlay/monster_display_widget.h"
#include "island/popups/teleporter_transition.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/ui_manager.h"

namespace quav {

void UITeleporter::describe(TypeBuilder<UITeleporter>& type) {
  type.base<UIStructure>();
  type.fields<&UITeleporter::teleportMonsterDisplayTemplate_,
              &UITeleporter::teleportTransitionTemplateRef_>();
}

bool UITeleporter::IsBusy() const { return structure() && structure()->craftingQueue.peek(); }

bool UITeleporter::isDone() const {
  return IsBusy() && craftingProgress(*structure(), GameServerState::Instance().getTime()).complete > 0;
}

void UITeleporter::UpdateCraftingProgress() {
  UIStructure::UpdateCraftingProgress();
  if (isDone()) hideTraveller();
  const bool isOwn = !GameServerState::Instance().isVisiting();
  HudPort::current().ShowFeature(HudFeature::teleporter, isOwn && isDone());
}

void UITeleporter::OnDestroyed() {
  HudPort::current().ShowFeature(HudFeature::teleporter, false);
  hideTraveller();
  UIStructure::OnDestroyed();
}

// --- a tap

void UITeleporter::Select() {
  Tick();
  if (AllowTouch && isDone()) return CollectRewards();
  UIStructure::Select();
}

void UITeleporter::Deselect() {
  UIStructure::Deselect();
  hideTraveller();
}

void UITeleporter::DisplayMenu() {
  if (!IsBusy()) return UIStructure::DisplayMenu();
  const auto traveller = resultsTeleportCollect(*structure()).monster;
  if (teleporterMonsterDisplay_ || !traveller) return;
  teleporterMonsterDisplay_ = MonsterDisplayWidget::show(*teleportMonsterDisplayTemplate_, *this, *traveller);
}

void UITeleporter::hideTraveller() {
  if (teleporterMonsterDisplay_) teleporterMonsterDisplay_->Hide();
  teleporterMonsterDisplay_ = nullptr;
}

// --- the player goes with who has arrived

void UITeleporter::CollectRewards() {
  if (!leaving_.running()) leaving_ = startRoutine(sendOff());
}

Routine<> UITeleporter::sendOff() {
  hideTraveller();
  GameServerState::Instance().uiPlayer->hiddenObjectState.RemoveAllCrystals();
  const TeleportResults trip = resultsTeleportCollect(*structure());
  const auto monster = std::dynamic_pointer_cast<Monster>(trip.monster);
  if (!monster || !monster->getMonsterStatic()) co_return;
  const InputLock lock;
  const auto source = co_await WaitForObjLoadRequest(teleportTransitionTemplateRef_);
  const auto menus = UIManager::Instance();
  if (!source || !menus) co_return;
  source->copy(scene(), menus->frontPopupRoot.get())
      .require<TeleporterTransition>()
      .TransitionToIsland(InstanceId(), *monster, trip.islandId);
}

}  // namespace quav
