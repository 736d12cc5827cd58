#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "model/catalogue/db_ref.h"
#include "model/catalogue/entities/entity_type.h"

namespace quav {

class RNG;

// So many of one catalogue item: what a player holds, what something costs, what it yields. Rules compare
// entries by identity, so they are shared and never copied behind somebody's back.
class InventoryEntity {
 public:
  InventoryEntity() = default;
  InventoryEntity(std::int32_t staticItemId, std::int64_t count) : entity(staticItemId), count(count) {}

  std::int32_t getDatabaseID() const { return entity.Id(); }
  std::int32_t getDatabaseID(RNG& rng) const;  // a loot table draws one of its items, 0 when it draws none
  void setDatabaseID(std::int32_t id) { entity.setId(id); }

  void internalAddCount(std::int64_t more);

  // Without a definition it is of no type, in no list and single.
  EntityType getItemCategory() const;
  bool getInventoryVisible() const;
  bool getMarketVisible() const;
  bool isStackable() const;
  std::int32_t getStackCapacity() const;
  std::int32_t getRequiredStackCount() const;  // -1 when it does not stack
  std::int32_t getLastStackSize() const;       // -1 when it does not stack

  std::string ToString() const;

  EntityStaticDbRef entity;
  std::int64_t count = 0;
};

using InventoryEntityPtr = std::shared_ptr<InventoryEntity>;
using InventoryEntityList = std::vector<InventoryEntityPtr>;

// Entries stand in JSON as pairs: [[item, count], ...].
template <>
struct JsonForm<InventoryEntityPtr> {
  static InventoryEntityPtr read(const Value& stored, int);
  static Value write(const InventoryEntityPtr& entry);
};

std::string listToString(const InventoryEntityList* list);
// Whether no item that both lists name has another count. False when there is no list or their lengths
// differ.
bool sameContents(const InventoryEntityList* list1, const InventoryEntityList* list2);

}  // namespace quav
