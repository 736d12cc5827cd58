#include "menus/missions/loot_odds.h"

#include "client/game_server_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {

bool isWithinReach(const EntityStatic& item, const Offer* offer) {
  const bool isLocked = offer && item.getIsLocked(offer);
  return item.level <= GameServerState::Instance().activePlayer->info.level && !isLocked;
}

std::vector<PossibleReward> sureFinds(const RecipeStatic& recipe) {
  std::vector<PossibleReward> finds;
  for (const InventoryEntityPtr& reward : recipe.rewards) {
    const EntityStatic* item = reward->entity;
    if (item && item->inventoryVisible && !dynamic_cast<const LootTableStatic*>(item))
      finds.push_back({.item = item, .count = reward->count, .isSure = true});
  }
  return finds;
}

std::vector<PossibleReward> lootOdds(const RecipeStatic& recipe, const Offer* offer, bool isSeasonal) {
  std::vector<PossibleReward> odds;
  for (const InventoryEntityPtr& reward : recipe.rewards) {
    const auto* table = dynamic_cast<const LootTableStatic*>(reward->entity.Object());
    if (!table) continue;
    const EntityStatic* shown = nullptr;
    double weight = 0, total = 0;
    bool isFitting = true;
    for (const LootItemStatic& row : table->items) {
      total += row.probability;
      const EntityStatic* item = row.entity;
      if (!item || !isWithinReach(*item, offer)) continue;
      if (tuning().isSeasonalEssence(item->getDatabaseID())) isFitting = isSeasonal;
      if (!isFitting) continue;
      shown = item;
      weight = row.probability;
    }
    const double share = total > 0 ? weight / total : 0;
    if (shown) odds.push_back({shown, static_cast<float>(share), reward->count});
  }
  return odds;
}

}  // namespace quav
