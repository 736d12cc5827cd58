#include "menus/missions/mission_menu_script.h"

#include "engine/scene/template.h"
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
  if (ids.empty()) return missionDetails_->Hide();
  const Mission mission = missionWith(ids.front());
  missionDetails_->Show(mission.rewards, mission.seconds);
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
