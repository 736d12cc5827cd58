#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "model/catalogue/entity_type.h"
#include "model/json_keys.h"
#include "model/player/inventory_entity.h"

namespace quav {

class RecipeStatic;
class RNG;
class StructureStatic;

// A catalogue entry: anything with an id that can be held, placed, made or drawn. This class is a plain item or
// a currency by itself, and the base of all other kinds. Entries never change once the catalogue stands.
class EntityStatic : public Asset, public DatabaseIDHolder {
 public:
  static constexpr std::int32_t NULL_ITEM = 0;  // the id that stands for no item

  EntityStatic() = default;
  static std::shared_ptr<EntityStatic> Create(int dataFormat, const JsonObject& json);

  // --- reading and writing
  void fromJson(int dataFormat, const JsonObject& json);
  JsonObjectBuilder toJsonObjectBuilder() const;
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }

  // --- what it is
  virtual EntityType getType() const { return EntityType::GENERIC; }
  std::int32_t getDatabaseID() const override { return databaseId; }
  virtual std::int32_t getDatabaseID(RNG& rng) const;  // a loot table draws
  void setDatabaseID(std::int32_t id) override { databaseId = id; }
  const std::string& getName() const { return entityName; }
  const std::string& getDescription() const { return description; }
  std::int32_t getLevel() const { return level; }
  bool IsIngredient() const { return getType() == EntityType::GENERIC; }

  // --- where it may appear
  bool getInventoryVisible() const { return inventoryVisible; }
  bool getStoreVisible() const { return storeVisible; }
  bool getMarketVisible() const { return marketVisible; }
  bool getIncludeInOrders() const { return includeInOrders; }
  bool getIsLockedByDefault() const { return isLocked; }
  bool getIslandRestricted() const { return islandRestricted; }
  const std::vector<std::int32_t>& getRestrictedToIslands() const { return restrictedToIslands; }

  // --- how it is held
  bool IsStackable() const { return stackSize > 0; }
  std::int32_t getStackCapacity() const { return stackSize >= 2 ? stackSize : 1; }
  bool IsSeparateTimer() const { return isSeparateTimer; }

  std::int32_t minVersion = 1;  // the lowest static-data version that has it
  std::int32_t databaseId = 0;
  std::string entityName;   // localization keys
  std::string description;
  std::int32_t level = 0;
  InventoryEntityList cost;
  bool inventoryVisible = true;
  bool storeVisible = true;
  bool marketVisible = true;
  bool includeInOrders = true;
  bool isLocked = false;
  bool isSeparateTimer = false;
  std::int32_t stackSize = 0;
  bool islandRestricted = false;
  std::vector<std::int32_t> restrictedToIslands;
  bool ignoreSellRecipe = false;  // worth what its cost list says, whatever recipe makes it

 protected:
  explicit EntityStatic(EntityType type) : includeInOrders(type == EntityType::GENERIC) {}

  // Each kind adds its keys after those of its base.
  virtual void jsonKeys(JsonKeys& json);
};

}  // namespace quav
