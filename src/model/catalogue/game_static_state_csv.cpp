// Tables for those who balance the game. Spreadsheets read them, and older sheets know these headers.

#include "base/enum_names.h"
#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"

namespace quav {
namespace {

const char* text(bool flag) { return flag ? "True" : "False"; }

// Always four pairs of item and count.
std::string slots(const InventoryEntityList& list) {
  std::string row;
  for (std::size_t i = 0; i < 4; ++i) {
    const EntityStatic* item = i < list.size() ? list[i]->entity : nullptr;
    row += item ? fmt::format(",{},{}", item->name(), list[i]->count) : ",xx,0";
  }
  return row;
}

std::string printRecipe(const StructureStatic* structure, const RecipeStatic& recipe) {
  const EntityStatic* reward = productOf(&recipe);
  return fmt::format(
      "{},{},{},{},{},{},{}{}{}\n",
      structure ? fmt::format("{},{}", structure->name(), structure->getDatabaseID()) : "null,null",
      recipe.name(), recipe.getDatabaseID(), recipe.level, recipe.baseTime,
      reward ? nameOf(reward->getType()) : "--", text(recipe.inventoryVisible), slots(recipe.requirements),
      slots(recipe.rewards));
}

// What the second slot costs.
std::string secondCost(const StructureStatic& structure) {
  const XPTable* table = structure.diamondMultiplesCost;
  if (!table) return "x";
  const auto diamonds = truncateTo<std::int32_t>(table->tableDouble(structure.level * 0.03 + 2));
  return std::to_string(diamonds / 10 * 10);
}

}  // namespace

std::string GameStaticState::generateRecipeCSV() const {
  std::string table =
      "stucture, structureID, recipe, recipeID, unlock, craftTime, rewardType, visible, req1Item, req1Count, "
      "req2Item, req2Count, req3Item, req3Count, req4Item, req4Count, reward1Item, reward1Count, "
      "reward2Item, reward2Count, reward3Item, reward3Count, reward4Item, reward4Count\n";
  for (const auto& recipe : recipes.GetList())
    table += printRecipe(getStructureForRecipe(recipe.get()), *recipe);
  return table;
}

std::string GameStaticState::generateStructureCSV() const {
  std::string table = "name, id, unlock, value, secondCost, storeVisible, startSlots, maxSlots\n";
  for (const EntityStatic* entry : itemsOfType(EntityType::STRUCTURE)) {
    const auto& structure = dynamic_cast<const StructureStatic&>(*entry);
    table +=
        fmt::format("{},{},{},{},{},{},{},{}\n", structure.name(), structure.getDatabaseID(), structure.level,
                    numberText(structure.getCalculatedCoinValue()), secondCost(structure),
                    text(structure.storeVisible), structure.baseSlotCount, structure.maxSlotCount);
  }
  return table;
}

std::string GameStaticState::generateItemCSV() const {
  std::string table = "name, id, unlock, value, type, inventoryVisible, storeVisible, orders, minVersion\n";
  for (const EntityStatic* item : itemsOfType(EntityType::GENERIC)) {
    table += fmt::format("{},{},{},{},{},{},{},{},{}\n", item->name(), item->getDatabaseID(), item->level,
                         numberText(item->getCalculatedCoinValue()), nameOf(item->getType()),
                         text(item->inventoryVisible), text(item->storeVisible), text(item->includeInOrders),
                         item->minVersion);
  }
  return table;
}

std::string GameStaticState::generateRecipeBooksCSV() const {
  std::string table = "stucture, structureID, recipe, recipeID\n";
  for (const EntityStatic* entry : itemsOfType(EntityType::STRUCTURE)) {
    const auto& structure = dynamic_cast<const StructureStatic&>(*entry);
    const std::string start = fmt::format("{},{}", structure.name(), structure.getDatabaseID());
    const auto& book = structure.recipeBook.recipes;
    if (book.empty()) table += start + ",xx,0\n";
    for (const RecipeStaticDbRef& ref : book) {
      table += fmt::format("{},{},{}\n", start, ref.Object() ? ref.Object()->name() : "xx", ref.Id());
    }
  }
  return table;
}

std::string GameStaticState::generateLootTableCSV() const {
  std::string table =
      "name, id, result1, id1, chance1, result2, id2, chance2, result3, id3, chance3, result4, id4, chance4, "
      "result5, id5, chance5, result6, id6, chance6, result7, id7, chance7, result8, id8, chance8\n";
  for (const auto& loot : lootTables.GetList()) {
    table += fmt::format("{},{}", loot->name(), loot->getDatabaseID());
    const auto& rows = loot->items;
    for (std::size_t i = 0; i < 8; ++i) {
      const EntityStatic* item = i < rows.size() ? rows[i].entity : nullptr;
      table += item ? fmt::format(",{},{},{}", item->name(), item->getDatabaseID(), rows[i].probability)
                    : ",xx,xx,0";
    }
    table += "\n";
  }
  return table;
}

}  // namespace quav
