#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/sprite.h"
#include "foundation/collections/database_id_holder.h"
#include "foundation/content/object_ref.h"
#include "model/catalogue/entities/entity_type.h"
#include "model/catalogue/font_properties.h"
#include "model/json_keys.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class Offer;
class RecipeStatic;
class RNG;
class StructureStatic;

// A catalogue entry: anything with an id that can be held, placed, made or drawn. This class is a plain item
// or a currency by itself, and the base of all other kinds. Entries never change once the catalogue stands.
class EntityStatic : public Asset, public DatabaseIDHolder {
 public:
  static constexpr std::int32_t NULL_ITEM = 0;  // the id that stands for no item

  EntityStatic() = default;
  static std::shared_ptr<EntityStatic> Create(int dataFormat, const JsonObject& json);

  // --- reading and writing
  void fromJson(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }
  // Each kind adds its keys after those of its base.
  virtual void jsonKeys(JsonKeys& json);
  // What the player sees of it comes with the content, not with the JSON of the definitions.
  static void describe(TypeBuilder<EntityStatic>& type);

  // --- what it is
  EntityType getType() const { return type_; }
  std::int32_t getDatabaseID() const override { return databaseId; }
  virtual std::int32_t getDatabaseID(RNG&) const { return databaseId; }  // a loot table draws
  void setDatabaseID(std::int32_t id) override { databaseId = id; }
  std::string GetCompleteDescription() const;  // in the player's language, with all its paragraphs

  // --- how it is held
  bool IsStackable() const { return stackSize > 0; }
  std::int32_t getStackCapacity() const { return stackSize >= 2 ? stackSize : 1; }

  // --- in the player's game
  bool getIsLocked(const Offer* offer) const;  // some offers unlock entries
  std::int64_t getCount() const;               // how many the player holds

  // --- how it is made; none when it is not
  const RecipeStatic* getRecipe() const;
  const StructureStatic* getStructureForRecipe(const RecipeStatic* recipe) const;
  std::int32_t getIngredientLevel() const;  // the highest level that making it takes

  // --- what it is worth; on the core island unless said otherwise
  double getCalculatedCoinValue() const;
  double getCalculatedCoinValue(std::int32_t islandId) const;
  double getOwnCalculatedCoinValue() const;  // without what it is made of
  double getCalculatedDiamondValue() const;
  virtual InventoryEntityList getCost(std::int32_t islandId) const;  // coins when nothing is set
  std::int32_t getCoinCost() const;
  std::int32_t sellPrice(std::int32_t count) const;
  std::int32_t sellPrice(std::int32_t count, std::int32_t islandId) const;

  std::int32_t minVersion = 1;  // the lowest static-data version that has it
  std::int32_t databaseId = 0;
  std::string entityName;  // localization keys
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

  SpriteRef IconRef;
  std::vector<NamedTexture> shaderTextures;
  std::vector<std::string> additionalDescription;  // localization keys of further paragraphs
  FontProperties fontProperties;

 protected:
  explicit EntityStatic(EntityType type) : includeInOrders(type == EntityType::GENERIC), type_(type) {}

 private:
  EntityType type_ = EntityType::GENERIC;
};

}  // namespace quav
