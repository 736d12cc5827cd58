#include "commands/entities/gifts.h"

#include "base/numbers.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"

namespace quav {

std::int64_t GameMonsterGift::maxXPReward(std::int32_t itemId, std::int32_t count) {
  const auto worth = static_cast<float>(GetItemBaseXPForMonster(itemId, count, coreIslandId()));
  return truncateTo<std::int64_t>(tuning().giftingXPMultiplier() * worth);
}

ValidationCode GameMonsterGift::checkValidity(PlayerState& player) {
  if (count < 1) return ValidationCode::INV_SELL_INVALID_COUNT;
  if (player.inventory.count(itemId) < count) return ValidationCode::NO_ITEMS_FOUND;
  return findMonster(player, monsterId) ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

InventoryEntityList GameMonsterGift::reward(PlayerState&) {
  const std::int64_t xp = maxXPReward(itemId, count);
  return xp == 0 ? InventoryEntityList() : InventoryEntityList{std::make_shared<InventoryEntity>(XPID(), xp)};
}

void GameMonsterGift::internalProcess(PlayerState& player, MetricsData& metrics) {
  requireMonster(player, monsterId)->addXp(player, cut32(maxXPReward(itemId, count)));
  const InventoryEntity gift(itemId, count);
  metrics.add("item", &gift);
  player.removeItem(PlayerState::InventoryType::Default, gift);
}

}  // namespace quav
