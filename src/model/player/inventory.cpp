#include "model/player/inventory.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/player/stacks.h"

namespace quav {
namespace {

constexpr auto idOfEntry = [](const InventoryEntityPtr& entry) { return entry->getDatabaseID(); };

}  // namespace

void Inventory::jsonKeys(JsonKeys& json) {
  json.key("contents", inventory);
  json.key("timestamps", timestamps, {});
}

// --- items

InventoryEntityPtr Inventory::hasItem(std::int32_t id) const {
  const auto found = std::ranges::find(inventory, id, idOfEntry);
  return found == inventory.end() ? nullptr : *found;
}

InventoryEntityPtr Inventory::internalFindItem(std::int32_t id) {
  if (InventoryEntityPtr found = hasItem(id)) return found;
  return inventory.emplace_back(std::make_shared<InventoryEntity>(id, 0));
}

void Inventory::internalSetItem(const InventoryEntity& entry) {
  internalFindItem(entry.getDatabaseID())->count = entry.count;
}

std::int64_t Inventory::count(std::int32_t id) const {
  const InventoryEntityPtr entry = hasItem(id);
  return entry ? entry->count : 0;
}

std::int32_t Inventory::countStacks(std::int32_t id) const {
  const InventoryEntityPtr entry = hasItem(id);
  return entry ? entry->getRequiredStackCount() : 0;
}

std::int32_t Inventory::countLastStackSize(std::int32_t id) const {
  const InventoryEntityPtr entry = hasItem(id);
  return entry ? entry->getLastStackSize() : 0;
}

std::int64_t Inventory::totalItems() const {
  std::int64_t total = 0;
  for (const InventoryEntityPtr& entry : inventory) {
    if (entry->getInventoryVisible()) total = wrappingAdd(total, entry->count);
  }
  return total;
}

template <class Condition>
Inventory Inventory::filter(Condition condition) const {
  InventoryEntityList passed;
  std::ranges::copy_if(inventory, std::back_inserter(passed), condition);
  return Inventory(std::move(passed));
}

Inventory Inventory::filterVisible(bool visible) const {
  return filter([=](const InventoryEntityPtr& entry) { return entry->getInventoryVisible() == visible; });
}
Inventory Inventory::filterMarketVisible(bool visible) const {
  return filter([=](const InventoryEntityPtr& entry) { return entry->getMarketVisible() == visible; });
}
Inventory Inventory::filterType(EntityType type) const {
  return filter([=](const InventoryEntityPtr& entry) { return entry->getItemCategory() == type; });
}

// --- spaces

std::int32_t Inventory::getRequiredSpaces() const {
  std::int32_t spaces = 0;
  for (const InventoryEntityPtr& entry : inventory) {
    if (!entry->getInventoryVisible()) continue;
    spaces = wrappingAdd(spaces, entry->isStackable() ? entry->getRequiredStackCount() : cut32(entry->count));
  }
  return spaces;
}

std::int32_t Inventory::calcInventoryRequired(std::int32_t itemId, std::int64_t count) const {
  return calcInventoryRequired(findDefinition<EntityStatic>(itemId), count);
}

std::int32_t Inventory::calcInventoryRequired(const EntityStatic* item, std::int64_t added) const {
  if (!item) return 0;
  const std::int64_t held = count(item->getDatabaseID());
  return calcIncreasedStackCount(held, wrappingAdd(held, added), item->getStackCapacity());
}

std::int32_t Inventory::calcInventoryRequired(const InventoryEntity& entry) const {
  return calcInventoryRequired(entry.entity, entry.count);
}

std::int32_t Inventory::calculateSpaceRequired(const InventoryEntityList& items,
                                               std::int32_t multiplier) const {
  std::int32_t spaces = 0;
  for (auto item = items.begin(); item != items.end(); ++item) {
    const InventoryEntity& entry = **item;
    if (!entry.getInventoryVisible()) continue;
    std::int64_t added = entry.count;
    if (!entry.isStackable()) {
      spaces = wrappingAdd(spaces, cut32(wrappingMultiply<std::int64_t>(added, multiplier)));
      continue;
    }
    // All entries of one item fill the same stacks, and are counted with the first.
    const std::int32_t id = entry.getDatabaseID();
    if (std::find_if(items.begin(), item, [=](const auto& one) { return idOfEntry(one) == id; }) != item)
      continue;
    for (auto later = item + 1; later != items.end(); ++later) {
      if (idOfEntry(*later) == id) added = wrappingAdd(added, (*later)->count);
    }
    spaces = wrappingAdd(
        spaces, calcInventoryRequired(entry.entity, wrappingMultiply<std::int64_t>(added, multiplier)));
  }
  return spaces;
}

std::int32_t Inventory::calcRemainingTotalSpace(const EntityStatic& item, std::int32_t inventoryLimit) const {
  const std::int32_t freeSpaces = wrappingSubtract(inventoryLimit, getRequiredSpaces());
  const std::int32_t inLastStack =
      calcLastStackRemainingSpace(cut32(count(item.getDatabaseID())), item.getStackCapacity());
  return wrappingAdd(inLastStack, wrappingMultiply(item.getStackCapacity(), freeSpaces));
}

// --- times

const TimeStampEntity* Inventory::hasTimeStamp(std::int32_t id) const {
  const auto found = std::ranges::find(timestamps, id, &TimeStampEntity::getDatabaseID);
  return found == timestamps.end() ? nullptr : &*found;
}

void Inventory::addTimeStamp(const TimeStampEntity& entry) {
  const auto found = std::ranges::find(timestamps, entry.getDatabaseID(), &TimeStampEntity::getDatabaseID);
  if (found == timestamps.end()) {
    timestamps.push_back(entry);
  } else {
    found->time = entry.time;
  }
}

void Inventory::removeTimeStamp(const TimeStampEntity& entry) {
  const auto found = std::ranges::find(timestamps, entry.getDatabaseID(), &TimeStampEntity::getDatabaseID);
  if (found != timestamps.end()) timestamps.erase(found);
}

}  // namespace quav
