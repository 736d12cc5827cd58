#pragma once

#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "model/catalogue/entities/entity_type.h"

namespace quav {

class BladeEntryRecipe;
class Layout;
class RecipeStatic;
class ScrollView;
class Template;
class UIStructureConstructor;

// The recipes of a crafting structure, one category at a time: a recipe belongs to the type of what it makes.
class RecipeListScript final : public Component {
 public:
  static void describe(TypeBuilder<RecipeListScript>& type);

  void Init(const UIStructureConstructor& crafter);
  // In the order of the recipe book.
  const std::vector<EntityType>& categories() const { return categories_; }
  void SetCategory(EntityType category);
  void Refresh();  // once the structure has grown, or the player

  Event<BladeEntryRecipe&> RecipeGrabbed, RecipeDropped;
  Event<BladeEntryRecipe&, Vec2> RecipeDragged;

  Ref<SceneObject> reparentTarget;  // of what is being dragged

 private:
  void add(const RecipeStatic& recipe);

  std::shared_ptr<Template> recipeEntry_;
  Ref<Layout> grid_;
  Ref<ScrollView> scrollView_;
  Ref<const UIStructureConstructor> target_;
  std::vector<EntityType> categories_;
};

}  // namespace quav
