#include "model/catalogue/recipes/loot_table_static.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "model/rng.h"

namespace quav {
namespace {

constexpr std::int64_t partsPerBillion = 1'000'000'000;
// Deeper than content nests tables; a table that leads back to itself may never end.
constexpr int deepestNesting = 100;

}  // namespace

void LootTableStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("items", items);
}

const LootItemStatic* LootTableStatic::FindItem(std::int32_t id) const {
  const auto found = std::ranges::find(items, id, [](const LootItemStatic& row) { return row.entity.Id(); });
  return found == items.end() ? nullptr : &*found;
}

const EntityStatic* LootTableStatic::FindEntity(std::int32_t id) const {
  const LootItemStatic* row = FindItem(id);
  return row ? row->entity : nullptr;
}

std::vector<const EntityStatic*> LootTableStatic::GetEntityStatic(bool ignoreZero) const {
  std::vector<const EntityStatic*> entities;
  for (const LootItemStatic& row : items) {
    if (!ignoreZero || row.probability >= 1) entities.push_back(row.entity);
  }
  return entities;
}

const EntityStatic* LootTableStatic::drawRow(RNG& rng) const {
  if (!random_) {
    std::vector<double> weights;
    // Weights lose their lowest digits above 2^24, here and not in loot bags.
    for (const LootItemStatic& row : items) weights.push_back(static_cast<float>(row.probability));
    random_.emplace(weights);
  }
  return items[random_->next(rng)].entity;
}

const EntityStatic* LootTableStatic::getResultForTable(RNG& rng) const {
  const EntityStatic* result = this;
  for (int depth = 0; result && result->getType() == EntityType::LOOT_TABLE; ++depth) {
    if (depth == deepestNesting) {
      Log::error("the loot table {} leads back to itself", databaseId);
      return nullptr;
    }
    result = static_cast<const LootTableStatic*>(result)->drawRow(rng);
  }
  return result;
}

std::int32_t LootTableStatic::getDatabaseID(RNG& rng) const {
  const EntityStatic* result = getResultForTable(rng);
  return result ? result->getDatabaseID() : 0;
}

const EntityStatic* LootTableStatic::GetResult(RNG& rng) const {
  const std::int32_t total = GetCummulativeWeight();
  if (total == 0) return nullptr;
  std::int32_t rest = rng.rand(total);
  for (const LootItemStatic& row : items) {
    rest = wrappingSubtract(rest, row.probability);
    if (rest < 0) return row.entity;
  }
  return nullptr;
}

std::int32_t LootTableStatic::GetCummulativeWeight() const {
  std::int32_t total = 0;
  for (const LootItemStatic& row : items) total = wrappingAdd(total, row.probability);
  return total;
}

std::int32_t LootTableStatic::GetWeight(std::int32_t id) const {
  const LootItemStatic* row = FindItem(id);
  return row ? row->probability : 0;
}

std::int32_t LootTableStatic::GetIntPercentage(std::int32_t id) const {
  return cut32(guardedDivide(GetWeight(id) * partsPerBillion, std::int64_t{GetCummulativeWeight()}));
}

bool LootTableStatic::FlipCoinForItem(RNG& rng, std::int32_t id) const {
  return rng.rand(GetCummulativeWeight()) < GetWeight(id);
}

bool LootTableStatic::FlipCoinForItem(RNG& rng, std::int32_t id, std::int32_t bonusProbability) const {
  if (!FindItem(id)) return false;
  if (bonusProbability < 1) return FlipCoinForItem(rng, id);
  const std::int64_t total = GetCummulativeWeight();
  const std::int64_t chance = GetWeight(id) * partsPerBillion + bonusProbability * total;
  return rng.rand(cut32(total)) * partsPerBillion < chance;
}

}  // namespace quav
