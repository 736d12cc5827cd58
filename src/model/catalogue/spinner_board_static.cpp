#include "model/catalogue/spinner_board_static.h"

#include <algorithm>

#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/versions.h"

namespace quav {

void SpinnerBoardStatic::describe(TypeBuilder<SpinnerBoardStatic>& type) {
  type.base<EntityStatic>();
  type.fields<&SpinnerBoardStatic::InstanceTemplate>();
}

void SpinnerBoardStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("boardLength", boardLength);
  json.key("prizeList", prizes);
  json.key("rollValues", rollValues);
  json.key("activeTimes", activeTimes, {});
}

InventoryEntityPtr SpinnerBoardStatic::locationPrize(std::int32_t slotId) const {
  const auto prize = std::ranges::find_if(
      prizes, [&](const PrizeLocation& prize) { return prize.location == std::int64_t{slotId} + 1; });
  return prize == prizes.end() ? nullptr : std::make_shared<InventoryEntity>(prize->prizeId, prize->count);
}

const EventTimer* SpinnerBoardStatic::getBoardTimer(ServerTime when) const {
  if (minVersion > getStaticDataVersion()) return nullptr;
  const auto open =
      std::ranges::find_if(activeTimes, [&](const EventTimer& timer) { return timer.isActiveAt(when); });
  return open == activeTimes.end() ? nullptr : &*open;
}

std::int32_t SpinnerBoardStatic::GetAssociatedFreeBoard(ServerTime when) {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  if (!catalogue) return 0;
  for (const auto& board : catalogue->spinnerBoards.GetList()) {
    if (board->getBoardTimer(when)) return board->getDatabaseID();
  }
  return 0;
}

}  // namespace quav
