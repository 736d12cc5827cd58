#include "model/catalogue/entity_static.h"

namespace quav {

std::shared_ptr<EntityStatic> EntityStatic::Create(int dataFormat, const JsonObject& json) {
  auto made = std::make_shared<EntityStatic>();
  made->fromJson(dataFormat, json);
  return made;
}

void EntityStatic::fromJson(int dataFormat, const JsonObject& json) {
  JsonKeys keys(json, dataFormat);
  jsonKeys(keys);
}

JsonObjectBuilder EntityStatic::toJsonObjectBuilder() const {
  JsonObjectBuilder builder;
  JsonKeys keys(builder);
  const_cast<EntityStatic&>(*this).jsonKeys(keys);  // which only reads the fields while it writes
  return builder;
}

std::int32_t EntityStatic::getDatabaseID(RNG&) const { return databaseId; }

void EntityStatic::jsonKeys(JsonKeys& json) {
  json.key("database_id", databaseId);
  json.key("level", level);
  json.key("cost", cost);
  json.key("inventory", inventoryVisible);
  json.key("store", storeVisible);
  json.key("market", marketVisible, true);
  json.key("locked", isLocked, false);
  json.key("name", entityName);
  json.key("description", description);
  json.key("orders", includeInOrders);
  json.key("stackSize", stackSize, 0);
  json.keyUnless("restrictedTo", restrictedToIslands, {});
  if (json.reading()) islandRestricted = json.reading()->containsKey("restrictedTo");
  json.key("isSeparateTimer", isSeparateTimer, false);
  json.keyUnless("min_version", minVersion, 1);
  json.key("fixed_sell_price", ignoreSellRecipe, false);
}

}  // namespace quav
