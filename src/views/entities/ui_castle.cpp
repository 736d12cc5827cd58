/*
 * Adds to a structure's view what is particular to the castle: a text that compares the beds
 * before and after an upgrade, a command sent on upgrading, and a reason for the progress bar not
 * to fade. OnUpgrade() and UpdateCraftingProgress() let UIStructure act first.
 */
#include "views/entities/ui_castle.h"

#include <fmt/format.h>

#include "client/game_server_state.h"
#include "commands/entities/favorites.h"
#include "engine/scene/scene_object.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/structure.h"
#include "model/rules/roles.h"
#include "ui/overlay/object_progress_bar.h"

namespace quav {

// At level 3 it shows the table's values for 3 and 4; without a table or a structure the text is
// empty.
std::string UICastle::GetUpgradeStat() const {
  const XPTable* beds = tuning().castleBeds;
  if (!beds || !structure()) return {};
  const std::int32_t level = structure()->getLevel();
  return fmt::format("{} → {}", beds->tableInt(level), beds->tableInt(level + 1));
}

void UICastle::OnUpgrade() {
  UIStructure::OnUpgrade();
  constexpr std::int32_t nobodyLeaves = 0;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameEntityRefreshFavorite>(nobodyLeaves));
}

// Its own menu leaves the progress bar to be seen.
void UICastle::UpdateCraftingProgress() {
  UIStructure::UpdateCraftingProgress();
  if (progressBar()) progressBar()->require<ObjectProgressBar>().addReasonNotToFade("menu_castle");
}

}  // namespace quav
