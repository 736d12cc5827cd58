#include "commands/entities/selling.h"

#include <algorithm>

#include "base/numbers.h"
#include "commands/entities/buying_entities.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"

namespace quav {

// --- what may be sold

namespace {

// The home island never loses its last monster. Once, those in storage did not count.
bool isLastAtHome(const PlayerState& player, const WorldEntity& monster) {
  if (getStaticDataVersion() >= dataSince::islandRules) return IsLastMonsterOnCoreIsland(player, monster);
  return monster.islandDatabaseId == coreIslandId() &&
         std::ranges::none_of(getPlayerMonsters(player, coreIslandId()),
                              [&](const MonsterPtr& other) { return other.get() != &monster; });
}

}  // namespace

ValidationCode GameEntitySell::isSellable(const PlayerState& player, const WorldEntity& entity) {
  const std::int32_t home = entity.islandDatabaseId;
  if (entity.getObjectType() == EntityType::MONSTER)
    return isLastAtHome(player, entity) ? ValidationCode::LAST_ENTITY_OF_TYPE : ValidationCode::SUCCESS;
  const auto* structure = dynamic_cast<const Structure*>(&entity);
  if (structure && hasTraveller(*structure)) return ValidationCode::STRUCTURE_NOT_EMPTY;
  const EntityStatic* hotel = tuning().getHotel(home);
  if (hotel && hotel->getDatabaseID() == entity.staticData.Id())
    return usedStorageBeds(player, home) < 1 ? ValidationCode::SUCCESS : ValidationCode::STRUCTURE_NOT_EMPTY;
  return entity.staticData && entity.staticData->storeVisible ? ValidationCode::SUCCESS
                                                              : ValidationCode::INCORRECT_OBJECT_TYPE;
}

ValidationCode GameEntitySell::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity || entity->getObjectType() == EntityType::DECORATION || isOnItsWay(player, *entity) ||
      (entity->inLimbo() && getStaticDataVersion() < dataSince::islandRules)) {
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  }
  const ValidationCode code = isSellable(player, *entity);
  if (code != ValidationCode::SUCCESS) return code;
  // What lies finished in it is the player's. Unfinished work goes with it, as when it is called off.
  const auto* structure = dynamic_cast<const Structure*>(entity.get());
  const bool isEmpty = !structure || craftingProgress(*structure, when).complete == 0;
  return isEmpty ? ValidationCode::SUCCESS : ValidationCode::STRUCTURE_NOT_EMPTY;
}

// --- the price

namespace {

// What it would cost to buy it today.
std::int32_t priceToday(const WorldEntity& entity) {
  const std::int32_t home = entity.islandDatabaseId;
  const std::int32_t price = entity.staticData->sellPrice(
      1, getStaticDataVersion() >= dataSince::salesByIsland ? home : coreIslandId());
  const auto probe =
      GameServerStateBase::Instance().command<GameEntityBuy>(entity.staticData.Id(), home, 0, 0, 0, false);
  const Offer& sale = findBestOffer(*probe, false);
  return sale.isDefaultOffer() ? price : sale.applyModGoldDown(price);
}

std::int32_t costumePrice(const Monster& monster) {
  const EntityStatic* costume = monster.CostumeUnlockRequirement();
  const bool isPaid =
      costume && monster.getCostumeUnlocked() && getClientVersion() >= clientSince::costumesSell;
  return isPaid ? costume->sellPrice(1, monster.islandDatabaseId) : 0;
}

}  // namespace

InventoryEntityList GameEntitySell::reward(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity || !entity->staticData) return {};
  const std::int64_t price = priceToday(*entity);
  const std::int64_t half = price / 2, threeQuarters = 3 * (price / 4);
  std::int64_t coins = getStaticDataVersion() >= dataSince::salesForThreeQuarters ? threeQuarters : half;
  if (getClientVersion() >= clientSince::monstersSellForHalf) {
    const auto* monster = dynamic_cast<const Monster*>(entity.get());
    coins = monster ? (price + costumePrice(*monster)) / 2 : threeQuarters;
  }
  return {std::make_shared<InventoryEntity>(CoinsID(), coins)};
}

void GameEntitySell::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  const InventoryEntityList payment = reward(player);
  player.addPiggybank(CommandXPEnum::ENTITY_SELL, cut32(sellValue(payment)));
  if (getStaticDataVersion() >= dataSince::coinsByMonster)
    collectBeforeLeaving(player, instanceId, when, metrics);
  player.addItems(PlayerState::InventoryType::Default, payment);
  player.destroyInstanceItem(entity);

  QuestEventBatch events = {{QuestEventName::ENTITY_SELL, 0}};
  const EntityType type = entity->getObjectType();
  if (type == EntityType::STRUCTURE)
    events.emplace_back(QuestEventName::STRUCTURE_STATIC, entity->staticData.Id());
  if (type == EntityType::MONSTER)
    events.emplace_back(QuestEventName::MONSTER_STATIC, entity->staticData.Id());
  triggerEvent(player, events);
  metrics.add("entity", entity.get());
  metrics.add("payment", payment);
}

}  // namespace quav
