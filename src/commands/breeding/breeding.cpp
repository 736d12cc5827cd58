#include "commands/breeding/breeding.h"

#include <algorithm>

#include "commands/crafting/collecting.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"

namespace quav {
namespace {

const RecipeStatic* findHatchingRecipe(const RecipeStatic* egg) {
  const EntityStatic* monster = productOf(egg);
  return monster ? findMonsterRecipe(monster->getDatabaseID()) : nullptr;
}

// What comes of a pair; none when that is locked, and the child takes after one of its parents.
const EntityStatic* drawChild(const RecipeStatic* recipe, const Offer& offer, RNG& rng) {
  const EntityStatic* result = productOf(recipe);
  const auto isLocked = [&](const EntityStatic* kind) { return kind && kind->getIsLocked(&offer); };
  const auto* chances = dynamic_cast<const LootTableStatic*>(result);
  if (!chances) return isLocked(result) ? nullptr : result;
  LootTableStatic open;
  std::ranges::copy_if(chances->items, std::back_inserter(open.items),
                       [&](const LootItemStatic& item) { return !isLocked(item.entity); });
  return open.items.empty() ? nullptr : open.getResultForTable(rng);
}

}  // namespace

// --- GameBreederBreed

std::vector<std::int32_t> GameBreederBreed::getTargetEntityIDs() const {
  std::vector<std::int32_t> targets = ServerEntityCommandPair::getTargetEntityIDs();
  const WorldEntityPtr structure = findItemInstance(instanceId);
  const RecipeStatic* recipe =
      structure ? findBreedRecipe(*structure, findItemInstance(ent1).get(), findItemInstance(ent2).get())
                : nullptr;
  if (!recipe) return targets;
  targets.push_back(recipe->getDatabaseID());
  const EntityStatic* result = productOf(recipe);
  if (const auto* chances = dynamic_cast<const LootTableStatic*>(result)) {
    for (const LootItemStatic& item : chances->items) targets.push_back(item.entity.Id());
  }
  if (result) targets.push_back(result->getDatabaseID());
  return targets;
}

ValidationCode GameBreederBreed::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure || !isBreedingGround(*structure)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (getStaticDataVersion() >= dataSince::fullBreedingGrounds && !hasFreeSlot(*structure))
    return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  for (const std::int32_t id : {ent1, ent2}) {
    const MonsterPtr parent = findMonster(player, id);
    if (!parent || parent->getLevel() < tuning().minBreedLevel || parent->getMonsterStatic()->isLocked)
      return ValidationCode::REQUIREMENTS_NOT_MET;
  }
  return ValidationCode::SUCCESS;
}

void GameBreederBreed::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  const MonsterPtr first = requireMonster(player, ent1), second = requireMonster(player, ent2);
  CraftingQueue& queue = structure->craftingQueue;
  const RecipeStatic* recipe = findBreedRecipe(*structure, first.get(), second.get());
  const EntityStatic* child = drawChild(recipe, offer(), queue.rng);
  if (!child) child = queue.rng.randf() < 0.5f ? first->staticData : second->staticData;

  queue.specializedData = {first->staticData.Id(), second->staticData.Id()};
  const RecipeStatic* egg =
      findFertilizeRecipe(structure->getStructureStatic()->recipeBook, child->getDatabaseID());
  if (egg) structure->internalQueueRecipe(*egg, when, offer().getModTime());
  player.info.setLastBreedingCombination(instanceId, ent1, ent2);
  metrics.add("parent_1", first.get());
  metrics.add("parent_2", second.get());
  metrics.add("child", child);
}

// --- GameBreederCollect

ValidationCode GameBreederCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  const std::shared_ptr<Structure> nursery = findStructure(player, nurseryId);
  if (!structure || !nursery || !isBreedingGround(*structure) || !isHatchery(*nursery))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!hasFreeSlot(*nursery)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  const ValidationCode code = canCollect(*this, *structure, player);
  if (code != ValidationCode::SUCCESS) return code;
  return findHatchingRecipe(queuedRecipe(*structure)) ? ValidationCode::SUCCESS
                                                      : ValidationCode::RECIPE_NOT_FOUND;
}

InventoryEntityList GameBreederCollect::reward(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  const RecipeStatic* egg = structure ? queuedRecipe(*structure) : nullptr;
  return egg ? egg->rewards : InventoryEntityList();
}

void GameBreederCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  const std::shared_ptr<Structure> nursery = requireStructure(player, nurseryId);
  const auto& egg = requireDefinition<RecipeStatic>(structure->craftingQueue.pop().recipeId);
  const RecipeStatic* hatching = findHatchingRecipe(&egg);
  if (!hatching) throw NotFoundError(fmt::format("nothing hatches what {} yields", egg.getDatabaseID()));
  player.addPiggybank(CommandXPEnum::MONSTER_BREED, egg.baseTime);
  player.addItem(PlayerState::InventoryType::Default, XPID(), 1);
  nursery->internalQueueRecipe(*hatching, when, offer().getModTime());
  metrics.add("xp", std::int64_t{100});  // in hundredths
  metrics.add("breeding_structure", structure.get());
  metrics.add("nursery", nursery.get());
  metrics.add("monster", productOf(&egg));
}

// --- GameHatcherCollect

void GameHatcherCollect::ownKeys(JsonKeys& json) {
  json.key("grid", gridId);
  json.key("x", x);
  json.key("y", y);
  json.key("flip", flip);
  json.key("slot", index, 0);
}

ValidationCode GameHatcherCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> hatchery = findStructure(player, instanceId);
  if (!hatchery || !isHatchery(*hatchery)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return canPlaceReward(*this, *hatchery, player, hatchery->islandDatabaseId, gridId, x, y, flip, index);
}

void GameHatcherCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> hatchery = requireStructure(player, instanceId);
  CraftingQueue& queue = hatchery->craftingQueue;
  const bool isSeparate = getStaticDataVersion() >= dataSince::separateTimers;
  const CraftingQueuedItem egg = isSeparate ? queue.pop(index) : queue.pop();
  const auto& recipe = requireDefinition<RecipeStatic>(egg.recipeId);
  const InventoryEntityList rewards = recipe.internalFindReward(false, queue.rng, player.info.level);
  for (const InventoryEntityPtr& reward : rewards) {
    if (!isHatchedMonster(*reward)) {
      processReward(*this, *reward, player, hatchery);
      continue;
    }
    const MonsterPtr monster =
        createMonster(player, *reward->entity, static_cast<std::int32_t>(reward->count) - 1, coreIslandId());
    if (isSeparate) monster->ResetCoinProduction(when);
    if (monster->getLevel() == 1) {
      triggerEvent(player, hatchEvents(*reward->entity, hatchery->islandDatabaseId));
      player.updateRecipeList(reward->getDatabaseID());
    }
    monster->internalSetPosition(hatchery->islandDatabaseId, gridId, x, y, flip);
    player.addInstanceItem(monster);
    placed = monster;
  }
  const std::int64_t value = coinValue(rewards);
  player.addPiggybank(CommandXPEnum::MONSTER_HATCH, recipe.baseTime);
  player.addItem(PlayerState::InventoryType::Default, XPID(), xpForValue(value, offer()));
  metrics.add("structure", hatchery.get());
  metrics.add("items", rewards);
  metrics.add("xp", xpHundredthsForValue(value, offer()));
}

// --- ServerCheatMonsterLevel

void ServerCheatMonsterLevel::internalProcess(PlayerState& player, MetricsData&) {
  for (const MonsterPtr& monster : getPlayerMonsters(player, coreIslandId())) monster->setLevel(level);
}

}  // namespace quav
