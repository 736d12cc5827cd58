#include <algorithm>
#include <cmath>
#include <set>

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

// Client and server make the same orders from the same generator, so no draw may come earlier, later or
// twice.
namespace quav {
namespace {

using Candidates = GameStaticState::EntityList;

// One order while it is being made.
class OrderInProgress {
 public:
  OrderInProgress(PlayerState& player, std::int32_t islandId)
      : rng(player.questRNG ? *player.questRNG : player.questRNG.emplace()),
        playerLevel_(player.info.level),
        islandId_(islandId) {
    definition_->databaseId = player.generateQuestId();
    definition_->goals.goalType = QuestGoal::GoalType::BooleanAND;
  }

  // Draws an item for each goal; `countOf` tells how many of an item of that worth are wanted.
  template <class CountOf>
  void addGoals(const Candidates& candidates, std::int32_t goals, CountOf countOf) {
    std::vector<std::int32_t> chosen;
    for (std::int32_t i = 0; i < goals; ++i) {
      const EntityStatic* item;
      do {
        item = candidates[rng.rand(static_cast<std::int32_t>(candidates.size()))];
      } while (isRepeated(chosen, item->getDatabaseID()));
      chosen.push_back(item->getDatabaseID());

      std::int64_t worth = 0;
      for (const InventoryEntityPtr& part : item->getCost(islandId_)) worth = wrappingAdd(worth, part->count);
      std::int32_t count = countOf(static_cast<double>(worth));
      if (playerLevel_ <= 3) count = std::min(count, playerLevel_);
      addGoal(item->getDatabaseID(), count);
      total = wrappingAdd(total, wrappingMultiply<std::int64_t>(worth, count));
    }
  }

  void addGoal(std::int32_t itemId, std::int32_t count) {
    definition_->goals.goals.emplace_back(QuestEventName::MONSTER_FEED_ORDER,
                                          QuestGoal::OperatorType::OpEqual, itemId,
                                          QuestGoal::Counter{QuestGoal::CounterType::Collect, count});
  }

  void addReward(std::int32_t itemId, std::int64_t count) {
    definition_->rewards.push_back(std::make_shared<InventoryEntity>(itemId, count));
  }

  OrderMap finish(const WorldEntity& owner) const { return {{owner.instanceId, Quest::Create(definition_)}}; }

  RNG& rng;
  std::int64_t total = 0;  // what all that is wanted is worth

 private:
  // Only the first three are remembered.
  static bool isRepeated(const std::vector<std::int32_t>& chosen, std::int32_t id) {
    const auto remembered = chosen.begin() + std::min<std::ptrdiff_t>(std::ssize(chosen), 3);
    return std::find(chosen.begin(), remembered, id) != remembered;
  }

  std::shared_ptr<QuestStatic> definition_ = QuestStatic::Create();
  std::int32_t playerLevel_, islandId_;
};

// As many goals as the rules want, unless there are too few items to choose from.
std::int32_t limitGoals(std::int32_t wanted, const Candidates& candidates) {
  std::set<std::int32_t> different;
  for (const EntityStatic* item : candidates) different.insert(item->getDatabaseID());
  const auto kinds = static_cast<std::int32_t>(different.size());
  const auto count = static_cast<std::int32_t>(candidates.size());
  return std::clamp(wanted, 0, kinds <= 3 ? kinds : count);
}

std::int32_t rootOf(std::int32_t number) { return truncateTo<std::int32_t>(std::sqrt(number)); }

struct LevelBand {
  std::int32_t minLevel, maxLevel;
};

LevelBand levelsForMonster(std::int32_t version, std::int32_t monsterLevel, std::int32_t playerLevel) {
  if (version < dataSince::ordersByMonsterLevel)
    return {std::max(std::min(monsterLevel / 2, playerLevel / 2), 1), playerLevel};
  const std::int32_t minLevel = std::max(std::min(monsterLevel, playerLevel / 2), 1);
  const std::int32_t reach = version < dataSince::widerOrders ? 2 : 3;
  return {minLevel, std::max(std::min(reach * monsterLevel, playerLevel), minLevel)};
}

Candidates itemsForMonster(LevelBand levels) {
  const GameStaticState& catalogue = *GameServerStateBase::Instance().getStaticData();
  const Candidates items = GameStaticState::filterLevel(catalogue.itemsOfType(EntityType::GENERIC),
                                                        levels.minLevel, levels.maxLevel);
  return GameStaticState::filterOrderFlag(items, true);
}

}  // namespace

OrderMap QuestManagerBase::createQuestOrder(PlayerState& player, const Monster& monster,
                                            std::int32_t islandId) {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  const std::int32_t staticVersion = game.getStaticDataVersion(), clientVersion = game.getClientVersion();
  const std::int32_t monsterLevel = monster.getLevel(), playerLevel = player.info.level;
  const bool isFirstGeneration = std::min(staticVersion, clientVersion) < bothSince::livelyOrders;
  const bool isGenerous = std::min(staticVersion, clientVersion) < bothSince::smallerOrders;

  OrderInProgress order(player, islandId);
  const Candidates items =
      itemsForMonster(levelsForMonster(isFirstGeneration ? 0 : staticVersion, monsterLevel, playerLevel));
  std::int32_t goals = limitGoals(
      std::min(rootOf(isGenerous ? monsterLevel + 2 : monsterLevel), tuning().maxMonsterOrder), items);
  if (!isFirstGeneration) {
    for (std::int32_t draws = goals - 1; draws > 0; --draws) {
      if (order.rng.rand(100) < 40) --goals;
    }
  }
  const double appetite = std::sqrt(playerLevel * 0.25 + monsterLevel * 2) + 0.5;
  order.addGoals(items, goals, [&](double worth) {
    const double portion = isFirstGeneration ? 3 : order.rng.randd() * 3;
    return wrappingAdd(truncateTo<std::int32_t>(appetite * portion / (std::pow(worth * 0.1 + 1, 0.6) + 3)),
                       1);
  });

  const float fuzziness = tuning().orderFuziness();
  std::int64_t xp, coins;
  if (isFirstGeneration) {
    const float half = static_cast<float>(order.total) * 0.5f;
    xp = coins = truncateTo<std::int32_t>(half * order.rng.randf(1 - fuzziness, 1 + fuzziness));
  } else {
    const double spread =
        order.rng.randd(1 - static_cast<double>(fuzziness), 1 + static_cast<double>(fuzziness));
    if (staticVersion < dataSince::orderMultipliers) {
      const auto base = truncateTo<std::int32_t>(static_cast<double>(order.total) * 0.5 * spread);
      xp = tuning().multiplyOrderXP(base);
      coins = tuning().multiplyOrderGold(base);
    } else {
      xp = truncateTo<std::int64_t>(spread * GetItemBaseXPForMonster(order.total) *
                                    tuning().orderXPMultiplier());
      coins = truncateTo<std::int64_t>(spread * GetItemBaseCoinForMonster(order.total) *
                                       tuning().orderGoldMultiplier());
    }
  }
  order.addReward(XPID(), xp);
  order.addReward(CoinsID(), coins);
  return order.finish(monster);
}

OrderMap QuestManagerBase::createQuestOrder(PlayerState& player, const Structure& structure,
                                            std::int32_t islandId) {
  constexpr std::int32_t mostKinds = 8;
  const GameServerStateBase& game = GameServerStateBase::Instance();
  const StructureStatic* definition = structure.getStructureStatic();
  if (!definition) throw NotFoundError(fmt::format("no structure {} to upgrade", structure.staticData.Id()));
  const std::int32_t level = structure.getLevel();

  OrderInProgress order(player, islandId);
  const Candidates items = GameStaticState::filterLevel(
      definition->structureUpgradeItems(), 1, wrappingAdd(definition->level, wrappingMultiply(4, level)));
  const std::int32_t goals =
      limitGoals(std::min({rootOf(wrappingAdd(level, 1)), mostKinds, tuning().maxStructureOrder - 1}), items);
  order.addGoals(items, goals, [&](double worth) {
    const double count = tuning().structureUpgrade_levelCounts->tableValue(level) /
                         (tuning().structureUpgrade_valueCounts->tableDouble(worth) + 1);
    return wrappingAdd(truncateTo<std::int32_t>(count), 1);
  });

  const double fuzziness = tuning().orderFuziness();
  const double spread = order.rng.randd(1 - fuzziness, 1 + fuzziness);
  const auto xp = truncateTo<std::int32_t>(static_cast<double>(order.total) * 0.125 * spread);
  const std::int32_t cost = wrappingSubtract(tuning().structureUpgrade_levelCost->tableInt(level), xp);
  order.addGoal(CoinsID(), cost < 100 ? 100 : cost / 100 * 100);
  order.addReward(XPID(), xp);
  if (game.getStaticDataVersion() < dataSince::upgradesWithoutCoins) order.addReward(CoinsID(), xp);
  return order.finish(structure);
}

}  // namespace quav
