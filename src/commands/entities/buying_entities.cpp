#include "commands/entities/buying_entities.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

// --- what things cost

namespace {

// What diamonds can buy. For that the copies on all islands count, and not those on one.
InventoryEntityList missingFor(const PlayerState& player, const EntityStatic& entry, std::int32_t islandId) {
  return missingItemsToBuy(player, buyCost(player, entry, islandId));
}

}  // namespace

InventoryEntityList GameEntityBuy::buyCost(const PlayerState& player, const EntityStatic& entry,
                                           std::int32_t islandId, bool useStock) {
  if (islandId != IslandStaticDbRef::NullId && !findDefinition<IslandStatic>(islandId)) return {};
  if (useStock && isInStock(player, entry))
    return {std::make_shared<InventoryEntity>(entry.getDatabaseID(), 1)};
  const InventoryEntityList prices = entry.getCost(islandId);
  if (entry.getType() != EntityType::STRUCTURE) return prices;

  // A structure has one price for each copy.
  const std::vector<WorldEntityPtr> placed = findEntities(player, entry, islandId);
  const std::int64_t copies =
      std::ranges::count_if(placed, [](const auto& one) { return !one->isSpecialAcquisition(); });
  if (copies < std::ssize(prices)) return {prices[copies]};
  const auto* structure = dynamic_cast<const StructureStatic*>(&entry);
  if (!structure || !structure->diamondMultiplesCost) return {prices.back()};
  const InventoryEntityPtr diamonds = diamondsForNextCopy(entry, copies);
  return diamonds ? InventoryEntityList{diamonds} : prices;
}

InventoryEntityList GameEntityBuy::costWithStorage(const PlayerState& player, bool useStock) const {
  const EntityStatic* entry = findDefinition<EntityStatic>(databaseId);
  return entry ? costApplyCoupon(buyCost(player, *entry, islandId, useStock), offer())
               : InventoryEntityList();
}

InventoryEntityList GameEntityBuy::missingItems(PlayerState& player) {
  const EntityStatic* entry = findDefinition<EntityStatic>(databaseId);
  return entry ? missingFor(player, *entry, islandId) : InventoryEntityList();
}

// --- GameEntityBuy

ValidationCode GameEntityBuy::checkValidity(PlayerState& player) {
  using enum quav::ValidationCode;
  const EntityStatic* entry = findDefinition<EntityStatic>(databaseId);
  if (!entry) return INVALID_COST_LIST;
  const EntityType type = entry->getType();
  const bool isStructure = type == EntityType::STRUCTURE;
  if (!isStructure && type != EntityType::DECORATION && type != EntityType::MONSTER)
    return PLACING_INVALID_ITEM_TYPE;

  const bool isHome =
      islandId == coreIslandId() || (zodiacIsland() && islandId == zodiacIsland()->databaseId);
  if (getStaticDataVersion() < dataSince::islandRules && isStructure && !isHome && isSpot(islandId, x, y))
    return INVALID_ISLAND;
  if (!findDefinition<IslandStatic>(islandId) || !isAllowedOn(*entry, islandId)) return INVALID_ISLAND;

  if (player.info.level < entry->level) return INSUFFICIENT_LEVEL;
  const bool isMonster = type == EntityType::MONSTER, isOwned = isInStock(player, *entry);
  if (!entry->storeVisible && !(isMonster && isOwned)) return PLACING_INVALID_ITEM_TYPE;
  if (entry->getIsLocked(&offer()) && !(isOwned && !isStructure)) return ENTITY_LOCKED;
  const auto* structure = dynamic_cast<const StructureStatic*>(entry);
  const std::int32_t most = structure ? structure->maxPerIsland : 0;
  if (most > 0 && countEntities(player, *entry, islandId) >= most) return LIMIT_EXCEEDED;
  if (!quav::missingItems(player, cost(player)).empty()) return INSUFFICIENT_CURRENCY;
  return canPlaceItem(player, entry, islandId, gridId, x, y, flip);
}

void GameEntityBuy::internalProcess(PlayerState& player, MetricsData& metrics) {
  const EntityStatic& entry = requireDefinition<EntityStatic>(databaseId);
  const bool isMonster = entry.getType() == EntityType::MONSTER;
  if (entry.getType() == EntityType::STRUCTURE) triggerEvent(player, arrivalEvents(entry, islandId));
  const InventoryEntityList price = cost(player);
  const std::int64_t tenthsOfXp = pay(player, entry, price);

  if (isMonster) {
    placed = hatch(player, entry);
  } else {
    placed = createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId());
    const auto* structure = dynamic_cast<const Structure*>(placed.get());
    const bool isUpgradable =
        structure && !isBoat(*structure) && structure->getStructureStatic()->canUpgrade();
    if (isUpgradable && getStaticDataVersion() >= dataSince::ordersForUpgrades)
      giveNextOrder(player, *structure, islandId);
  }
  placed->internalSetPosition(islandId, gridId, x, y, flip);
  player.addInstanceItem(placed);

  const QuestEventBatch owned = ownedStructureEvents(player, entry);
  if (!owned.empty()) triggerEvent(player, owned);
  if (isMonster && islandId != coreIslandId()) {
    requireMonster(player, placed->instanceId)
        ->upgradeToLevel(player, requireDefinition<IslandStatic>(islandId).teleportLevel);
    triggerEvent(player, {{QuestEventName::TELEPORT_MONSTER_STATIC, databaseId},
                          {QuestEventName::TELEPORT_ISLAND_STATIC, islandId}});
  }
  metrics.add("xp", tenthsOfXp / 10);
  metrics.add("entity", placed.get());
  metrics.add("cost", price);
}

// What was bought yields XP, of which this gives the tenths.
std::int64_t GameEntityBuy::pay(PlayerState& player, const EntityStatic& entry,
                                const InventoryEntityList& price) const {
  player.removeItems(PlayerState::InventoryType::Default, price);
  if (std::ranges::any_of(price, [](const InventoryEntityPtr& item) { return isDiamonds(*item); }))
    triggerEvent(player, {{QuestEventName::STRUCTURE_BUY_DIAMONDS, databaseId}});

  std::int64_t tenthsOfXp = 0;
  const bool isFromStock = price.size() == 1 && price[0]->getDatabaseID() == databaseId;
  if (!isFromStock) {
    tenthsOfXp = offer().applyModXpUp(std::max<std::int64_t>(10, sellValue(price)));
    player.addItem(PlayerState::InventoryType::Default, XPID(), tenthsOfXp / 10);
    if (entry.getType() == EntityType::DECORATION) triggerEvent(player, arrivalEvents(entry, islandId));
  }

  const auto credit = [&](CommandXPEnum kind) { player.addPiggybank(kind, cut32(tenthsOfXp)); };
  if (entry.getType() == EntityType::MONSTER) {
    credit(CommandXPEnum::BUY_ENTITY_MONSTER);
  } else if (databaseId == tuning().castle.Id()) {
    credit(CommandXPEnum::BUY_ENTITY_CASTLE);
  }
  credit(entry.getType() == EntityType::STRUCTURE ? CommandXPEnum::BUY_ENTITY_STRUCTURE
                                                  : CommandXPEnum::BUY_ENTITY_STANDARD);
  return tenthsOfXp;
}

std::shared_ptr<Monster> GameEntityBuy::hatch(PlayerState& player, const EntityStatic& entry) const {
  const bool isHome = islandId == coreIslandId();
  std::shared_ptr<Monster> monster = createMonster(player, entry, 1, islandId);
  if (isHome && getStaticDataVersion() >= dataSince::coinsByMonster) monster->ResetCoinProduction(when);
  player.updateRecipeList(databaseId);
  QuestEventBatch events = hatchEvents(entry, islandId);
  if (!isHome && getStaticDataVersion() >= dataSince::hatchedOnlyAtHome) {
    std::erase_if(events,
                  [](const QuestEvent& event) { return event.eventName == QuestEventName::MONSTER_HATCH; });
  }
  triggerEvent(player, events);
  return monster;
}

// --- GameEntityBuyMissing

ValidationCode GameEntityBuyMissing::checkValidity(PlayerState&) {
  if (!findDefinition<EntityStatic>(databaseId)) return ValidationCode::INVALID_COST_LIST;
  return findDefinition<IslandStatic>(islandId) ? ValidationCode::SUCCESS : ValidationCode::INVALID_ISLAND;
}

void GameEntityBuyMissing::internalProcess(PlayerState& player, MetricsData& metrics) {
  const EntityStatic& entry = requireDefinition<EntityStatic>(databaseId);
  const InventoryEntityList missing = missingFor(player, entry, islandId);
  player.addItems(PlayerState::InventoryType::Default, missing);
  metrics.add("items", missing);
  const InventoryEntity price(DiamondsID(), 0);
  metrics.add("cost", &price);
  metrics.add("entity", &entry);
}

}  // namespace quav
