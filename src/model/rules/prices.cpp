#include "model/rules/prices.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/validation_code.h"
#include "model/player/entities/monster.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

// The server refuses a price or a reward that differs from its own by a unit, so every rounding here is a
// rule.
namespace quav {
namespace {

constexpr std::int32_t unaffordable = 99999;

std::int32_t generalDiamondCost(const EntityStatic& entry, std::int64_t missingCount) {
  const auto value =
      static_cast<float>(entry.getCalculatedDiamondValue() * static_cast<double>(missingCount));
  const double bulk = std::sqrt(static_cast<double>(wrappingSubtract<std::int64_t>(missingCount, 1))) * 0.5;
  return truncateInfinityToSmallest(std::ceil(bulk + value));  // no number, for a count of 0, is 0
}

// Two and more are free; the server agrees.
std::int32_t monsterDiamondCost(std::int64_t missingCount) {
  return missingCount == 0 ? 999 : missingCount == 1 ? unaffordable : 0;
}

}  // namespace

std::int32_t entityDiamondCost(const EntityStatic& entry, std::int64_t missingCount) {
  switch (entry.getType()) {
    case EntityType::MONSTER:
      return monsterDiamondCost(missingCount);
    case EntityType::STRUCTURE:
    case EntityType::DECORATION:
      return unaffordable;
    default:
      return generalDiamondCost(entry, missingCount);
  }
}

std::int32_t entityDiamondCost(const PlayerState& player, const EntityStatic& entry,
                               std::int64_t missingCount, std::int32_t islandId) {
  const EntityType type = entry.getType();
  if (type == EntityType::DECORATION && getStaticDataVersion() >= dataSince::pricedDecorations) {
    const InventoryEntityList cost = entry.getCost(islandId);
    if (!cost.empty() && isCoins(*cost[0])) return cut32(cost[0]->count) / 1000;
    return generalDiamondCost(entry, missingCount);
  }
  if (type == EntityType::MONSTER || type == EntityType::STRUCTURE || type == EntityType::DECORATION) {
    return entityDiamondCost(entry, missingCount);
  }
  const std::shared_ptr<Island> island = player.getIslandByID(islandId);
  if (const IslandStatic* definition = island ? island->staticData : nullptr) {
    const std::pair<const EntityStatic*, std::int32_t> crystals[] = {
        {definition->baseCrystal, 75}, {definition->polishedCrystal, 150}, {definition->carvedCrystal, 225}};
    for (const auto& [crystal, price] : crystals) {
      if (crystal && crystal->getDatabaseID() == entry.getDatabaseID()) {
        return wrappingMultiply(cut32(missingCount), price);
      }
    }
  }
  return generalDiamondCost(entry, missingCount);
}

// --- what is missing

namespace {

bool isForDiamonds(const EntityStatic* entry) { return entry && !isPlaceable(entry); }

template <class Price>
std::int32_t sumOfPrices(const InventoryEntityList& missing, Price price) {
  std::int64_t sum = 0;
  for (const InventoryEntityPtr& item : missing) {
    sum += isForDiamonds(item->entity) ? price(*item->entity, item->count) : unaffordable;
  }
  return truncateTo<std::int32_t>(static_cast<double>(sum));
}

}  // namespace

ValidationCode canPay(const PlayerState& player, const InventoryEntityList& price) {
  return missingItems(player, price).empty() ? ValidationCode::SUCCESS
                                             : ValidationCode::INSUFFICIENT_CURRENCY;
}
ValidationCode canPay(const PlayerState& player, std::int32_t itemId, std::int64_t count) {
  return player.inventory.count(itemId) < count ? ValidationCode::INSUFFICIENT_CURRENCY
                                                : ValidationCode::SUCCESS;
}

InventoryEntityList missingItems(const PlayerState& player, const InventoryEntityList& wanted) {
  InventoryEntityList missing;
  for (const InventoryEntityPtr& item : wanted) {
    const std::int64_t held = player.inventory.count(item->getDatabaseID());
    if (held < item->count)
      missing.push_back(std::make_shared<InventoryEntity>(item->getDatabaseID(), item->count - held));
  }
  return missing;
}

InventoryEntityList missingItemsToBuy(const PlayerState& player, const InventoryEntityList& wanted) {
  InventoryEntityList missing = missingItems(player, wanted);
  std::erase_if(missing, [](const InventoryEntityPtr& item) { return !isForDiamonds(item->entity); });
  return missing;
}

std::int32_t missingDiamondCost(const InventoryEntityList& missing) {
  return sumOfPrices(
      missing, [](const EntityStatic& entry, std::int64_t count) { return entityDiamondCost(entry, count); });
}

std::int32_t missingDiamondCost(const PlayerState& player, const InventoryEntityList& missing,
                                std::int32_t islandId) {
  return sumOfPrices(missing, [&](const EntityStatic& entry, std::int64_t count) {
    return entityDiamondCost(player, entry, count, islandId);
  });
}

std::int32_t orderDiamondCost(const InventoryEntityList& missing) {
  std::int32_t sum = 0;
  for (const InventoryEntityPtr& item : missing) {
    sum = wrappingAdd(sum, item->entity ? generalDiamondCost(*item->entity, item->count) : unaffordable);
  }
  return sum;
}

// --- what one more costs

bool isInStock(const PlayerState& player, const EntityStatic& entry) {
  const EntityType type = entry.getType();
  const bool isKept =
      type == EntityType::STRUCTURE || type == EntityType::DECORATION || type == EntityType::MONSTER;
  return isKept && player.inventory.count(entry.getDatabaseID()) >= 1;
}

InventoryEntityPtr diamondsForNextCopy(const EntityStatic& entry, std::int64_t copies) {
  const auto* structure = dynamic_cast<const StructureStatic*>(&entry);
  const XPTable* table = structure ? structure->diamondMultiplesCost : nullptr;
  if (!table || copies < 1) return nullptr;
  const double exact = table->tableDouble(entry.level * 0.03 + static_cast<double>(copies) + 1);
  const std::int32_t diamonds = truncateInfinityToSmallest(exact) / 10 * 10;
  return diamonds >= 1 ? std::make_shared<InventoryEntity>(DiamondsID(), diamonds) : nullptr;
}

InventoryEntityList buyCost(const PlayerState& player, const EntityStatic& entry, std::int32_t islandId) {
  if (isInStock(player, entry)) return {std::make_shared<InventoryEntity>(entry.getDatabaseID(), 1)};
  const InventoryEntityPtr diamonds = diamondsForNextCopy(entry, countEntities(player, entry));
  return diamonds ? InventoryEntityList{diamonds} : entry.getCost(islandId);
}

// --- what items are worth when monsters eat them

std::int64_t GetItemBaseCostForMonster(std::int32_t id, std::int32_t islandId) {
  const EntityStatic* item = findDefinition<EntityStatic>(id);
  std::int64_t sum = 0;
  if (item) {
    for (const InventoryEntityPtr& part : item->getCost(islandId)) sum = wrappingAdd(sum, part->count);
  }
  return sum;
}

std::int32_t GetItemBaseXPForMonster(std::int64_t cost) {
  return truncateInfinityToSmallest(static_cast<double>(cost) * tuning().xpGlobalMultiplier());
}

std::int32_t GetItemBaseCoinForMonster(std::int64_t cost) {
  return truncateInfinityToSmallest(static_cast<double>(cost) * tuning().goldGlobalMultiplier());
}

std::int32_t GetItemBaseXPForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId) {
  return truncateInfinityToSmallest(static_cast<double>(count) *
                                    static_cast<double>(GetItemBaseCostForMonster(id, islandId)) *
                                    tuning().xpGlobalMultiplier());
}

std::int32_t GetItemBaseCoinForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId) {
  return truncateInfinityToSmallest(static_cast<double>(count) *
                                    static_cast<double>(GetItemBaseCostForMonster(id, islandId)) *
                                    tuning().goldGlobalMultiplier());
}

// --- all together

std::int64_t coinValue(const InventoryEntityList& items) {
  std::int64_t sum = 0;
  for (const InventoryEntityPtr& item : items) {
    const EntityStatic* entry = item->entity;
    if (entry) sum = wrappingAdd(sum, wrappingMultiply<std::int64_t>(item->count, entry->getCoinCost()));
  }
  return sum;
}

std::int64_t sellValue(const InventoryEntityList& items) {
  std::int64_t sum = 0;
  for (const InventoryEntityPtr& item : items) {
    const EntityStatic* entry = item->entity;
    if (entry) sum += entry->sellPrice(cut32(item->count));
  }
  return sum;
}

}  // namespace quav
