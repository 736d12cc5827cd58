#include "menus/airship/skyboat_reward_collect_menu.h"

#include "client/game_server_state.h"
#include "client/server/command_sender.h"
#include "commands/orders/ordering.h"
#include "engine/animator/animator.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "island/structures/ui_airship.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_surroundings.h"

namespace quav {

void SkyboatRewardCollectMenu::describe(TypeBuilder<SkyboatRewardCollectMenu>& type) {
  type.base<MenuScript>();
  type.needs<&SkyboatRewardCollectMenu::chest_>();
  type.operation("OpenChest", &SkyboatRewardCollectMenu::OpenChest);
}

void SkyboatRewardCollectMenu::Init() {
  MenuScript::Init();
  HudPort::current().Disable();
}

Routine<> SkyboatRewardCollectMenu::open() {
  chest_->setUsable(false);
  chest_->object().require<Animator>().setTrigger("Open");
  co_await seconds(0.5);
  if (isClosing() || !target) co_return;
  auto& airship = target->require<UIAirship>();
  if (act<GameOrderComplete>({.source = &chest_->object()}, airship.InstanceId())) {
    GameServerState::Instance().sender->internalForceCommandsNow();
    airship.Poll();
  }
  CloseMenu();
}

void SkyboatRewardCollectMenu::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
  if (target) MenuSurroundings::current().deselect(*target);
}

}  // namespace quav
