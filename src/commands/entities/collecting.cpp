#include "commands/entities/collecting.h"

#include "base/numbers.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"

namespace quav {

// --- GameEntityCollect

ValidationCode GameEntityCollect::checkValidity(PlayerState& player) {
  return IsCollectable(player, instanceId, when);
}

InventoryEntityList GameEntityCollect::reward(PlayerState& player) {
  return collectableCoins(player, instanceId, when);
}

void GameEntityCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  CollectReward(player, instanceId, when, metrics);
}

// --- GameEntityUpdateLikedItem

ValidationCode GameEntityUpdateLikedItem::checkValidity(PlayerState& player) {
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  const WorldEntityPtr liked = player.findItemInstance(likedItemInstanceId);
  if (!monster || !liked || monster->inLimbo() || liked->inLimbo())
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  return monster->likes(liked->staticData.Id()) ? ValidationCode::SUCCESS : ValidationCode::NO_ITEMS_FOUND;
}

InventoryEntityList GameEntityUpdateLikedItem::reward(PlayerState& player) {
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  return monster ? coinsEarned(*monster, when) : InventoryEntityList();
}

// What was made at the old rate is put aside before the new one begins.
void GameEntityUpdateLikedItem::internalProcess(PlayerState& player, MetricsData&) {
  const std::shared_ptr<Monster> monster = requireMonster(player, instanceId);
  const std::int32_t kind = requireEntity(player, likedItemInstanceId)->staticData.Id();
  const bool changesRate = monster->likedItemCount(kind) == (addItem ? 0 : 1);
  const std::int64_t made = changesRate ? sellValue(reward(player)) : 0;
  addItem ? monster->addLikedItem(kind) : monster->removeLikedItem(kind);
  player.mayLackLikes = true;
  if (made < 1) return;
  monster->cacheCoins(wrappingSubtract(cut32(made), monster->cachedCoins));  // which is part of what it made
  restartCoins(player, *monster, when);
}

}  // namespace quav
