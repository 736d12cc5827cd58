// What an entry is worth, which follows from what it costs or what it is made of.

#include <algorithm>
#include <unordered_map>

#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/inventory.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

const GameStaticState& catalogue() {
  const GameStaticState* current = GameServerStateBase::Instance().getStaticData();
  if (!current) throw NullAccessError("there is no catalogue yet");
  return *current;
}

// Answers one question. Whatever many recipes share is worked out once; an entry that leads back to itself
// adds nothing, and neither does one that the catalogue lacks.
class Appraisal {
 public:
  explicit Appraisal(std::int32_t islandId)
      : islandId_(islandId), version_(GameServerStateBase::Instance().getStaticDataVersion()) {}

  double coinValue(const EntityStatic& entry) {
    const auto [known, isNew] = coinValues_.try_emplace(&entry, 0.0);
    if (isNew) {
      const double value = findCoinValue(entry);
      return coinValues_[&entry] = value;
    }
    return known->second;
  }

  std::int32_t ingredientLevel(const EntityStatic& entry) {
    const auto [known, isNew] = levels_.try_emplace(&entry, 1);
    if (isNew) {
      const std::int32_t level = findIngredientLevel(entry);
      return levels_[&entry] = level;
    }
    return known->second;
  }

  // What making it adds to the value of what it is made of.
  double workValue(const EntityStatic& entry, const RecipeStatic& recipe) {
    return 2 * (recipe.baseTime / 60.0 + (entry.level + 5.0) + ingredientLevel(entry));
  }

  // Leaves out one entry, which a recipe may need itself.
  double listValue(const InventoryEntityList& list, std::int32_t exceptId = EntityStatic::NULL_ITEM) {
    double value = 0;
    for (const auto& part : list) {
      if (part->getDatabaseID() != exceptId) value += partValue(*part);
    }
    return value;
  }

 private:
  double partValue(const InventoryEntity& part) {
    const EntityStatic* entry = catalogue().getItemByID(part.getDatabaseID());
    return entry ? coinValue(*entry) * static_cast<double>(part.count) : 0;
  }

  double findCoinValue(const EntityStatic& entry) {
    const std::int32_t id = entry.getDatabaseID();
    if (id == CoinsID()) return 1;

    const auto* recipe =
        version_ >= dataSince::fixedPrices ? dynamic_cast<const RecipeStatic*>(&entry) : nullptr;
    if (!recipe && id != DiamondsID()) recipe = entry.getRecipe();
    const bool isFixed = version_ >= dataSince::fixedPrices && entry.ignoreSellRecipe;
    if (!recipe || isFixed) return costValue(entry);
    return listValue(recipe->requirements, id) + workValue(entry, *recipe);
  }

  double costValue(const EntityStatic& entry) {
    if (version_ < dataSince::risingPrices || entry.getType() != EntityType::STRUCTURE) {
      return listValue(entry.cost);
    }
    // The cost list of a structure has one price for each that the player owns already.
    const std::size_t owned = countOwned(entry);
    if (owned > entry.cost.size()) return listValue(entry.cost);
    return owned == 0 ? 0 : partValue(*entry.cost[owned - 1]);
  }

  std::size_t countOwned(const EntityStatic& entry) const {
    const PlayerState* player = GameServerStateBase::Instance().activePlayer.get();
    if (!player) return 0;
    const auto placed = findEntities(*player, entry, islandId_);
    if (version_ < dataSince::uncountedGifts) return placed.size();
    return static_cast<std::size_t>(
        std::ranges::count_if(placed, [](const auto& one) { return !one->isSpecialAcquisition(); }));
  }

  std::int32_t findIngredientLevel(const EntityStatic& entry) {
    const RecipeStatic* recipe = entry.getRecipe();
    if (!recipe) return 1;
    std::int32_t level = 1;
    for (const auto& part : recipe->requirements) {
      const EntityStatic* ingredient = catalogue().getItemByID(part->getDatabaseID());
      if (!ingredient) continue;
      level = std::max(level, ingredient->level);
      if (ingredient->getDatabaseID() != entry.getDatabaseID())
        level = std::max(level, ingredientLevel(*ingredient));
    }
    const StructureStatic* workshop = entry.getStructureForRecipe(recipe);
    return workshop ? std::max(level, workshop->level) : level;
  }

  std::int32_t islandId_;
  int version_;
  std::unordered_map<const EntityStatic*, double> coinValues_;
  std::unordered_map<const EntityStatic*, std::int32_t> levels_;
};

}  // namespace

// --- the player and the entry

bool EntityStatic::getIsLocked(const Offer* offer) const {
  return isLocked && (!offer || offer->isDefaultOffer() || !offer->hasValidEntity(databaseId));
}

std::int64_t EntityStatic::getCount() const {
  const PlayerState* player = GameServerStateBase::Instance().activePlayer.get();
  return player ? player->inventory.count(databaseId) : 0;
}

const RecipeStatic* EntityStatic::getRecipe() const { return catalogue().getRecipeForEntity(databaseId); }

const StructureStatic* EntityStatic::getStructureForRecipe(const RecipeStatic* recipe) const {
  return catalogue().getStructureForRecipe(recipe);
}

// --- prices

double EntityStatic::getCalculatedCoinValue() const { return getCalculatedCoinValue(coreIslandId()); }
double EntityStatic::getCalculatedCoinValue(std::int32_t islandId) const {
  return Appraisal(islandId).coinValue(*this);
}

double EntityStatic::getOwnCalculatedCoinValue() const {
  const RecipeStatic* recipe = databaseId == DiamondsID() ? nullptr : getRecipe();
  return recipe ? Appraisal(coreIslandId()).workValue(*this, *recipe) : 0;
}

std::int32_t EntityStatic::getIngredientLevel() const {
  return Appraisal(coreIslandId()).ingredientLevel(*this);
}

InventoryEntityList EntityStatic::getCost(std::int32_t /*islandId*/) const {
  if (!cost.empty()) return cost;
  return {std::make_shared<InventoryEntity>(CoinsID(), truncateTo<std::int32_t>(getCalculatedCoinValue()))};
}

std::int32_t EntityStatic::getCoinCost() const {
  Appraisal appraisal(coreIslandId());
  return truncateTo<std::int32_t>(cost.empty() ? appraisal.coinValue(*this)
                                               : appraisal.listValue(cost, databaseId));
}

double EntityStatic::getCalculatedDiamondValue() const {
  const XPTable* table = tuning().diamondItemTable;
  return table ? table->tableDouble(getCalculatedCoinValue()) : 0;
}

std::int32_t EntityStatic::sellPrice(std::int32_t count) const { return sellPrice(count, coreIslandId()); }
std::int32_t EntityStatic::sellPrice(std::int32_t count, std::int32_t islandId) const {
  return truncateTo<std::int32_t>(getCalculatedCoinValue(islandId) * count);
}

}  // namespace quav
