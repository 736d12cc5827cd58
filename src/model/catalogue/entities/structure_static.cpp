#include "model/catalogue/entities/structure_static.h"

#include "engine/audio/audio_clip.h"
#include "model/catalogue/recipes/recipe_static.h"

namespace quav {

std::shared_ptr<StructureStatic> StructureStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<StructureStatic>(dataFormat, json);
}

void StructureStatic::jsonKeys(JsonKeys& json) {
  WorldEntityStatic::jsonKeys(json);
  json.key("base_slots", baseSlotCount);
  json.key("max_slots", maxSlotCount);
  json.key("max_level", maxLevel);
  json.key("max_per_island", maxPerIsland, 0);
  json.key("speed_table", levelSpeed, {});
  json.key("multiples_table", diamondMultiplesCost, {});
  json.key("recipes", recipeBook.recipes);
  json.key("upgrade_recipe", upgradeRecipe, {});
}

void StructureStatic::describe(TypeBuilder<StructureStatic>& type) {
  type.base<WorldEntityStatic>();
  type.fields<&StructureStatic::InstanceTemplate, &StructureStatic::SoundOnComplete,
              &StructureStatic::SoundOnRemove>();
}

std::vector<const EntityStatic*> StructureStatic::structureUpgradeItems() const {
  std::vector<const EntityStatic*> items;
  if (!canUpgrade()) return items;
  for (const InventoryEntityPtr& requirement : upgradeRecipe.Object()->requirements) {
    if (const EntityStatic* item = requirement->entity) items.push_back(item);
  }
  return items;
}

}  // namespace quav
