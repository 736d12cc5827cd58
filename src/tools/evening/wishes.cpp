#include "tools/evening/wishes.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/entities/buying_entities.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/order_completion.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/work.h"

namespace quav {

// Where food and materials are made, and not a place for errands.
bool isWorkshop(const Structure& structure) {
  return !isBreedingGround(structure) && !isHatchery(structure) && !isCave(structure) &&
         !isWishingWell(structure) && !isDeconstructor(structure) && !isWhirlPool(structure) &&
         !isTeleporter(structure) && !isRift(structure) && !isBoat(structure) &&
         tuning().costumeTrunk.Id() != structure.staticData.Id();
}

const InventoryEntity* product(const RecipeStatic* recipe) {
  return recipe && !recipe->rewards.empty() ? recipe->rewards.front().get() : nullptr;
}

std::vector<std::shared_ptr<Structure>> structuresOf(const PlayerState& player) {
  auto all = only<Structure>(player.getInstanceItems());
  std::erase_if(all, [](const auto& one) { return one->inLimbo() || !one->getStructureStatic(); });
  return all;
}

std::int64_t coinsOf(const InventoryEntityList& cost) {
  std::int64_t coins = 0;
  for (const InventoryEntityPtr& item : cost) {
    if (isCoins(*item)) coins += item->count;
  }
  return coins;
}

InventoryEntityList upgradePrice(const Structure& structure) {
  if (const RecipeStatic* recipe = findUpgradeRecipe(structure)) return recipe->requirements;
  const QuestPtr order = getOrder(structure);
  return order ? orderCost(*order) : InventoryEntityList();
}

std::int32_t freeBeds(const PlayerState& player) {
  return bedCount(player, coreIslandId()) - usedBeds(player, coreIslandId());
}

namespace {

bool makesItem(const RecipeStatic* recipe) {
  const InventoryEntity* made = product(recipe);
  return made && made->getItemCategory() == EntityType::GENERIC && made->getInventoryVisible();
}

bool isQueued(const Structure& structure, const RecipeStatic& recipe) {
  return std::ranges::any_of(
      structure.craftingQueue.internalQueuedItems(),
      [&](const CraftingQueuedItem& item) { return item.recipeId == recipe.databaseId; });
}

void addTo(std::map<std::int32_t, std::int64_t>& counts, const InventoryEntityList& items) {
  for (const InventoryEntityPtr& item : items) counts[item->getDatabaseID()] += item->count;
}

}  // namespace

// One that costs nothing waits until a goal leads there.
const IslandStatic* nextIsland(const PlayerState& player) {
  const auto isAskedFor = [&](const IslandStatic& island) {
    return std::ranges::any_of(player.activeQuests, [&](const QuestPtr& quest) {
      return quest->data && std::ranges::any_of(quest->data->goals.goals, [&](const QuestGoal& goal) {
               return goal.eventName == QuestEventName::TELEPORT_ISLAND_STATIC &&
                      goal.value == island.databaseId;
             });
    });
  };
  for (const auto& island : GameServerState::Instance().getStaticData()->islands.GetList()) {
    const bool isOpen = island->coinCost > 0 || isAskedFor(*island);
    if (isOpen && island->level <= player.info.level && !player.hasIsland(island->databaseId))
      return island.get();
  }
  return nullptr;
}

bool isSavingForIsland(const PlayerState& player) { return nextIsland(player) && !dearestWish(player).entry; }

// Something in the shop that they do not have yet, and for which they save. What is cheap tempts them, and a
// new monster or an island twice as much as a building; a decoration has to be very cheap. Other islands are
// for singers. None while they save for an island.
Wish dearestWish(const PlayerState& player) {
  const std::int32_t home = coreIslandId();
  Wish wish;
  double least = std::numeric_limits<double>::max();
  if (const IslandStatic* island = nextIsland(player)) least = island->coinCost / 2.0;
  for (const auto& [id, entry] : GameServerState::Instance().getStaticData()->itemList()) {
    const auto* thing = dynamic_cast<const WorldEntityStatic*>(entry.get());
    if (!thing || !thing->storeVisible || thing->isLocked || thing->level > player.info.level) continue;
    const auto* structure = dynamic_cast<const StructureStatic*>(thing);
    const bool isMonster = thing->getType() == EntityType::MONSTER;
    const double charm = isMonster ? 2 : structure ? 1 : 0.25;
    const int most = structure ? structure->maxPerIsland : 1;
    for (const auto& island : player.getIslands()) {
      const std::int32_t where = island->islandDatabaseId;
      if ((where != home && !isMonster) || countEntities(player, *thing, where) >= most) continue;
      const auto price = static_cast<double>(coinsOf(GameEntityBuy::buyCost(player, *thing, where, true)));
      if (price == 0 || price / charm >= least) continue;
      const auto spot = freeSpot(player, *thing, where);
      if (!spot || IsEntityValidOnIsland(thing, where) != ValidationCode::SUCCESS ||
          HasEnoughBed(player, thing, where) != ValidationCode::SUCCESS)
        continue;
      least = price / charm;
      wish = {thing, where, *spot};
    }
  }
  return wish;
}

Wish pearlWish(const PlayerState& player, std::int64_t lessThan) {
  const std::int32_t home = coreIslandId();
  Wish wish;
  for (const auto& [id, entry] : GameServerState::Instance().getStaticData()->itemList()) {
    const auto* thing = dynamic_cast<const WorldEntityStatic*>(entry.get());
    if (!thing || !thing->storeVisible || thing->isLocked || thing->level > player.info.level ||
        countEntities(player, *thing, home) > 0)
      continue;
    const InventoryEntityList cost = GameEntityBuy::buyCost(player, *thing, home, true);
    if (cost.size() != 1 || !isDiamonds(*cost.front()) || cost.front()->count >= lessThan) continue;
    const auto spot = freeSpot(player, *thing, home);
    if (!spot) continue;
    lessThan = cost.front()->count;
    wish = {thing, home, *spot};
  }
  return wish;
}

std::int64_t priceOfWishes(const PlayerState& player) {
  std::int64_t price = 0;
  if (const IslandStatic* island = nextIsland(player)) price += island->coinCost;
  for (const auto& [id, entry] : GameServerState::Instance().getStaticData()->itemList()) {
    const auto* thing = dynamic_cast<const WorldEntityStatic*>(entry.get());
    if (!thing || !thing->storeVisible || thing->isLocked || thing->level > player.info.level) continue;
    for (const auto& island : player.getIslands()) {
      const std::int32_t where = island->islandDatabaseId;
      const bool isWanted = where == coreIslandId() || thing->getType() == EntityType::MONSTER;
      if (isWanted && countEntities(player, *thing, where) == 0 &&
          IsEntityValidOnIsland(thing, where) == ValidationCode::SUCCESS)
        price += coinsOf(GameEntityBuy::buyCost(player, *thing, where, true));
    }
  }
  for (const auto& structure : growingStructures(player)) price += coinsOf(upgradePrice(*structure));
  return price;
}

// Those that can have another level now, as far as the level goes.
std::vector<std::shared_ptr<Structure>> growingStructures(const PlayerState& player) {
  std::vector<std::shared_ptr<Structure>> growing;
  for (const auto& structure : structuresOf(player)) {
    const RecipeStatic* recipe = findUpgradeRecipe(*structure);
    const StructureStatic* kind = structure->getStructureStatic();
    if (isBoat(*structure) || !kind->canUpgrade() || structure->getLevel() >= kind->maxLevel) continue;
    if (recipe && (isQueued(*structure, *recipe) || recipe->level > player.info.level)) continue;
    if (structure->islandDatabaseId != coreIslandId()) continue;
    if (isCastle(*structure) && freeBeds(player) < fewBeds) return {structure};
    growing.push_back(structure);
  }
  return growing;
}

ItemCounts orderWishes(const PlayerState& player) {
  ItemCounts wishes;
  for (const auto& [id, order] : player.orderMap) {
    const std::shared_ptr<Structure> structure = findStructure(player, id);
    if (!structure || isBoat(*structure)) addTo(wishes, orderCost(*order));
  }
  // A goal wants them to be made, however many there are.
  constexpr std::int64_t few = 4;
  const ServerTime now = GameServerState::Instance().getTime();
  for (const QuestPtr& quest : player.activeQuests) {
    if (!quest->data || quest->IsDone() || !quest->timer.isActiveAt(now)) continue;
    for (const QuestGoal& goal : quest->data->goals.goals) {
      const auto item = cut32(goal.value);
      if (goal.eventName == QuestEventName::CRAFT_ITEM && canBeMade(player, item))
        wishes[item] += player.inventory.count(item) + few;
    }
  }
  return wishes;
}

ItemCounts upgradeWishes(const PlayerState& player) {
  ItemCounts wishes;
  for (const auto& structure : growingStructures(player)) addTo(wishes, upgradePrice(*structure));
  return wishes;
}

// With all that is still needed to make them.
ItemCounts withParts(const PlayerState& player, ItemCounts total) {
  // Nothing in the catalogue is made in more than four steps.
  for (int step = 0; step < 4; ++step) {
    ItemCounts parts;
    for (const auto& [id, count] : total) {
      const std::int64_t lacking = count - player.inventory.count(id);
      const EntityStatic* item = lacking > 0 ? findDefinition<EntityStatic>(id) : nullptr;
      const RecipeStatic* recipe = item ? item->getRecipe() : nullptr;
      if (!recipe) continue;
      const std::int64_t made = std::max<std::int64_t>(product(recipe) ? product(recipe)->count : 1, 1);
      for (const InventoryEntityPtr& part : recipe->requirements)
        parts[part->getDatabaseID()] += part->count * ((lacking + made - 1) / made);
    }
    bool isNew = false;
    for (const auto& [id, count] : parts) {
      if (total[id] >= count) continue;
      total[id] = count;
      isNew = true;
    }
    if (!isNew) break;
  }
  return total;
}

// What is not there and not being made yet.
ItemCounts missingFor(const PlayerState& player, const ItemCounts& wishes) {
  ItemCounts missing;
  for (const auto& [id, count] : withParts(player, wishes)) {
    const std::int64_t lacking = count - player.inventory.count(id);
    if (lacking > 0) missing[id] = lacking;
  }
  for (const auto& structure : structuresOf(player)) {
    for (const CraftingQueuedItem& item : structure->craftingQueue.internalQueuedItems()) {
      const InventoryEntity* made = product(findDefinition<RecipeStatic>(item.recipeId));
      if (made && missing.contains(made->getDatabaseID())) missing[made->getDatabaseID()] -= made->count;
    }
  }
  return missing;
}

// What is wanted most. Without wishes it can be what there is least of, so that there is a little of
// everything.
const RecipeStatic* whatToMake(const PlayerState& player, const Structure& structure,
                               const ItemCounts& wanted, bool onlyWanted) {
  constexpr std::int64_t stock = 16;
  const RecipeStatic* best = nullptr;
  std::int64_t bestNeed = 0;
  for (const RecipeStatic* recipe : structure.getStructureStatic()->recipeBook.recipes) {
    if (!makesItem(recipe) || canWorkOn(player, structure, *recipe) != ValidationCode::SUCCESS ||
        !missingItems(player, recipe->requirements).empty())
      continue;
    const std::int32_t id = product(recipe)->getDatabaseID();
    const auto found = wanted.find(id);
    const bool isWanted = found != wanted.end() && found->second > 0;
    if (onlyWanted && !isWanted) continue;
    std::int64_t queued = 0;
    for (const auto& one : structuresOf(player)) {
      for (const CraftingQueuedItem& item : one->craftingQueue.internalQueuedItems())
        queued += item.recipeId == recipe->databaseId ? product(recipe)->count : 0;
    }
    const std::int64_t need = isWanted ? 100 + found->second : stock - player.inventory.count(id) - queued;
    if (need <= bestNeed) continue;
    best = recipe;
    bestNeed = need;
  }
  return best;
}

bool canBeMade(const PlayerState& player, std::int32_t itemId) {
  const EntityStatic* item = findDefinition<EntityStatic>(itemId);
  const RecipeStatic* recipe = item ? item->getRecipe() : nullptr;
  const StructureStatic* workshop = recipe ? item->getStructureForRecipe(recipe) : nullptr;
  return workshop && recipe->level <= player.info.level && countEntities(player, *workshop) > 0 &&
         std::ranges::all_of(recipe->requirements, [&](const InventoryEntityPtr& part) {
           return isCoins(*part) || player.inventory.count(part->getDatabaseID()) >= part->count ||
                  canBeMade(player, part->getDatabaseID());
         });
}

std::optional<Spot> freeSpot(const PlayerState& player, const WorldEntityStatic& entry,
                             std::int32_t islandId) {
  for (const auto& [id, grid] : player.getIslandByID(islandId)->getGrids()) {
    if (!IsGridUnlocked(player, islandId, id)) continue;
    if (const auto free = grid->findOpen(entry.getWidth(islandId), entry.getHeight(islandId), false))
      return Spot{id, free->first, free->second};
  }
  return {};
}

}  // namespace quav
