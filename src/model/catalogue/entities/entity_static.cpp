#include "model/catalogue/entities/entity_static.h"

#include "localization/vyk_localization.h"

namespace quav {

std::shared_ptr<EntityStatic> EntityStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<EntityStatic>(dataFormat, json);
}

void EntityStatic::describe(TypeBuilder<EntityStatic>& type) {
  type.base<Asset>();
  type.fields<&EntityStatic::IconRef, &EntityStatic::shaderTextures, &EntityStatic::additionalDescription,
              &EntityStatic::fontProperties>();
}

std::string EntityStatic::GetCompleteDescription() const {
  std::string text = Localize_Get(description);
  for (const std::string& key : additionalDescription) text += "\n\n" + Localize_Get(key);
  return text;
}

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
  if (json.reading()) islandRestricted = json.reading()->containsKey("restrictedTo");
  if (islandRestricted) json.key("restrictedTo", restrictedToIslands);
  json.key("isSeparateTimer", isSeparateTimer, false);
  json.keyUnless("min_version", minVersion, 1);
  json.key("fixed_sell_price", ignoreSellRecipe, false);
}

}  // namespace quav
