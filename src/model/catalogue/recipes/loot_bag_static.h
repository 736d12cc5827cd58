#pragma once

#include <optional>

#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/recipes/alias_method.h"

namespace quav {

class LootBagStatic;

// So many of one thing out of a loot bag. It may be a loot table or another bag, which can also stand here
// itself instead of in the catalogue. Only the count means something here; the rest goes along with the item.
class LootBagItem {
 public:
  LootBagItem() = default;
  LootBagItem(std::int32_t itemId, std::int32_t count) : entityIdValue(itemId), count(count) {}
  LootBagItem(std::int32_t itemId, std::int32_t count, std::int32_t level, std::int32_t slots,
              std::int32_t island, std::int32_t flags)
      : entityIdValue(itemId), count(count), level(level), slots(slots), island(island), flags(flags) {}
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  const EntityStatic* getStaticData() const;  // none when the catalogue lacks it
  std::int32_t getDatabaseID() const;
  void setEntity(std::shared_ptr<LootBagStatic> bag);
  void setEntity(std::int32_t id);

  // Adds what a draw gave to what there is already, where all but the count agrees.
  static void mergeItem(std::vector<LootBagItem>& list, const LootBagItem& item);
  static void mergeItems(std::vector<LootBagItem>& list, const std::vector<LootBagItem>& items);

 private:
  std::shared_ptr<LootBagStatic> entityValue;
  std::int32_t entityIdValue = 0;

 public:
  std::int32_t count = 1;
  std::int32_t level = 1;
  std::int32_t slots = 1;
  std::int32_t island = 0;
  std::int32_t flags = 8;
};

// One of those things of which a bag gives only one, chosen by weight. `count` is the least of it.
class LootBagItemStatic : public LootBagItem {
 public:
  void jsonKeys(JsonKeys& json);

  std::int32_t probability = 100;
  std::int32_t maxCount = 1;
};

// A bundle of rewards: all of its fixed items, and one of its table.
class LootBagStatic : public EntityStatic {
 public:
  LootBagStatic() : EntityStatic(EntityType::LOOT_BAG) {}
  static std::shared_ptr<LootBagStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<LootBagStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<LootBagStatic>& type) { type.base<EntityStatic>(); }

  // Draws what so many of these bags yield. Throws when the catalogue lacks an item; bags that lead back to
  // themselves yield nothing.
  void appendItemList(RNG& rng, std::int32_t count, std::vector<LootBagItem>& out) const;
  std::vector<LootBagItem> calculateItemList(RNG& rng, std::int32_t count) const;

  std::vector<LootBagItem> fixedItems;
  std::vector<LootBagItemStatic> tableItems;

 private:
  bool append(RNG& rng, std::int32_t count, std::vector<LootBagItem>& out, int depth) const;
  static bool appendItem(const LootBagItem& item, RNG& rng, std::int32_t count, std::vector<LootBagItem>& out,
                         int depth);

  mutable std::optional<AliasMethod> random_;  // made by the first draw
};

}  // namespace quav
