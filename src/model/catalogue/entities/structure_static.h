#pragma once

#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/recipes/recipe_book_static.h"

namespace quav {

// A building: it works on the recipes of its book, in slots, faster the higher its level.
class StructureStatic : public WorldEntityStatic {
 public:
  StructureStatic() : WorldEntityStatic(EntityType::STRUCTURE) {}
  static std::shared_ptr<StructureStatic> Create(int dataFormat, const JsonObject& json);
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<StructureStatic>& type);

  bool canUpgrade() const { return !upgradeRecipe.IsNull(); }
  std::vector<const EntityStatic*> structureUpgradeItems() const;

  std::int32_t baseSlotCount = 0;
  std::int32_t maxSlotCount = 0;
  std::int32_t maxLevel = 0;
  std::int32_t maxPerIsland = 0;  // 0 for as many as the player likes
  XPTableDbRef levelSpeed;        // by which a recipe's time is divided
  XPTableDbRef diamondMultiplesCost;
  RecipeBookStatic recipeBook;  // those of the running version
  std::vector<RecipeStaticDbRef> recipesOfAllVersions;
  RecipeStaticDbRef upgradeRecipe;

  TemplateRef InstanceTemplate;
  std::shared_ptr<AudioClip> SoundOnComplete, SoundOnRemove;
};

}  // namespace quav
