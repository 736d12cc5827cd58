#include "island/structures/ui_castle.h"

#include "client/game_server_state.h"
#include "commands/entities/favorites.h"
#include "engine/scene/scene_object.h"
#include "island/overlay/object_progress_bar.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"

namespace quav {

std::string UICastle::GetUpgradeStat() const { return levelChange(tuning().castleBeds); }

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
