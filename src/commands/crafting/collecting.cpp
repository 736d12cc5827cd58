#include "commands/crafting/collecting.h"

#include <algorithm>

#include "base/numbers.h"
#include "commands/structures/speedups.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"

namespace quav {
namespace {

// An egg, and not the breeding ground's own growth.
bool isEggOfPair(const Structure& structure, std::int32_t index) {
  const RecipeStatic* recipe = isBreedingGround(structure) ? queuedRecipe(structure, index) : nullptr;
  return recipe && std::ranges::any_of(recipe->rewards, [](const InventoryEntityPtr& reward) {
           return reward->getItemCategory() == EntityType::MONSTER;
         });
}

// Whether the numbers beside its queue say what comes of the item. A breeding ground keeps the last parents.
bool isSpecial(const Structure& structure, std::int32_t index) {
  return !structure.craftingQueue.specializedData.empty() &&
         (!isBreedingGround(structure) || isEggOfPair(structure, index));
}

// A number that the structure keeps beside its queue.
std::int32_t kept(const Structure& structure, std::size_t index) {
  const std::vector<std::int32_t>& numbers = structure.craftingQueue.specializedData;
  return index < numbers.size() ? numbers[index] : 0;
}

bool hasReward(const RecipeStatic* recipe, const EntityStatic* item) {
  return recipe && item && std::ranges::any_of(recipe->rewards, [&](const InventoryEntityPtr& reward) {
           return reward->getDatabaseID() == item->getDatabaseID();
         });
}

}  // namespace

std::int32_t itemToTake(std::int32_t index) {
  return getStaticDataVersion() >= dataSince::separateTimers ? index : 0;
}

const RecipeStatic* queuedRecipe(const Structure& structure, std::int32_t index) {
  const CraftingQueuedItem* item = structure.craftingQueue.peek(index);
  if (!item) return nullptr;
  // Where two things are mixed, the item has its time in that place.
  const bool isApart = isWhirlPool(structure) && !structure.craftingQueue.specializedData.empty();
  return findDefinition<RecipeStatic>(isApart ? kept(structure, 0) : item->recipeId);
}

bool isHatchedMonster(const InventoryEntity& reward) {
  return reward.getItemCategory() == EntityType::MONSTER && reward.count >= 2;
}

bool hatches(const RecipeStatic* recipe) {
  return recipe && std::ranges::any_of(recipe->rewards, [](const InventoryEntityPtr& reward) {
           return isHatchedMonster(*reward);
         });
}

// --- may it come out

namespace {

ValidationCode HasEnoughSpace(const ServerCommand& command, const Structure& structure,
                              const PlayerState& player, std::int32_t index) {
  const InventoryEntityList rewards = craftingRewardList(command, structure, player, index);
  const ValidationCode space = HasEnoughInventorySpace(player, rewards);
  if (space != ValidationCode::SUCCESS) return space;
  std::int32_t beds = 0;
  for (const InventoryEntityPtr& reward : rewards) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(reward->entity.Object());
    if (monster && isHatchedMonster(*reward)) beds += monster->beds;
  }
  if (beds <= 0) return ValidationCode::SUCCESS;
  const std::int32_t home = coreIslandId();
  if (bedCount(player, home) - usedBeds(player, home) < beds) return ValidationCode::INSUFFICIENT_BEDS;
  const bool isStorageOverfull = getStaticDataVersion() < dataSince::storageUnchecked &&
                                 storageBedCount(player, home) < usedStorageBeds(player, home);
  return isStorageOverfull ? ValidationCode::INSUFFICIENT_STORAGE : ValidationCode::SUCCESS;
}

}  // namespace

ValidationCode canCollect(const ServerCommand& command, const Structure& structure, const PlayerState& player,
                          std::int32_t index) {
  const CraftingQueue& queue = structure.craftingQueue;
  const std::int32_t item = itemToTake(index);
  if (!queue.peek(item) || queue.secondsSinceDone(item, command.when) < 0)
    return ValidationCode::NO_ITEMS_FOUND;
  return HasEnoughSpace(command, structure, player, index);
}

ValidationCode canPlaceReward(const ServerCommand& command, const Structure& structure,
                              const PlayerState& player, std::int32_t islandId, std::int32_t gridId,
                              std::int32_t x, std::int32_t y, bool flip, std::int32_t index) {
  const ValidationCode code = canCollect(command, structure, player, index);
  if (code != ValidationCode::SUCCESS) return code;
  const RecipeStatic* recipe = queuedRecipe(structure, itemToTake(index));
  if (!recipe) return ValidationCode::NO_ITEMS_FOUND;
  RNG preview = structure.craftingQueue.rng;
  for (const InventoryEntityPtr& reward : recipe->internalFindReward(false, preview, player.info.level)) {
    const EntityType type = reward->getItemCategory();
    if (type != EntityType::MONSTER && type != EntityType::STRUCTURE && type != EntityType::DECORATION)
      continue;
    const ValidationCode place = canPlaceItem(player, reward->entity, islandId, gridId, x, y, flip);
    if (place != ValidationCode::SUCCESS) return place;
  }
  return ValidationCode::SUCCESS;
}

// --- what comes out

namespace {

// Versions differ in what an explorer may bring home.
struct CaveRules {
  bool filtersGenes;        // as it does rare finds
  bool oneDrawForSeasonal;  // monsters, who else draw until they find anything
};

// First something rare, then something that goes with the explorer's genes.
InventoryEntityList drawCave(const ServerCommand& command, const Structure& cave, const PlayerState& player,
                             RNG& rng, CaveRules rules) {
  // Who can find nothing that the player may have comes home without it.
  constexpr int mostDraws = 1000;
  const WorldEntityPtr explorer = findItemInstance(kept(cave, 2));
  const bool isSeasonal = explorer && tuning().isSeasonalMonster(explorer->staticData.Id());
  InventoryEntityList finds;
  const auto draw = [&](const RecipeStatic& recipe, bool filters) {
    for (InventoryEntityPtr& found : recipe.internalFindReward(true, rng, player.info.level)) {
      const bool isForbidden = found->entity->getIsLocked(&command.offer()) ||
                               (!isSeasonal && tuning().isSeasonalEssence(found->getDatabaseID()));
      if (!filters || !isForbidden) finds.push_back(std::move(found));
    }
  };

  if (const auto* rarity = findDefinition<RecipeStatic>(kept(cave, 0))) draw(*rarity, true);
  const auto* gene = findDefinition<RecipeStatic>(kept(cave, 1));
  const std::size_t rareFinds = finds.size();
  for (int draws = 0; gene && finds.size() == rareFinds && draws < mostDraws; ++draws) {
    draw(*gene, rules.filtersGenes);
    if (isSeasonal && rules.oneDrawForSeasonal) break;
  }
  return finds;
}

// What the structures yield that keep beside their queue what they are doing. Some used to yield nothing.
InventoryEntityList drawSpecial(const ServerCommand& command, const Structure& structure,
                                const PlayerState& player, RNG& rng, CaveRules caveRules) {
  if (isCave(structure)) return drawCave(command, structure, player, rng, caveRules);
  const auto* recipe = findDefinition<RecipeStatic>(kept(structure, 0));
  const bool isWell = isWishingWell(structure) && getClientVersion() >= clientSince::wishesPay;
  if (isWell || isWhirlPool(structure)) {
    if (recipe) return recipe->internalFindReward(isWell, rng, player.info.level);
    InventoryEntityList returned;  // what went in
    for (const std::size_t i : {1, 2})
      RecipeStatic::addRewardToList(false, kept(structure, i), 1, player.info.level, returned);
    return returned;
  }
  if (isDeconstructor(structure) && getClientVersion() >= clientSince::deconstructionPays)
    return deconstruct(player, recipe, rng).rewards;
  return {};
}

// The airship has been away, or has docked for long enough.
void turnAirship(PlayerState& player, Structure& airship, ServerTime when) {
  if (kept(airship, 0) == airshipAway) {
    ServerTime back = airship.craftingQueue.startTime;
    back.addSeconds(airship.craftingQueue.getTotalSecondsAtIndex(0));
    dockAirship(player, airship, back);
  } else if (kept(airship, 0) == airshipDocked) {
    GameServerStateBase::Instance().getQuestManager().boatOrderIsReady(player, airship, when);
  }
}

// An explorer is free again, and makes coins from now on.
void comeHome(PlayerState& player, const Structure& cave, ServerTime when) {
  const WorldEntityPtr explorer = player.findItemInstance(kept(cave, 2));
  if (!explorer || getStaticDataVersion() < dataSince::busyExplorers) return;
  explorer->setBusy(false);
  auto* monster = dynamic_cast<Monster*>(explorer.get());
  if (monster && getStaticDataVersion() >= dataSince::separateTimers) monster->ResetCoinProduction(when);
}

// Takes the item out of the queue, and draws what it yields.
InventoryEntityList take(const ServerCommand& command, Structure& structure, PlayerState& player,
                         std::int32_t index) {
  CraftingQueue& queue = structure.craftingQueue;
  if (!isSpecial(structure, index)) {
    const auto* recipe = findDefinition<RecipeStatic>(queue.pop(index).recipeId);
    return recipe ? recipe->internalFindReward(false, queue.rng, player.info.level) : InventoryEntityList();
  }
  if (isBoat(structure)) {
    turnAirship(player, structure, command.when);
    return {};
  }
  const bool keepsWord = getClientVersion() >= clientSince::caveKeepsWord;
  InventoryEntityList rewards = drawSpecial(command, structure, player, queue.rng, {keepsWord, keepsWord});
  if (isCave(structure)) comeHome(player, structure, command.when);
  queue.pop();
  return rewards;
}

}  // namespace

InventoryEntityList craftingRewardList(const ServerCommand& command, const Structure& structure,
                                       const PlayerState& player, std::int32_t index) {
  const CraftingQueue& queue = structure.craftingQueue;
  if (queue.internalQueueCount() == 0) return {};
  RNG preview = queue.rng;
  if (isSpecial(structure, itemToTake(index)))
    return drawSpecial(command, structure, player, preview,
                       {true, getClientVersion() >= clientSince::oneSeasonalDraw});
  const RecipeStatic* recipe = queuedRecipe(structure, itemToTake(index));
  return recipe ? recipe->internalFindReward(false, preview, player.info.level) : InventoryEntityList();
}

void processReward(const ServerCommand& command, const InventoryEntity& reward, PlayerState& player,
                   const std::shared_ptr<Structure>& crafter) {
  using enum QuestEventName;
  const auto tell = [&](const QuestEventBatch& events) {
    GameServerStateBase::Instance().getQuestManager().triggerEvent(player, command.when, events);
  };
  const std::int32_t id = reward.getDatabaseID(), count = cut32(reward.count);
  const EntityType type = reward.getItemCategory();
  if (isCave(*crafter)) tell({{CAVE_COLLECT_ITEM, id}});
  tell({{CRAFT_ITEM, id, count}});
  if (type == EntityType::DECORATION && count > 0) tell({{CRAFT_ITEM, 0}, {DECORATION_STATIC, id}});

  if (isHatchedMonster(reward)) {
    const MonsterPtr monster = createMonster(player, *reward.entity, count - 1, 0);
    if (monster->getLevel() == 1) {
      tell({{MONSTER_HATCH, id}});
      player.updateRecipeList(id);
    }
    // Nobody has said where it will stand, so it waits in storage.
    monster->internalSetPosition(crafter->islandDatabaseId, crafter->gridId, crafter->x, crafter->y, false);
    player.addInstanceItem(monster);
    player.placeInStorage(monster);
  } else if (id == tuning().structureUpgrade.Id()) {
    if (crafter->getLevel() >= count) return;
    crafter->setLevel(crafter->getLevel() + 1);
    tell({{STRUCTURE_STATIC, crafter->staticData.Id()}, {STRUCTURE_LEVEL, crafter->getLevel()}});
  } else if (id == tuning().structureDestroy.Id()) {
    player.destroyInstanceItem(crafter);
    tell({{OBSTACLE_REMOVE, crafter->staticData.Id()}});
  } else if (type != EntityType::RECIPE || player.inventory.count(id) < 1) {
    player.addItem(PlayerState::InventoryType::Default, reward);
  }
}

// --- GameCraftQueueCollect

namespace {

// Who is still in the egg, hatches, or comes back from another place or island. Other commands name the
// hatchery or the spot.
bool needsPlace(const Structure& structure, std::int32_t index) {
  if (isHatchery(structure)) return hatches(queuedRecipe(structure, index));
  return isEggOfPair(structure, index) || (hasTraveller(structure) && !isCave(structure));
}

}  // namespace

ValidationCode GameCraftQueueCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure || needsPlace(*structure, itemToTake(queueIndex)))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  const ValidationCode code = canCollect(*this, *structure, player, queueIndex);
  // What is cleared away leaves things behind even in a full vault.
  const bool isCleared = hasReward(queuedRecipe(*structure), tuning().structureDestroy);
  return code == ValidationCode::INSUFFICIENT_INVENTORY_SPACE && isCleared ? ValidationCode::SUCCESS : code;
}

InventoryEntityList GameCraftQueueCollect::reward(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure) return {};
  InventoryEntityList rewards = craftingRewardList(*this, *structure, player, queueIndex);
  rewards.push_back(std::make_shared<InventoryEntity>(XPID(), xpForValue(coinValue(rewards), offer())));
  return rewards;
}

std::int32_t GameCraftQueueCollect::diamondCost(PlayerState& player) {
  return GameStructureSpeedup::offerDiamondCost(player, *this);
}

void GameCraftQueueCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> crafter = requireStructure(player, instanceId);
  const std::int32_t index = itemToTake(queueIndex);
  const RecipeStatic* recipe = queuedRecipe(*crafter, index);
  if (recipe) player.addPiggybank(CommandXPEnum::CRAFT_STANDARD, recipe->baseTime);

  const InventoryEntityList rewards = take(*this, *crafter, player, index);
  if (hasReward(recipe, tuning().structureDestroy)) {
    for (const InventoryEntityPtr& reward : rewards) {
      if (reward->getInventoryVisible() || isDiamonds(*reward))
        triggerEvent(player, {{QuestEventName::OBSTACLE_REMOVE_REWARD, reward->getDatabaseID()}});
    }
  }
  for (const InventoryEntityPtr& reward : rewards) processReward(*this, *reward, player, crafter);
  const std::int64_t value = coinValue(rewards);
  player.addItem(PlayerState::InventoryType::Default, XPID(), xpForValue(value, offer()));

  metrics.add("structure", crafter.get());
  metrics.add("items", rewards);
  metrics.add("xp", xpHundredthsForValue(value, offer()));
  if (getClientVersion() < clientSince::essencesReported || !isDeconstructor(*crafter)) return;
  const PlayerStateStatic& roles = tuning();
  for (const auto& [name, essence] : {std::pair{"music_essence_count", &roles.musicEssence},
                                      {"plant_essence_count", &roles.plantEssence},
                                      {"cold_essence_count", &roles.coldEssence},
                                      {"air_essence_count", &roles.airEssence},
                                      {"water_essence_count", &roles.waterEssence},
                                      {"earth_essence_count", &roles.earthEssence},
                                      {"fire_essence_count", &roles.fireEssence}})
    metrics.add(name, player.inventory.count(essence->Id()));
}

}  // namespace quav
