#pragma once

#include "model/player/entities/inventory_entity.h"
#include "model/player/entities/time_stamp_entity.h"

namespace quav {

// Items by their ids, each once, in the order in which they came; and times that are kept beside them.
class Inventory {
 public:
  Inventory() = default;
  explicit Inventory(InventoryEntityList contents) : inventory(std::move(contents)) {}
  Inventory(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }

  // --- items
  const InventoryEntityList& getItemList() const { return inventory; }
  InventoryEntityPtr hasItem(std::int32_t id) const;     // none when it is not there
  InventoryEntityPtr internalFindItem(std::int32_t id);  // added with a count of 0 when it is not there
  void internalSetItem(const InventoryEntity& entry);    // to the entry's count
  std::int64_t count(std::int32_t id) const;
  std::int32_t countStacks(std::int32_t id) const;
  std::int32_t countLastStackSize(std::int32_t id) const;
  std::int64_t totalItems() const;  // of what the vault shows

  // The same entries, not copies of them.
  Inventory filterVisible(bool visible) const;
  Inventory filterMarketVisible(bool visible) const;
  Inventory filterType(EntityType type) const;

  // --- spaces in the vault: one for each stack, and for each single item that does not stack
  std::int32_t getRequiredSpaces() const;
  // How many more it takes to add something.
  std::int32_t calcInventoryRequired(std::int32_t itemId, std::int64_t count) const;
  std::int32_t calcInventoryRequired(const EntityStatic* item, std::int64_t count) const;
  std::int32_t calcInventoryRequired(const InventoryEntity& entry) const;
  std::int32_t calculateSpaceRequired(const InventoryEntityList& items, std::int32_t multiplier = 1) const;
  // How many more of one item fit.
  std::int32_t calcRemainingTotalSpace(const EntityStatic& item, std::int32_t inventoryLimit) const;

  // --- times
  const TimeStampEntity* hasTimeStamp(std::int32_t id) const;  // none when it is not there
  void addTimeStamp(const TimeStampEntity& entry);             // takes the place of one with the same id
  void removeTimeStamp(const TimeStampEntity& entry);

 private:
  template <class Condition>
  Inventory filter(Condition condition) const;

  InventoryEntityList inventory;
  TimeStampEntityList timestamps;
};

}  // namespace quav
