#include "island/structures/ui_castle.h"

#include <utility>

#include "client/game_server_state.h"
#include "commands/entities/favorites.h"
#include "engine/scene/scene_object.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"

namespace quav {

std::string UICastle::GetUpgradeStat() const { return levelChange(tuning().castleBeds); }

void UICastle::OnUpgrade() {
  UIStructure::OnUpgrade();
  constexpr std::int32_t nobodyLeaves = 0;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameEntityRefreshFavorite>(nobodyLeaves));
}

bool UICastle::hasGrown() const {
  return isGrowing() && craftingProgress(*structure(), GameServerState::Instance().getTime()).complete > 0;
}

void UICastle::DisplayMenu() {
  const CameraScroller* camera = CameraScroller::main(scene());
  const auto before = camera ? camera->view() : CameraScroller::View();
  UIStructure::DisplayMenu();
  if (camera) visit_ = {before, camera->view()};
}

void UICastle::Deselect() {
  UIStructure::Deselect();
  const auto visit = std::exchange(visit_, std::nullopt);
  CameraScroller* camera = visit ? CameraScroller::main(scene()) : nullptr;
  if (camera) camera->comeBack(visit->here, visit->before);
}

}  // namespace quav
