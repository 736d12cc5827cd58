#pragma once

#include <optional>

#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/recipes/alias_method.h"

namespace quav {

// One row of a loot table.
struct LootItemStatic {
  EntityStaticDbRef entity;
  std::int32_t probability = 0;  // a weight of any scale
};

template <>
struct JsonForm<LootItemStatic> {
  static LootItemStatic read(const Value& stored, int) {
    const JsonArray row(stored);
    return {EntityStaticDbRef(row.getInt(0)), row.getInt(1)};
  }
  static Value write(const LootItemStatic& row) { return List{row.entity.Id(), row.probability}; }
};

// Lists entries by weight, of which one comes out. Tables may list tables.
//
// There are two ways to draw, and they give different results from the same generator: `getResultForTable`
// goes on through nested tables; `GetResult` ends at the row it finds.
class LootTableStatic : public EntityStatic {
 public:
  LootTableStatic() : EntityStatic(EntityType::LOOT_TABLE) {}
  static std::shared_ptr<LootTableStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<LootTableStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;

  const LootItemStatic* FindItem(std::int32_t id) const;  // the first row that gives it
  const EntityStatic* FindEntity(std::int32_t id) const;
  // Of all rows, or only of those with a weight.
  std::vector<const EntityStatic*> GetEntityStatic(bool ignoreZero) const;

  // --- draws; none when the catalogue lacks what was drawn
  const EntityStatic* getResultForTable(RNG& rng) const;
  std::int32_t getDatabaseID(RNG& rng) const override;  // its id, 0 for none
  using EntityStatic::getDatabaseID;
  const EntityStatic* GetResult(RNG& rng) const;

  // --- chances, in parts per billion
  std::int32_t GetCummulativeWeight() const;
  std::int32_t GetWeight(std::int32_t id) const;
  std::int32_t GetWeight(const EntityStatic& entity) const { return GetWeight(entity.getDatabaseID()); }
  std::int32_t GetIntPercentage(std::int32_t id) const;
  std::int32_t GetIntPercentage(const EntityStatic& entity) const {
    return GetIntPercentage(entity.getDatabaseID());
  }
  // Whether it would come out on one draw, with a chance of its own added to that of its row.
  bool FlipCoinForItem(RNG& rng, std::int32_t id) const;
  bool FlipCoinForItem(RNG& rng, std::int32_t id, std::int32_t bonusProbability) const;

  std::vector<LootItemStatic> items;

 private:
  const EntityStatic* drawRow(RNG& rng) const;

  mutable std::optional<AliasMethod> random_;  // made by the first draw
};

}  // namespace quav
