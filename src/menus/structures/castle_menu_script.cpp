#include "menus/structures/castle_menu_script.h"

#include <utility>

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/entities/entity_stats.h"
#include "island/entities/ui_game_entity.h"
#include "localization/vyk_localization.h"
#include "model/rules/recipes.h"

namespace quav {

void CastleMenuScript::describe(TypeBuilder<CastleMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&CastleMenuScript::bedsStat_, &CastleMenuScript::storageStat_, &CastleMenuScript::hint_>();
}

void CastleMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  showBeds();
  // It may be open when the castle has grown.
  GameServerState::Instance().CommandExecuted.subscribe(this, [this](const ServerCommand&) { showBeds(); });
}

void CastleMenuScript::showBeds() {
  const auto* castle = target ? target->get<UIGameEntity>() : nullptr;
  if (!castle) return;
  for (const auto& [label, stat] :
       {std::pair(bedsStat_, Stat::bedsOnIsland), std::pair(storageStat_, Stat::totalIslandStorage)}) {
    const auto text = statOf(*castle, stat);
    label->object().parent()->find("Caption")->require<Label>().setText(Localize_Get(text->title) + ":");
    label->setText(text->result);
  }
  const WorldEntityPtr item = castle->InstanceItem();
  const bool isHighest = item && !findUpgradeRecipe(*item);
  hint_->setText(Localize_Get(isHighest ? "CASTLE_HINT_HIGHEST" : "CASTLE_HINT"));
}

}  // namespace quav
