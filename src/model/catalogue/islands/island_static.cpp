#include "model/catalogue/islands/island_static.h"

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/recipes/loot_table_static.h"

namespace quav {
namespace {

// Records by monster stand as a list in which each carries its monster's id.
template <class Map>
void keysByMonster(JsonKeys& json, NameView name, Map& map) {
  if (json.writing()) {
    JsonArrayBuilder array;
    for (const auto& [monsterId, record] : map) array.add(recordBuilder(record).add("monsterId", monsterId));
    json.writing()->add(name, array);
  } else if (json.reading()->containsKey(name)) {
    const JsonArray array = json.reading()->getJsonArray(name);
    for (const JsonObject& record : array.objects()) {
      auto& read = map[record.getInt("monsterId")] = {};
      readRecord(read, json.dataFormat(), record);
    }
  }
}

// Rounds only where that leads back to the same coordinate: 0.251 is 251, but 1.2345 is 1234.
std::int32_t toThousandths(float& coordinate) {
  const auto toFloat = [](std::int32_t thousandths) { return static_cast<float>(thousandths) / 1000.0f; };
  const auto nearest = truncateTo<std::int32_t>(roundHalfEven(coordinate * 1000.0));
  const std::int32_t written =
      toFloat(nearest) == coordinate ? nearest : truncateTo<std::int32_t>(coordinate * 1000.0f);
  coordinate = toFloat(written);
  return written;
}

}  // namespace

// --- placeable locations

GeneralInitialEntityPlacement::GeneralInitialEntityPlacement(const IslandStatic& island,
                                                             const JsonObject& json)
    : x(static_cast<float>(json.getInt("x")) / 1000.0f),
      y(static_cast<float>(json.getInt("y")) / 1000.0f),
      z(static_cast<float>(json.getInt("z")) / 1000.0f),
      entity(json.getInt("entity")) {
  const std::int32_t grid = json.getInt("grid");
  if (grid == -1) return;
  const auto* found = island.grids.find(static_cast<std::uint8_t>(grid));
  if (!found)
    throw NotFoundError(fmt::format("island {} has no grid {} for a location", island.databaseId, grid));
  gridStatic = *found;
}

JsonObjectBuilder GeneralInitialEntityPlacement::toJsonObjectBuilder() {
  JsonObjectBuilder json;
  json.add("x", toThousandths(x)).add("y", toThousandths(y)).add("z", toThousandths(z));
  return json.add("entity", entity.Id()).add("grid", gridStatic ? std::int32_t{gridStatic->gridId} : -1);
}

// --- the island

std::shared_ptr<IslandStatic> IslandStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<IslandStatic>(dataFormat, json);
}

void IslandStatic::jsonKeys(JsonKeys& json) {
  json.key("database_id", databaseId);
  json.key("level", level);
  json.key("teleportLevel", teleportLevel);
  json.key("teleportCost", teleportCost);
  json.key("teleportRecipes", teleportRecipes, {});
  json.key("name", islandName);
  json.key("description", description);
  json.key("coin_cost", coinCost);
  if (json.writing()) {
    JsonArrayBuilder gridArray, locations;
    for (const auto& [id, grid] : grids) gridArray.add(grid->toJson());
    for (GeneralInitialEntityPlacement& location : PlaceableLocations)
      locations.add(location.toJsonObjectBuilder());
    json.writing()->add("grids", gridArray).add("placeablelocations", locations);
  } else {
    grids.clear();
    for (const JsonObject& grid : json.reading()->getJsonArray("grids").objects()) {
      addGrid(GridStatic::Create(json.dataFormat(), grid));
    }
    for (const JsonObject& location : json.reading()->getJsonArray("placeablelocations").objects()) {
      PlaceableLocations.emplace_back(*this, location);
    }
  }
  keysByMonster(json, "monsterMap", monsterMap);
  keysByMonster(json, "monsterIslandMap", monsterIslandDataMap);
  json.key("placeableEntities", placeableEntities, {});
  json.key("placeableTypes", placableTypes, {});
  json.keyUnless("crystals", Crystals, nullptr);
  json.keyUnless("basedCrystal", baseCrystal, {});
  json.keyUnless("polishedCrystal", polishedCrystal, {});
  json.keyUnless("carvedCrystal", carvedCrystal, {});
  json.key("coin_multiplier", coinProductionModifier, 1);
  json.key("coin_multiplier_int", coinMultiplierInt, 100000);
}

void IslandStatic::describe(TypeBuilder<IslandStatic>& type) {
  type.base<Asset>();
  type.fields<&IslandStatic::entityMidiMap, &IslandStatic::monsterSort>();
  type.field("min_version", &IslandStatic::minVersion);
}

void IslandStatic::addGrid(std::shared_ptr<GridStatic> grid) {
  const std::uint8_t id = grid->gridId;
  grids.add(id, std::move(grid));
}

void IslandStatic::internalAddMonsterMap(const MonsterStatic& monster, MonsterTeleportData data) {
  monsterMap[monster.getDatabaseID()] = data;
}

void IslandStatic::internalAddMonsterIslandDataMap(const MonsterStatic& monster,
                                                   MonsterIslandDataStatic data) {
  monsterIslandDataMap[monster.getDatabaseID()] = std::move(data);
}

JsonArray IslandStatic::listToJsonArray(const std::vector<const IslandStatic*>& list) {
  JsonArrayBuilder array;
  for (const IslandStatic* island : list) array.add(JsonArrayBuilder().add(island->getDatabaseID()));
  return array.build();
}

std::vector<const IslandStatic*> IslandStatic::jsonArrayToList(const JsonArray& array) {
  std::vector<const IslandStatic*> list;
  for (const JsonArray& one : array.arrays()) list.push_back(findDefinition<IslandStatic>(one.getInt(0)));
  return list;
}

}  // namespace quav
