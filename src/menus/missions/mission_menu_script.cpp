#include "menus/missions/mission_menu_script.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "menus/missions/mission_details.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void MissionMenuScript::describe(TypeBuilder<MissionMenuScript>& type) {
  type.base<DropMenuScript>();
  type.needs<&MissionMenuScript::missionDetails_>();
}

void MissionMenuScript::Init() {
  missionDetails_->begun.subscribe(this, &MissionMenuScript::BeginMission);
  DropMenuScript::Init();
}

void MissionMenuScript::choiceChanged() {
  const auto ids = chosen();
  showAmount(ids.empty() ? nullptr : commandFor(ids.front()));
  if (ids.empty()) return missionDetails_->Hide();
  const Mission mission = missionWith(ids.front());
  missionDetails_->Show(mission.rewards, mission.seconds);
}

// The slot shows one picture, of which the structure may take several.
void MissionMenuScript::showAmount(const std::shared_ptr<ServerCommand>& command) {
  const SceneObject* slot = dropPoints.empty() ? nullptr : dropPoints.front().get();
  SceneObject* label = slot ? slot->find("Count") : nullptr;
  if (!label) return;
  InventoryEntityList taken;
  if (command) {
    GameServerState::Instance().applyBestOffer(*command);
    taken = command->cost(*GameServerState::Instance().activePlayer);
  }
  const bool isSeveral = !taken.empty() && taken.front()->count > 1;
  label->require<Label>().setText(isSeveral ? groupedNumber(taken.front()->count) : "");
}

void MissionMenuScript::BeginMission() {
  const auto ids = chosen();
  if (isClosing() || ids.empty() || !target) return;
  const auto tellLevel = [&](ValidationCode code) {
    return tellRequiredLevel(code, missionWith(ids.front()).level);
  };
  // What comes of it is not the player's yet.
  const auto done = act(commandFor(ids.front()), {.showsGains = false, .refused = tellLevel});
  if (!done) return;
  HudPort::current().ItemRemoved(done.costs);
  begun(ids.front());
  auto& view = target->require<UIGameEntity>();
  const Ref<Grid> grid = view.grid;
  grid->DeselectEntity();  // which closes this menu
  grid->AttemptSelectEntity(&view);
}

}  // namespace quav
