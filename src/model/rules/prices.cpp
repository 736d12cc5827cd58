#include "model/rules/prices.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/island.h"
#include "model/player/monster.h"
#include "model/player/player_state.h"
#include "model/rules/orders.h"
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
  constexpr int pricedDecorationsVersion = 17796;
  const EntityType type = entry.getType();
  if (type == EntityType::DECORATION && getStaticDataVersion() >= pricedDecorationsVersion) {
    const InventoryEntityList cost = entry.getCost(islandId);
    if (!cost.empty() && isCoins(*cost[0])) return cut32(cost[0]->getCount()) / 1000;
    return generalDiamondCost(entry, missingCount);
  }
  if (type == EntityType::MONSTER || type == EntityType::STRUCTURE || type == EntityType::DECORATION) {
    return entityDiamondCost(entry, missingCount);
  }
  const std::shared_ptr<Island> island = player.getIslandByID(islandId);
  if (const IslandStatic* definition = island ? island->getStaticData() : nullptr) {
    const std::pair<const EntityStatic*, std::int32_t> crystals[] = {{definition->BaseCrystal(), 75},
                                                                     {definition->PolishedCrystal(), 150},
                                                                     {definition->CarvedCrystal(), 225}};
    for (const auto& [crystal, price] : crystals) {
      if (crystal && crystal->getDatabaseID() == entry.getDatabaseID()) {
        return wrappingMultiply(cut32(missingCount), price);
      }
    }
  }
  return generalDiamondCost(entry, missingCount);
}

// --- what items are worth when monsters eat them

std::int64_t GetItemBaseCostForMonster(std::int32_t id, std::int32_t islandId) {
  const EntityStatic* item = findDefinition<EntityStatic>(id);
  std::int64_t sum = 0;
  if (item) {
    for (const InventoryEntityPtr& part : item->getCost(islandId)) sum = wrappingAdd(sum, part->getCount());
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

// --- the coins that monsters make

InventoryEntityList coinsEarned(const Monster& monster, ServerTime when) {
  constexpr int integerCoinsVersion = 14594;
  constexpr int rareGenesVersion = 17421;
  constexpr std::int64_t secondsOfDay = 86400;  // no more than a day's coins are kept

  const QuestPtr order = getOrder(monster);
  const IslandStatic* home = findDefinition<IslandStatic>(monster.getIslandDatabaseID());
  const XPTable* coinsByLevel = tuning().getMonsterCoinsTable();
  if (!order || !home || !coinsByLevel) return {};

  const MonsterStatic* definition = monster.getMonsterStatic();
  std::int32_t genes = 1;
  if (definition) {
    genes = getClientVersion() >= rareGenesVersion ? definition->getGeneCount()
                                                   : static_cast<std::int32_t>(definition->genes.size());
  }
  const std::int32_t level =
      home->getDatabaseID() == coreIslandId() ? monster.getLevel() : home->teleportLevel;
  const std::int32_t hourly =
      wrappingAdd(coinsByLevel->tableInt(level), wrappingMultiply(genes - 1, coinsByLevel->tableInt(1)));
  const std::int64_t elapsed = order->timer.startTime().elapsedSeconds(when);
  const std::int32_t likes = monster.uniqueLikes();

  std::int64_t coins, most;
  if (getStaticDataVersion() >= integerCoinsVersion) {
    const std::int64_t liked =
        wrappingMultiply(wrappingMultiply<std::int64_t>(elapsed, likes), std::int64_t{12500});
    const std::int64_t effective =
        std::clamp<std::int64_t>(wrappingAdd(elapsed, liked / 100000), 0, secondsOfDay);
    const std::int64_t islandDay = std::int64_t{hourly} * home->CoinMultiplierInt();
    most = wrappingMultiply(wrappingMultiply<std::int64_t>(islandDay, 24) / 100000,
                            std::int64_t{definition ? definition->CoinMultiplierInt() : 100000}) /
           100000;
    const std::int64_t share = effective * 1'000'000'000 / secondsOfDay;
    coins = wrappingMultiply(most, share) / 1'000'000'000 + monster.getCachedCoins();
  } else {
    const float bonus = static_cast<float>(likes) * 0.25f * 0.5f * static_cast<float>(elapsed);
    const std::int64_t effective =
        std::clamp<std::int64_t>(wrappingAdd(elapsed, truncateTo<std::int64_t>(bonus)), 0, secondsOfDay);
    const float day = home->getCoinProductionModifier() * static_cast<float>(hourly) *
                      (definition ? definition->CoinMultiplier() : 1.0f) * 24.0f;
    coins =
        truncateInfinityToSmallest(static_cast<double>(effective) / 86400.0 * day + monster.getCachedCoins());
    most = truncateInfinityToSmallest(day);
  }
  return {std::make_shared<InventoryEntity>(CoinsID(), std::min(coins, most))};
}

}  // namespace quav
