#include "commands/exploring/rift.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"

namespace quav {
namespace {

// The first recipe with a chance of its own that gives a monster this colour; none when there is none.
const RecipeStatic* findRecipeOfColor(const LootTableStatic& monsters, ChromaticColor color) {
  for (const EntityStatic* entry : monsters.GetEntityStatic(true)) {
    const auto* recipe = dynamic_cast<const RecipeStatic*>(entry);
    const MonsterStatic* monster = recipe ? findRiftMonster(*recipe) : nullptr;
    if (monster && monster->chromaticColor == color) return recipe;
  }
  return nullptr;
}

bool isFragment(const InventoryEntityPtr& item) {
  return dynamic_cast<const ChromaticFragmentStatic*>(item->entity.Object());
}

}  // namespace

// --- GameRiftExplorePrep

void GameRiftExplorePrep::ownKeys(JsonKeys& json) {
  json.key("monster", monsterInstanceId);
  json.key("fragmentId", fragmentId);
  json.key("fragmentQuantity", fragmentNum);
  json.key("crystalId", crystalId, -1);
  json.key("CrystalQuantity", crystalNum, 0);
  json.key("riftId", riftId);
  json.key("island", islandId);
}

const ChromaticFragmentStatic* GameRiftExplorePrep::fragment() const {
  return fragmentNum > 0
             ? dynamic_cast<const ChromaticFragmentStatic*>(findDefinition<EntityStatic>(fragmentId))
             : nullptr;
}

std::shared_ptr<RiftScheduleInstance> GameRiftExplorePrep::schedule() const {
  const auto schedules = Schedules::Instance();
  return schedules ? schedules->getRiftScheduleInstanceById(riftId) : nullptr;
}

bool GameRiftExplorePrep::IsCombinationValid(const WorldEntity& rift, const WorldEntity& monster,
                                             const ChromaticFragmentStatic* fragment) {
  const LootTableStatic* monsters = findRiftLootTable(findRiftRecipe(rift, monster));
  if (!monsters) return false;
  if (!fragment) return true;
  const auto* definition = dynamic_cast<const MonsterStatic*>(monster.staticData.Object());
  return definition && definition->chromaticColor != fragment->fragmentColor &&
         findRecipeOfColor(*monsters, fragment->fragmentColor);
}

ValidationCode GameRiftExplorePrep::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> rift = findStructure(player, instanceId);
  if (!rift || !isRift(*rift)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (player.info.level < rift->getStructureStatic()->level) return ValidationCode::INSUFFICIENT_LEVEL;
  const std::shared_ptr<RiftScheduleInstance> opening = schedule();
  if (!opening) return ValidationCode::INVALID_OFFER;
  if (!opening->isActiveAt(when)) return ValidationCode::INVALID_TIME;
  const MonsterPtr monster = findMonster(player, monsterInstanceId);
  // One that is on a journey is not there to be sent on another.
  const bool isAway = monster && monster->inLimbo() && !player.inStorage(*monster);
  if (!monster || isAway || !opening->activeMonster(monster->staticData.Id()))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!opening->activeIsland(islandId) || !findDefinition<IslandStatic>(islandId))
    return ValidationCode::INVALID_ISLAND;
  if (!IsCombinationValid(*rift, *monster, fragment())) return ValidationCode::INVALID_COMBINATION;
  if (!monster->getMonsterStatic()->isValidIsland(islandId)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!hasFreeSlot(*rift)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  return missingItems(player).empty() ? ValidationCode::SUCCESS : ValidationCode::INSUFFICIENT_ITEM;
}

// --- what it costs

InventoryEntityList GameRiftExplorePrep::cost(PlayerState& player) {
  const WorldEntityPtr rift = player.findItemInstance(instanceId);
  const WorldEntityPtr monster = player.findItemInstance(monsterInstanceId);
  const RecipeStatic* recipe = rift && monster ? findRiftRecipe(*rift, *monster) : nullptr;
  const auto* island = findDefinition<IslandStatic>(islandId);
  if (!recipe || !island) return {};
  InventoryEntityList costs;
  for (const InventoryEntityPtr& item : recipe->requirements) {
    if (isGene(*item) || item->getItemCategory() == EntityType::MONSTER) continue;
    std::int64_t count = item->count;
    if (isCoins(*item)) {
      count = getStaticDataVersion() >= dataSince::integerCoins
                  ? wrappingMultiply(count, std::int64_t{island->coinMultiplierInt}) / 100000
                  : truncateTo<std::int64_t>(static_cast<float>(count) * island->coinProductionModifier);
    }
    costs.push_back(std::make_shared<InventoryEntity>(item->getDatabaseID(), count));
  }
  if (fragment()) costs.push_back(std::make_shared<InventoryEntity>(fragmentId, fragmentNum));
  if (crystalId != -1 && crystalNum > 0)
    costs.push_back(std::make_shared<InventoryEntity>(crystalId, crystalNum));
  return costs;
}

InventoryEntityList GameRiftExplorePrep::CostRiftPrep(PlayerState& player) {
  return costApplyCoupon(cost(player), offer());
}

InventoryEntityList GameRiftExplorePrep::missingItems(PlayerState& player) {
  return quav::missingItems(player, CostRiftPrep(player));
}

std::int32_t GameRiftExplorePrep::diamondCost(PlayerState& player) {
  return offer().applyModDiamondDown(missingDiamondCost(player, missingItems(player), islandId));
}

// --- what comes of it. The order of the draws is part of the rules.

const RecipeStatic* GameRiftExplorePrep::drawRecipe(const LootTableStatic& monsters, RNG& rng) const {
  const ChromaticFragmentStatic* spent = fragment();
  if (!spent) return dynamic_cast<const RecipeStatic*>(monsters.GetResult(rng));
  const RecipeStatic* wanted = findRecipeOfColor(monsters, spent->fragmentColor);
  if (!wanted) return nullptr;
  double bonus = static_cast<double>(tuning().fragmentBoost) * static_cast<double>(fragmentNum);
  if (const auto* island = findDefinition<IslandStatic>(islandId); island && crystalNum > 0) {
    const std::int32_t boost = crystalId == island->baseCrystal.Id()       ? tuning().baseCrystalBoost
                               : crystalId == island->polishedCrystal.Id() ? tuning().polishedCrystalBoost
                               : crystalId == island->carvedCrystal.Id()   ? tuning().carvedCrystalBoost
                                                                           : 0;
    bonus += static_cast<double>(boost) * static_cast<double>(crystalNum);
  }
  const bool isLucky =
      monsters.FlipCoinForItem(rng, wanted->getDatabaseID(), truncateTo<std::int32_t>(bonus));
  return isLucky ? wanted : findRiftFailRecipe(monsters);
}

GameRiftExplorePrep::Outcome GameRiftExplorePrep::explore(const WorldEntity& rift, const WorldEntity& monster,
                                                          RNG& rng) const {
  const LootTableStatic* monsters = findRiftLootTable(findRiftRecipe(rift, monster));
  Outcome outcome;
  outcome.recipe = monsters ? drawRecipe(*monsters, rng) : nullptr;
  if (!outcome.recipe) return {};
  outcome.monster = findRiftMonster(*outcome.recipe);
  if (!outcome.monster) outcome.monster = dynamic_cast<const MonsterStatic*>(monster.staticData.Object());

  const InventoryEntityPtr fragments = findRiftFragment(*outcome.recipe);
  std::int64_t amount = 0;
  if (fragments && outcome.monster) {
    IntegerDecimal exact(fragments->count);
    if (const auto opening = schedule())
      exact = opening->GetFragmentAmountWithBonuses(exact, monster.staticData.Id(),
                                                    outcome.monster->getDatabaseID(), islandId);
    amount = exact.IntegralPart();
  }
  for (std::int64_t i = 0; i < amount; ++i) {
    const auto* table = static_cast<const LootTableStatic*>(fragments->entity.Object());
    if (const EntityStatic* found = table->GetResult(rng))
      outcome.finds.push_back(std::make_shared<InventoryEntity>(found->getDatabaseID(), 1));
  }

  // A crystal takes the place of the last fragment, if all of them were found.
  const auto* island = findDefinition<IslandStatic>(islandId);
  const EntityStatic* crystal = island ? island->baseCrystal.Object() : nullptr;
  if (crystal && rng.rand(100) < tuning().crystalRewardWeight) {
    if (amount > 0 && std::ssize(outcome.finds) == amount) outcome.finds.pop_back();
    outcome.finds.push_back(std::make_shared<InventoryEntity>(crystal->getDatabaseID(), 1));
  }
  return outcome;
}

InventoryEntityList GameRiftExplorePrep::reward(PlayerState& player) {
  const std::shared_ptr<Structure> rift = findStructure(player, instanceId);
  const MonsterPtr monster = findMonster(player, monsterInstanceId);
  if (!rift || !monster) return {};
  RNG preview = rift->craftingQueue.rng;
  return explore(*rift, *monster, preview).finds;
}

void GameRiftExplorePrep::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> rift = requireStructure(player, instanceId);
  const MonsterPtr monster = requireMonster(player, monsterInstanceId);
  CraftingQueue& queue = rift->craftingQueue;
  Outcome outcome = explore(*rift, *monster, queue.rng);
  if (!outcome.monster)
    throw NotFoundError(fmt::format("the rift has nothing for {}", monster->staticData.Id()));

  // The explorer, the monster that comes back, and then how many of what: fragments first.
  std::vector<std::int32_t> data = {monsterInstanceId, outcome.monster->getDatabaseID()};
  std::ranges::stable_partition(outcome.finds, isFragment);
  for (const InventoryEntityPtr& find : outcome.finds) {
    std::size_t kind = 3;
    while (kind < data.size() && data[kind] != find->getDatabaseID()) kind += 2;
    if (kind >= data.size()) data.insert(data.end(), {0, find->getDatabaseID()});
    ++data[kind - 1];
  }
  queue.specializedData = std::move(data);

  player.removeItems(PlayerState::InventoryType::Default, CostRiftPrep(player));
  collectBeforeLeaving(player, monsterInstanceId, when, metrics);
  const std::int32_t limbo = tuning().limboIsland.Id();
  if (player.inStorage(*monster)) {
    player.removeFromStorage(monster, limbo, 0, 0, 0, false);
  } else {
    player.moveItem(monster, limbo, 0, 0, 0, false);
  }

  IntegerDecimal time(outcome.recipe->baseTime);
  if (const auto opening = schedule())
    time = opening->GetExplorationTimeWithBonuses(time, monster->staticData.Id(),
                                                  outcome.monster->getDatabaseID(), islandId);
  rift->internalQueueRecipe(*outcome.recipe, when, cut32(time.IntegralPart()));
  triggerEvent(player, {{QuestEventName::CHROMATIC_RIFT, monster->staticData.Id()}});
  metrics.add("monster", monster.get());
}

// --- GameRiftExploreCollect

ValidationCode GameRiftExploreCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> rift = findStructure(player, instanceId);
  if (!rift || !isRift(*rift)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (player.info.level < rift->getStructureStatic()->level) return ValidationCode::INSUFFICIENT_LEVEL;
  const CraftingQueue& queue = rift->craftingQueue;
  if (!queue.peek() || queue.secondsSinceDone(0, when) < 0 || queue.specializedData.size() < 2)
    return ValidationCode::NO_ITEMS_FOUND;
  const RiftResults results = resultsRiftCollect(*rift);
  if (!results.explorer) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const MonsterStatic* monster = results.resultMonster;
  const ValidationCode code = canPlaceItem(player, monster, islandId, gridId, x, y, flip);
  if (code != ValidationCode::INSUFFICIENT_BEDS || getStaticDataVersion() >= dataSince::chromaticsNeedBeds)
    return code;
  // Once it needed no bed, but a spot; which was looked at last.
  return canMoveItem(player, 0, islandId, gridId, x, y, monster->getWidth(islandId),
                     monster->getHeight(islandId), flip);
}

InventoryEntityList GameRiftExploreCollect::reward(PlayerState& player) {
  const std::shared_ptr<Structure> rift = findStructure(player, instanceId);
  if (!rift || rift->craftingQueue.specializedData.size() < 2) return {};
  const RiftResults results = resultsRiftCollect(*rift);
  InventoryEntityList rewards;
  const auto add = [&](const auto& found) {
    if (found.entityStatic)
      rewards.push_back(
          std::make_shared<InventoryEntity>(found.entityStatic->getDatabaseID(), found.quantity));
  };
  std::ranges::for_each(results.fragments, add);
  std::ranges::for_each(results.crystals, add);
  return rewards;
}

void GameRiftExploreCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> rift = requireStructure(player, instanceId);
  const InventoryEntityList rewards = reward(player);
  const RiftResults results = resultsRiftCollect(*rift);
  const MonsterPtr explorer = requireMonster(player, results.explorer ? results.explorer->instanceId : 0);
  if (!results.resultMonster) throw NotFoundError("the catalogue lacks the monster that comes back");
  rift->craftingQueue.pop();

  const MonsterPtr monster = createMonster(player, *results.resultMonster, explorer->getLevel(), 0);
  monster->name = explorer->name;
  monster->ResetCoinProduction(when);
  monster->internalSetPosition(islandId, gridId, x, y, flip);
  player.addInstanceItem(monster);
  player.destroyInstanceItem(explorer);
  placed = monster;

  const std::int64_t value = coinValue(rewards);
  player.addItems(PlayerState::InventoryType::Default, rewards);
  player.addPiggybank(CommandXPEnum::TELEPORT_COLLECT, cut32(value));
  player.addItem(PlayerState::InventoryType::Default, XPID(), xpForValue(value, offer()));
  metrics.add("results", results.resultMonster);
}

}  // namespace quav
