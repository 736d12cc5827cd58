#include "commands/exploring/teleporting.h"

#include "base/numbers.h"
#include "commands/crafting/collecting.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"

namespace quav {

// --- leaving

ValidationCode TeleportPrep::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> teleporter = findStructure(player, instanceId);
  const WorldEntityPtr traveller = player.findItemInstance(monsterId);
  if (!teleporter || !isTeleporter(*teleporter) || !traveller) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!hasFreeSlot(*teleporter)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  const ValidationCode code = mayLeave(player, *traveller);
  if (code != ValidationCode::SUCCESS) return code;

  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  if (!island) return ValidationCode::INVALID_ISLAND;
  if (!island->monsterMap.find(traveller->staticData.Id())) return ValidationCode::MONSTER_CANT_GO_TO_ISLAND;
  if (islandId == coreIslandId()) return ValidationCode::TRYING_TO_GO_TO_CORE_ISLAND;
  if (traveller->getLevel() < island->teleportLevel) return ValidationCode::INSUFFICIENT_TELEPORT_LEVEL;
  if (!teleportRecipe(player)) return ValidationCode::RECIPE_NOT_FOUND;
  return canPay(player, costTeleportPrep(player));
}

std::int32_t TeleportPrep::diamondCost(PlayerState& player) {
  return offer().applyModDiamondDown(missingDiamondCost(missingItems(player)));
}

InventoryEntityList TeleportPrep::missingItems(PlayerState& player) {
  return quav::missingItems(player, costTeleportPrep(player));
}

std::int32_t TeleportPrep::teleportTime(const PlayerState& player) const {
  const RecipeStatic* recipe = teleportRecipe(player);
  return recipe ? offer().applyModTimeDown(recipe->baseTime) : 0;
}

void TeleportPrep::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> teleporter = requireStructure(player, instanceId);
  const WorldEntityPtr traveller = requireEntity(player, monsterId);
  const RecipeStatic* recipe = teleportRecipe(player);
  if (!recipe) throw NotFoundError(fmt::format("there is no way for {} to island {}", monsterId, islandId));
  player.removeItems(PlayerState::InventoryType::Default, costTeleportPrep(player));
  teleporter->craftingQueue.specializedData = {traveller->staticData.Id(), islandId, monsterId};
  leave(player, traveller, metrics);
  teleporter->internalQueueRecipe(*recipe, when, offer().getModTime());
  metrics.add("monster", traveller.get());
  metrics.add("to_island", std::int64_t{islandId});
}

// Who was in storage is there no more, or it would be in two places later.
void TeleportPrep::leave(PlayerState& player, const WorldEntityPtr& traveller, MetricsData&) const {
  player.removeFromStorage(traveller, 0, 0, 0, 0, false);
}

// --- GameTeleportPrep2

InventoryEntityList GameTeleportPrep2::reward(PlayerState& player) {
  const RecipeStatic* recipe = teleportRecipe(player);
  return recipe ? recipe->rewards : InventoryEntityList();
}

namespace {

// The genes only tell for whom it is.
InventoryEntityList priceOf(const RecipeStatic* recipe) {
  InventoryEntityList items = recipe ? recipe->requirements : InventoryEntityList();
  std::erase_if(items, [](const InventoryEntityPtr& item) {
    return isGene(*item) || item->getItemCategory() == EntityType::MONSTER;
  });
  return items;
}

}  // namespace

InventoryEntityList GameTeleportPrep2::cost(PlayerState& player) { return priceOf(teleportRecipe(player)); }

InventoryEntityList GameTeleportPrep2::costTeleportPrep(const PlayerState& player) const {
  return costApplyCoupon(priceOf(teleportRecipe(player)), offer());
}

const RecipeStatic* GameTeleportPrep2::teleportRecipe(const PlayerState& player) const {
  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  const std::shared_ptr<Monster> monster = findMonster(player, monsterId);
  if (!island || !monster) return nullptr;
  const MonsterStatic& definition = *monster->getMonsterStatic();
  const std::int64_t genes = getClientVersion() >= clientSince::rareGenesTravelFurther
                                 ? definition.getGeneCount()
                                 : std::ssize(definition.genes);
  for (const RecipeStatic* recipe : resolve(island->teleportRecipes)) {
    if (!recipe) continue;
    std::int64_t wanted = 0;
    for (const InventoryEntityPtr& item : recipe->requirements) wanted += isGene(*item) ? item->count : 0;
    if (wanted == genes) return recipe;
  }
  return nullptr;
}

ValidationCode GameTeleportPrep2::mayLeave(const PlayerState& player, const WorldEntity& traveller) const {
  if (traveller.getObjectType() != EntityType::MONSTER || isOnItsWay(player, traveller))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  const bool isMissed =
      getStaticDataVersion() >= dataSince::islandRules && IsLastMonsterOnCoreIsland(player, traveller);
  return isMissed ? ValidationCode::LAST_ENTITY_OF_TYPE : ValidationCode::SUCCESS;
}

void GameTeleportPrep2::leave(PlayerState& player, const WorldEntityPtr& traveller,
                              MetricsData& metrics) const {
  if (getStaticDataVersion() >= dataSince::coinsByMonster)
    collectBeforeLeaving(player, monsterId, when, metrics);
  TeleportPrep::leave(player, traveller, metrics);
}

// --- GameTeleportPrep, with a price that depends only on the island

namespace {

InventoryEntityList priceOfIsland(std::int32_t islandId, const Offer& offer) {
  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  return island ? costApplyCoupon(island->teleportCost, offer) : InventoryEntityList();
}

}  // namespace

ValidationCode GameTeleportPrep::checkValidity(PlayerState& player) {
  const ValidationCode code = TeleportPrep::checkValidity(player);
  return code == ValidationCode::INSUFFICIENT_TELEPORT_LEVEL ? ValidationCode::REQUIREMENTS_NOT_MET : code;
}

InventoryEntityList GameTeleportPrep::costTeleportPrep(const PlayerState&) const {
  return priceOfIsland(islandId, offer());
}

const RecipeStatic* GameTeleportPrep::teleportRecipe(const PlayerState& player) const {
  const StructureStatic* breedingGround = tuning().breedingGround;
  const WorldEntityPtr traveller = player.findItemInstance(monsterId);
  return breedingGround && traveller
             ? findFertilizeRecipe(breedingGround->recipeBook, traveller->staticData.Id())
             : nullptr;
}

// Once, no island could lose its last monster.
ValidationCode GameTeleportPrep::mayLeave(const PlayerState& player, const WorldEntity& traveller) const {
  const bool isMonster = traveller.getObjectType() == EntityType::MONSTER;
  const bool isMissed = getStaticDataVersion() >= dataSince::islandRules
                            ? IsLastMonsterOnCoreIsland(player, traveller)
                            : isMonster && getPlayerMonsters(player, traveller.islandDatabaseId).size() < 2;
  return isMissed ? ValidationCode::LAST_ENTITY_OF_TYPE : ValidationCode::SUCCESS;
}

// --- GameTeleportPrepBuyMissing

ValidationCode GameTeleportPrepBuyMissing::checkValidity(PlayerState& player) {
  if (!findDefinition<IslandStatic>(islandId)) return ValidationCode::INVALID_ISLAND;
  return canPay(player, cost(player));
}

InventoryEntityList GameTeleportPrepBuyMissing::cost(PlayerState& player) {
  const InventoryEntityList missing = quav::missingItems(player, priceOfIsland(islandId, offer()));
  return {std::make_shared<InventoryEntity>(DiamondsID(),
                                            offer().applyModDiamondDown(missingDiamondCost(missing)))};
}

void GameTeleportPrepBuyMissing::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntityList fee = priceOfIsland(islandId, offer());
  const InventoryEntityList missing = quav::missingItems(player, fee), price = cost(player);
  player.removeItems(PlayerState::InventoryType::Default, price);
  player.addItems(PlayerState::InventoryType::Default, missing);
  metrics.add("items", missing);
  metrics.add("cost", price);
  metrics.add("island_fee", fee);
}

// --- arriving

namespace {

// Whom the structure lets out; nobody when it has no traveller, or when that
// one is gone.
TeleportResults arrivalAt(const Structure& teleporter) {
  if (!isTeleporter(teleporter) || teleporter.craftingQueue.specializedData.size() < 3) return {};
  return resultsTeleportCollect(teleporter);
}

TeleportResults requireArrival(const Structure& teleporter) {
  TeleportResults arrival = arrivalAt(teleporter);
  if (!arrival.monster) throw NotFoundError(fmt::format("nobody is in structure {}", teleporter.instanceId));
  return arrival;
}

QuestEventBatch teleportEvents(const WorldEntity& monster, std::int32_t islandId) {
  return {{QuestEventName::TELEPORT_MONSTER_STATIC, monster.staticData.Id()},
          {QuestEventName::TELEPORT_ISLAND_STATIC, islandId}};
}

}  // namespace

// --- GameTeleportCollect2

ValidationCode GameTeleportCollect2::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> teleporter = findStructure(player, instanceId);
  if (!teleporter) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const ValidationCode code = canCollect(*this, *teleporter, player);
  if (code != ValidationCode::SUCCESS) return code;
  const TeleportResults arrival = arrivalAt(*teleporter);
  if (!arrival.monster) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (islandId == -1) islandId = arrival.islandId;
  if (islandId != arrival.islandId) return ValidationCode::INVALID_ISLAND;
  const ValidationCode place =
      canPlaceItem(player, arrival.monster->staticData, islandId, gridId, x, y, flip);
  const bool needsBed = getStaticDataVersion() >= dataSince::islandRules;
  return place == ValidationCode::INSUFFICIENT_BEDS && !needsBed ? ValidationCode::SUCCESS : place;
}

InventoryEntityList GameTeleportCollect2::reward(PlayerState& player) {
  const std::shared_ptr<Structure> teleporter = findStructure(player, instanceId);
  const CraftingQueuedItem* trip = teleporter ? teleporter->craftingQueue.peek() : nullptr;
  const RecipeStatic* recipe = trip ? findDefinition<RecipeStatic>(trip->recipeId) : nullptr;
  if (!recipe) return {};
  RNG preview = teleporter->craftingQueue.rng;
  return recipe->internalFindReward(false, preview, player.info.level);
}

void GameTeleportCollect2::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> teleporter = requireStructure(player, instanceId);
  const TeleportResults arrival = requireArrival(*teleporter);
  if (islandId == -1) islandId = arrival.islandId;
  triggerEvent(player, teleportEvents(*arrival.monster, islandId));

  if (const QuestPtr order = getOrder(*arrival.monster)) {
    order->timer.start = {};
    // Once, all monsters of a kind shared a timer.
    const bool isShared = getStaticDataVersion() < dataSince::coinsByMonster;
    const WorldEntityPtr other =
        isShared ? player.findEntity(islandId, arrival.monster->staticData.Id()) : nullptr;
    const QuestPtr otherOrder = other ? getOrder(*other) : nullptr;
    if (otherOrder) order->timer.start = otherOrder->timer.start;
  }
  player.moveItem(arrival.monster, islandId, gridId, x, y, flip);

  // The draw comes after the trip has left the queue, as on the server.
  CraftingQueue& queue = teleporter->craftingQueue;
  const auto* recipe = findDefinition<RecipeStatic>(queue.pop().recipeId);  // gone when the island is
  const InventoryEntityList rewards =
      recipe ? recipe->internalFindReward(false, queue.rng, player.info.level) : InventoryEntityList();
  for (const InventoryEntityPtr& reward : rewards) {
    if (!isGene(*reward) && reward->getItemCategory() != EntityType::MONSTER)
      player.addItem(PlayerState::InventoryType::Default, *reward);
  }
  const std::int64_t value = coinValue(rewards);
  player.addPiggybank(CommandXPEnum::TELEPORT_COLLECT, cut32(value));
  player.addItem(PlayerState::InventoryType::Default, XPID(), xpForValue(value, offer()));
  metrics.add("results", &arrival);
}

// --- GameTeleportCollect

ValidationCode GameTeleportCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> teleporter = findStructure(player, instanceId);
  const TeleportResults arrival = teleporter ? arrivalAt(*teleporter) : TeleportResults();
  if (!arrival.monster) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return canPlaceReward(*this, *teleporter, player, arrival.islandId, gridId, x, y, flip);
}

void GameTeleportCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> teleporter = requireStructure(player, instanceId);
  const TeleportResults arrival = requireArrival(*teleporter);
  triggerEvent(player, teleportEvents(*arrival.monster, arrival.islandId));
  player.moveItem(arrival.monster, arrival.islandId, gridId, x, y, flip);
  teleporter->craftingQueue.pop();
  metrics.add("results", &arrival);
}

}  // namespace quav
