#include "model/player/entities/inventory_entity.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/stacks.h"

namespace quav {

std::int32_t InventoryEntity::getDatabaseID(RNG& rng) const {
  const EntityStatic* definition = entity;
  return definition ? definition->getDatabaseID(rng) : getDatabaseID();
}
void InventoryEntity::internalAddCount(std::int64_t more) { count = wrappingAdd(count, more); }

// --- An item can leave the catalogue, or the server's list of tokens, while players still hold it.

EntityType InventoryEntity::getItemCategory() const {
  const EntityStatic* definition = entity;
  return definition ? definition->getType() : EntityType::INVALID;
}
bool InventoryEntity::getInventoryVisible() const {
  const EntityStatic* definition = entity;
  return definition && definition->inventoryVisible;
}
bool InventoryEntity::getMarketVisible() const {
  const EntityStatic* definition = entity;
  return definition && definition->marketVisible;
}
bool InventoryEntity::isStackable() const {
  const EntityStatic* definition = entity;
  return definition && definition->IsStackable();
}
std::int32_t InventoryEntity::getStackCapacity() const {
  const EntityStatic* definition = entity;
  return definition ? definition->getStackCapacity() : 1;
}

std::int32_t InventoryEntity::getRequiredStackCount() const {
  return isStackable() ? calcStackCount(count, getStackCapacity()) : -1;
}

std::int32_t InventoryEntity::getLastStackSize() const {
  if (!isStackable()) return -1;
  if (count == 0) return 0;
  const std::int32_t rest = cut32(count) % getStackCapacity();
  return rest == 0 ? getStackCapacity() : rest;
}

std::string InventoryEntity::ToString() const {
  const EntityStatic* definition = entity;
  return definition ? fmt::format("Get {} {}", count, definition->name()) : "NULL";
}

InventoryEntityPtr JsonForm<InventoryEntityPtr>::read(const Value& stored, int) {
  const JsonArray pair(stored);
  return std::make_shared<InventoryEntity>(pair.getInt(0), pair.getJsonNumber(1).longValue());
}
Value JsonForm<InventoryEntityPtr>::write(const InventoryEntityPtr& entry) {
  return List{entry->getDatabaseID(), entry->count};
}

std::string listToString(const InventoryEntityList* list) {
  return list ? JsonArray(asJson(*list)).toString().value_or("") : "<null>";
}

bool sameContents(const InventoryEntityList* list1, const InventoryEntityList* list2) {
  if (!list1 || !list2 || list1->size() != list2->size()) return false;
  return std::ranges::all_of(*list1, [&](const InventoryEntityPtr& entry) {
    const auto twin = std::ranges::find(*list2, entry->getDatabaseID(), [](const InventoryEntityPtr& other) {
      return other->getDatabaseID();
    });
    return twin == list2->end() || (*twin)->count == entry->count;
  });
}

}  // namespace quav
