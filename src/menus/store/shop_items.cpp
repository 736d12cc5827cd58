#include "menus/store/shop_items.h"

#include <algorithm>
#include <compare>

#include "base/containers.h"
#include "base/merge_sort.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/buying_entities.h"
#include "island/game_state_manager.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/sale_tag.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }
PlayerState& player() { return *game().activePlayer; }
std::int32_t currentIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

// --- what there is

std::vector<const EntityStatic*> candidates(EntityType category) {
  const auto& shown = GameStateManager::Instance().GetCurrentIsland();
  if (!shown) return {};
  std::vector<const EntityStatic*> entries;
  if (contains(shown->IslandInfo->placableTypes, category))
    entries = game().getStaticData()->itemsOfType(category);
  for (const EntityStatic* extra : shown->IslandInfo->PlaceableEntities()) {
    if (extra && extra->getType() == category && !contains(entries, extra)) entries.push_back(extra);
  }
  std::erase_if(entries, [](const EntityStatic* entry) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
    return !entry->storeVisible || !isAllowedOn(*entry, currentIsland()) ||
           (monster && !monster->isValidIsland(currentIsland()));
  });
  return entries;
}

// Structures get dearer with each one; a new kind is sorted by the price of its first.
void readStructure(ShopItem& item, const StructureStatic& structure) {
  item.isAtLimit = game().commandValidate(*item.command) == ValidationCode::LIMIT_EXCEEDED;
  const InventoryEntityList prices = structure.getCost(currentIsland());
  std::int64_t copies = 0;
  if (!contains(playerOptions().newEntities, &structure)) {
    copies = std::ranges::count_if(findEntities(player(), structure, currentIsland()),
                                   [](const auto& one) { return !one->isSpecialAcquisition(); });
  }
  const bool isBeyondList = copies >= std::ssize(prices);
  const XPTable* multiples = structure.diamondMultiplesCost;
  item.costsDiamonds = isBeyondList ? multiples != nullptr : isDiamonds(*prices[copies]);
  if (item.costsDiamonds && multiples) {
    item.price = truncateTo<std::int64_t>(
        multiples->tableDouble(structure.level * 0.03 + static_cast<double>(copies) + 1));
  } else if (!prices.empty()) {
    item.price = prices[isBeyondList ? prices.size() - 1 : copies]->count;
  }
}

// --- the order. Each gives what decides, or 0 to ask the next.

int sign(std::strong_ordering order) { return order < 0 ? -1 : order > 0; }
int firstIf(bool a, bool b) { return a == b ? 0 : a ? -1 : 1; }

int byGenes(const MonsterStatic& a, const MonsterStatic& b) {
  if (a.getGeneCount() != b.getGeneCount()) return sign(a.getGeneCount() <=> b.getGeneCount());
  const auto first = a.getSortedGenes(), second = b.getSortedGenes();
  const GameStaticState& catalogue = *game().getStaticData();
  for (std::size_t i = 0; i < std::min(first.size(), second.size()); ++i) {
    const int order = sign(catalogue.geneIndex(first[i]->getDatabaseID()) <=>
                           catalogue.geneIndex(second[i]->getDatabaseID()));
    if (order != 0) return order;
  }
  const bool areMythical =
      tuning().isMythicalMonster(a.databaseId) && tuning().isMythicalMonster(b.databaseId);
  return areMythical ? sign(a.entityName <=> b.entityName) : 0;
}

int MonsterSort(const ShopItem& a, const ShopItem& b) {
  const auto& first = dynamic_cast<const MonsterStatic&>(*a.entry);
  const auto& second = dynamic_cast<const MonsterStatic&>(*b.entry);
  if (a.isWithinReach) {
    if (const int order = firstIf(a.hasSaleTag, b.hasSaleTag)) return order;
    if (const int order = firstIf(a.hasCostumeTag, b.hasCostumeTag)) return order;
  }
  if (const int order = firstIf(first.isLocked, second.isLocked)) return order;
  if (const int order = a.isWithinReach ? 0 : sign(first.level <=> second.level)) return order;
  return byGenes(first, second);
}

int StructureSort(const ShopItem& a, const ShopItem& b) {
  if (!a.isWithinReach) return sign(a.entry->level <=> b.entry->level);
  if (const int order = firstIf(a.hasSaleTag, b.hasSaleTag)) return order;
  if (const int order = firstIf(!a.costsDiamonds, !b.costsDiamonds)) return order;
  if (const int order = a.costsDiamonds ? firstIf(!a.isAtLimit, !b.isAtLimit) : 0) return order;
  return sign(a.price <=> b.price);
}

int DecorationSort(const ShopItem& a, const ShopItem& b) {
  if (!a.isWithinReach) return sign(a.entry->level <=> b.entry->level);
  if (const int order = firstIf(a.hasSaleTag, b.hasSaleTag)) return order;
  if (const int order = firstIf(!a.entry->isLocked, !b.entry->isLocked)) return order;
  if (!a.entry->isLocked) return sign(a.price <=> b.price);

  using enum DecorationType;
  const auto& first = dynamic_cast<const DecorationStatic&>(*a.entry);
  const auto& second = dynamic_cast<const DecorationStatic&>(*b.entry);
  const DecorationType kind = first.decorationType;
  if (const int order = firstIf(kind != WISHINGWELL, second.decorationType != WISHINGWELL)) return order;
  if (kind == WISHINGWELL) return sign(nameOf(first) <=> nameOf(second));
  if (kind == second.decorationType && kind != GENERIC) return sign(a.price <=> b.price);
  return sign(first.entityName <=> second.entityName);
}

}  // namespace

int EntitySort(const ShopItem& a, const ShopItem& b) {
  if (const int order = firstIf(a.isWithinReach, b.isWithinReach)) return order;
  switch (a.entry->getType()) {
    case EntityType::MONSTER:
      return MonsterSort(a, b);
    case EntityType::STRUCTURE:
      return StructureSort(a, b);
    default:
      return DecorationSort(a, b);
  }
}

bool hasShopItems(EntityType category) {
  const auto& shown = GameStateManager::Instance().GetCurrentIsland();
  if (!shown) return false;
  const auto isOfIt = [=](const EntityStatic* entry) { return entry && entry->getType() == category; };
  return contains(shown->IslandInfo->placableTypes, category) ||
         std::ranges::any_of(shown->IslandInfo->PlaceableEntities(), isOfIt);
}

std::vector<ShopItem> shopItems(EntityType category) {
  std::vector<ShopItem> items;
  for (const EntityStatic* entry : candidates(category)) {
    ShopItem item{.entry = entry, .command = BladeEntryGameEntity::GenerateCommand(*entry, currentIsland())};
    const bool isStored = category == EntityType::DECORATION && isInStock(player(), *entry);
    if (entry->getIsLocked(&item.command->offer()) && !isStored) continue;
    item.isWithinReach = entry->level <= player().info.level;
    item.hasSaleTag = !saleText(*entry, *item.command).empty();
    if (category == EntityType::MONSTER) {
      item.hasCostumeTag = !item.hasSaleTag && costumeOnOffer(*entry);
    } else if (const auto* structure = dynamic_cast<const StructureStatic*>(entry)) {
      readStructure(item, *structure);
    } else if (const InventoryEntityList prices = entry->getCost(currentIsland()); !prices.empty()) {
      item.price = prices.front()->count;
    }
    items.push_back(std::move(item));
  }
  mergeSort(items, EntitySort);
  return items;
}

std::shared_ptr<GameCraftQueueAdd> costumeOnOffer(const EntityStatic& entry) {
  const auto* monster = dynamic_cast<const MonsterStatic*>(&entry);
  const EntityStatic* trunk = tuning().costumeTrunk.Object();
  if (!monster || !trunk || !monster->costumeUnlockRequirement || currentIsland() != coreIslandId())
    return nullptr;
  const auto trunks = findEntities(player(), *trunk, currentIsland());
  const RecipeStatic* recipe = findCostumeRecipe(monster->costumeUnlockRequirement.Id());
  if (trunks.empty() || !recipe) return nullptr;
  auto command = game().command<GameCraftQueueAdd>(trunks.front()->instanceId, recipe->getDatabaseID());
  game().applyBestOffer(*command);
  return saleText(*recipe, *command).empty() ? nullptr : command;
}

}  // namespace quav
