#include "commands/inventory/piggybank.h"

#include "base/numbers.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"

namespace quav {

void GamePiggybankCollect::ownKeys(JsonKeys& json) {
  json.key("item", claimItemId);
  json.key("count", count);
  json.keyUnless("mail", mailId, "");
}

ValidationCode GamePiggybankCollect::checkValidity(PlayerState& player) {
  if (count <= DIVISOR || player.inventory.count(tuning().piggybankCoin.Id()) < count)
    return ValidationCode::INVALID_COST_LIST;
  if (claimItemId != tuning().piggybankHammer.Id()) return ValidationCode::COST_MISMATCH;
  return canPay(player, claimItemId, 1);
}

InventoryEntityList GamePiggybankCollect::reward(PlayerState&) {
  const std::int32_t diamonds = cut32(count / DIVISOR);
  return {std::make_shared<InventoryEntity>(DiamondsID(), offer().applyModDiamondUp(diamonds))};
}

void GamePiggybankCollect::internalProcess(PlayerState& player, MetricsData&) {
  const auto gain = [&](const InventoryEntity& item) {
    player.addItem(PlayerState::InventoryType::Default, item.getDatabaseID(), item.count);
    if (GameServerStateBase::isForFrontEnd) InterfacePort::current().showGained(item);
  };
  const std::int32_t coin = tuning().piggybankCoin.Id();
  player.addItem(PlayerState::InventoryType::Default, claimItemId, -1);
  player.addItem(PlayerState::InventoryType::Default, coin, wrappingSubtract(std::int64_t{0}, count));
  if (GameServerStateBase::isForFrontEnd) InterfacePort::current().showRemoved({coin, count});
  for (const InventoryEntityPtr& item : reward(player)) gain(*item);
  gain({coin, tuning().piggybankRefill});
}

}  // namespace quav
