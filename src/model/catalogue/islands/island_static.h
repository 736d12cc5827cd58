#pragma once

#include <map>

#include "base/ordered_map.h"
#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "model/catalogue/entities/entity_type.h"
#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/islands/general_initial_entity_placement.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/player/entities/inventory_entity.h"
#include "model/player/entities/monster_teleport_data.h"

namespace quav {

// An island that a player can own: its ground, what may stand on it, and what its monsters are like there.
class IslandStatic : public Asset, public DatabaseIDHolder {
 public:
  using GridMap = OrderedMap<std::uint8_t, std::shared_ptr<GridStatic>>;

  static std::shared_ptr<IslandStatic> Create(int dataFormat, const JsonObject& json);
  void fromJson(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }
  void jsonKeys(JsonKeys& json);
  static void describe(TypeBuilder<IslandStatic>& type);

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }

  void addGrid(std::shared_ptr<GridStatic> grid);  // throws when there is one with the same id
  std::vector<const EntityStatic*> PlaceableEntities() const { return resolve(placeableEntities); }
  void internalAddMonsterMap(const MonsterStatic& monster, MonsterTeleportData data);
  void internalAddMonsterIslandDataMap(const MonsterStatic& monster, MonsterIslandDataStatic data);

  // Lists of islands stand in JSON as [[id], ...].
  static JsonArray listToJsonArray(const std::vector<const IslandStatic*>& list);
  static std::vector<const IslandStatic*> jsonArrayToList(const JsonArray& array);

  std::int32_t databaseId = 1;
  std::int32_t level = 0;
  std::int32_t teleportLevel = 0;
  std::int32_t coinCost = 0;
  std::int32_t minVersion = 1;  // the lowest static-data version that has it; not part of the JSON
  InventoryEntityList teleportCost;
  std::vector<RecipeStaticDbRef> teleportRecipes;
  std::string islandName;  // localization keys
  std::string description;
  float coinProductionModifier = 1;
  std::int32_t coinMultiplierInt = 100000;  // in hundred-thousandths
  GridMap grids;                            // by id, in the order in which the island lists them
  std::vector<GeneralInitialEntityPlacement> PlaceableLocations;
  std::shared_ptr<LootTableStatic> Crystals;
  EntityStaticDbRef baseCrystal, polishedCrystal, carvedCrystal;
  std::vector<EntityType> placableTypes;
  std::vector<EntityStaticDbRef> placeableEntities;
  OrderedMap<std::int32_t, MonsterTeleportData> monsterMap;
  std::map<std::int32_t, MonsterIslandDataStatic> monsterIslandDataMap;

  OrderedMap<std::int32_t, std::string> entityMidiMap;  // by entity, its track in the island's song
  std::vector<std::int32_t> monsterSort;                // the order in which its monsters are listed
};

}  // namespace quav
