#include "model/rules/coins.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/metrics_data.h"
#include "model/game/validation_code.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

// The server refuses a reward that differs from its own by a unit, so every rounding here is a rule.
namespace quav {

InventoryEntityList coinsEarned(const Monster& monster, ServerTime when) {
  constexpr std::int64_t secondsOfDay = 86400;  // no more than a day's coins are kept

  const QuestPtr order = getOrder(monster);
  const IslandStatic* home = findDefinition<IslandStatic>(monster.islandDatabaseId);
  const XPTable* coinsByLevel = tuning().monsterCoinsTable;
  if (!order || !home || !coinsByLevel) return {};

  const MonsterStatic* definition = monster.getMonsterStatic();
  std::int32_t genes = 1;
  if (definition) {
    genes = getClientVersion() >= clientSince::rareGenesEarnMore
                ? definition->getGeneCount()
                : static_cast<std::int32_t>(definition->genes.size());
  }
  const std::int32_t level =
      home->getDatabaseID() == coreIslandId() ? monster.getLevel() : home->teleportLevel;
  const std::int32_t hourly =
      wrappingAdd(coinsByLevel->tableInt(level), wrappingMultiply(genes - 1, coinsByLevel->tableInt(1)));
  const std::int64_t elapsed = order->timer.start.elapsedSeconds(when);
  const std::int32_t likes = monster.uniqueLikes();

  std::int64_t coins, most;
  if (getStaticDataVersion() >= dataSince::integerCoins) {
    const std::int64_t liked =
        wrappingMultiply(wrappingMultiply<std::int64_t>(elapsed, likes), std::int64_t{12500});
    const std::int64_t effective =
        std::clamp<std::int64_t>(wrappingAdd(elapsed, liked / 100000), 0, secondsOfDay);
    const std::int64_t islandDay = std::int64_t{hourly} * home->coinMultiplierInt;
    most = wrappingMultiply(wrappingMultiply<std::int64_t>(islandDay, 24) / 100000,
                            std::int64_t{definition ? definition->coinMultiplierInt : 100000}) /
           100000;
    const std::int64_t share = effective * 1'000'000'000 / secondsOfDay;
    coins = wrappingMultiply(most, share) / 1'000'000'000 + monster.cachedCoins;
  } else {
    const float bonus = static_cast<float>(likes) * 0.25f * 0.5f * static_cast<float>(elapsed);
    const std::int64_t effective =
        std::clamp<std::int64_t>(wrappingAdd(elapsed, truncateTo<std::int64_t>(bonus)), 0, secondsOfDay);
    const float day = home->coinProductionModifier * static_cast<float>(hourly) *
                      (definition ? definition->coinMultiplier : 1.0f) * 24.0f;
    coins = truncateInfinityToSmallest(static_cast<double>(effective) / 86400.0 * day + monster.cachedCoins);
    most = truncateInfinityToSmallest(day);
  }
  return {std::make_shared<InventoryEntity>(CoinsID(), std::min(coins, most))};
}

// --- collecting

namespace {

// What a monster made when only its kind and its island counted: no more than a day's coins.
InventoryEntityList coinsOfKind(const WorldEntity& monster, ServerTime when) {
  const QuestPtr order = getOrder(monster);
  const IslandStatic* home = findDefinition<IslandStatic>(monster.islandDatabaseId);
  const XPTable* coinsByLevel = tuning().monsterCoinsTable;
  if (!order || !home || !coinsByLevel) return {};
  const auto* definition = dynamic_cast<const MonsterStatic*>(monster.staticData.Object());
  const double genes = definition ? static_cast<double>(definition->genes.size()) : 1;
  const std::int64_t elapsed = std::clamp<std::int64_t>(order->timer.start.elapsedSeconds(when), 0, 86400);
  const double coins =
      genes * coinsByLevel->tableValue(home->teleportLevel) * static_cast<double>(elapsed) / 86400;
  return {std::make_shared<InventoryEntity>(CoinsID(), truncateTo<std::int32_t>(coins))};
}

}  // namespace

InventoryEntityList collectableCoins(const PlayerState& player, std::int32_t instanceId, ServerTime when) {
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  if (!monster) return {};
  return getStaticDataVersion() >= dataSince::coinsByMonster ? coinsEarned(*monster, when)
                                                             : coinsOfKind(*monster, when);
}

ValidationCode IsCollectable(const PlayerState& player, std::int32_t instanceId, ServerTime when) {
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  if (!monster || monster->inLimbo()) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const QuestPtr order = getOrder(*monster);
  if (!order) return ValidationCode::NO_ITEMS_FOUND;
  const std::int64_t elapsed = order->timer.start.elapsedSeconds(when);
  if (getStaticDataVersion() < dataSince::coinsByMonster)
    return elapsed > 3600 ? ValidationCode::SUCCESS : ValidationCode::NO_ITEMS_FOUND;
  const InventoryEntityList coins = collectableCoins(player, instanceId, when);
  const bool hasCoins = !coins.empty() && coins[0]->count >= 1;
  return hasCoins && elapsed > 0 ? ValidationCode::SUCCESS : ValidationCode::NO_ITEMS_FOUND;
}

bool hasSungAnHour(const Monster& monster, ServerTime when) {
  const QuestPtr order = getOrder(monster);
  return order && order->timer.start.elapsedSeconds(when) > 3600;
}

std::int64_t coinsWaiting(const PlayerState& player, ServerTime when) {
  std::int64_t coins = 0;
  for (const WorldEntityPtr& entity : player.getInstanceItems()) {
    for (const InventoryEntityPtr& made : collectableCoins(player, entity->instanceId, when))
      coins += made->count;
  }
  return coins;
}

void CollectReward(PlayerState& player, std::int32_t instanceId, ServerTime when, MetricsData& metrics) {
  const std::shared_ptr<Monster> monster = requireMonster(player, instanceId);
  const InventoryEntityList coins = collectableCoins(player, instanceId, when);
  player.addPiggybank(CommandXPEnum::ENTITY_COLLECT, cut32(sellValue(coins)));
  player.addItems(PlayerState::InventoryType::Default, coins);
  restartCoins(player, *monster, when);
  if (getStaticDataVersion() >= dataSince::coinsByMonster) monster->cachedCoins = 0;
  player.mayLackLikes = true;  // it looks around itself only now
  metrics.add("entity", monster.get());
  metrics.add("payment", coins);
}

void collectBeforeLeaving(PlayerState& player, std::int32_t instanceId, ServerTime when,
                          MetricsData& metrics) {
  if (IsCollectable(player, instanceId, when) == ValidationCode::SUCCESS)
    CollectReward(player, instanceId, when, metrics);
}

void restartCoins(const PlayerState& player, Monster& monster, ServerTime when) {
  if (getStaticDataVersion() >= dataSince::coinsByMonster) return monster.ResetCoinProduction(when);
  for (const WorldEntityPtr& entity : player.getIslandItems(monster.islandDatabaseId)) {
    if (entity->staticData.Id() != monster.staticData.Id()) continue;
    if (const QuestPtr order = getOrder(*entity)) order->timer.start = when;
  }
}

}  // namespace quav
