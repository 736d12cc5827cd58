#include "menus/structures/castle_menu_script.h"

#include <fmt/format.h>

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "model/rules/recipes.h"
#include "model/rules/space.h"

namespace quav {

void CastleMenuScript::describe(TypeBuilder<CastleMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&CastleMenuScript::bedsStat_, &CastleMenuScript::storageStat_, &CastleMenuScript::storage_,
             &CastleMenuScript::hint_>();
}

void CastleMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  showBeds();
  // It may be open when the castle has grown.
  GameServerState::Instance().CommandExecuted.subscribe(this, [this](const ServerCommand&) { showBeds(); });
}

void CastleMenuScript::showBeds() {
  const PlayerState& player = *GameServerState::Instance().uiPlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  const std::int32_t beds = bedCount(player, island);
  bedsStat_->setText(fmt::format("{}/{}", usedBeds(player, island), beds));
  const std::int32_t sleepers = storageBedCount(player, island);  // none without an inn
  storageStat_->setText(fmt::format("{}/{}", usedBedsAndStorage(player, island), sleepers + beds));
  storage_->setActive(sleepers > 0);
  hint_->object().setActive(sleepers == 0);
  const auto* view = target ? target->get<UIGameEntity>() : nullptr;
  const WorldEntityPtr castle = view ? view->InstanceItem() : nullptr;
  const bool isHighest = castle && !findUpgradeRecipe(*castle);
  hint_->setText(Localize_Get(isHighest ? "CASTLE_HINT_HIGHEST" : "CASTLE_HINT"));
}

}  // namespace quav
