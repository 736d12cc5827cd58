#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math.h"
#include "engine/scene/scene_object.h"

// What templates can show of recipes by themselves.

namespace quav {

class Entity;
class EntityStatic;
class Label;
class Layout;
class RecipeBookStatic;
class RecipeStatic;
class SpriteWidget;
class Template;
class TweenAlpha;
class TweenPosition;

// A card with all that a recipe takes, which rises as it appears.
class RecipeRequirementScript final : public Component {
 public:
  static void describe(TypeBuilder<RecipeRequirementScript>& type);

  void Init(const RecipeStatic& recipe);

  void OnCreated() override;
  void OnStarted() override;

 private:
  std::shared_ptr<Template> ingredient_;
  Ref<SpriteWidget> productIcon_;
  Ref<Label> productName_, timeLabel_;
  Ref<Layout> ingredients_;
  Ref<TweenPosition> positionTween_;
  Ref<TweenAlpha> fadeTween_;
};

// "3/5": how many there are, in red while those are too few, and how many it takes.
class RecipeRequirementLabelScript final : public Component {
 public:
  static void describe(TypeBuilder<RecipeRequirementLabelScript>& type);

  void Init(std::int32_t numOwned, std::int32_t numRequired);

  void OnCreated() override;

 private:
  Ref<Label> ownedLabel_, requiredLabel_;
  Vec3 requiredPlace_{0};  // when both labels are equally wide
};

// A tab that stands for a book of recipes.
class RecipeTabScript final : public Component {
 public:
  static void describe(TypeBuilder<RecipeTabScript>& type);

  void Init(const RecipeBookStatic& book) { recipeBook_ = &book; }
  const RecipeBookStatic* RecipeBook() const { return recipeBook_; }

  Ref<SpriteWidget> tabSprite;

 private:
  const RecipeBookStatic* recipeBook_ = nullptr;
};

// Keeps a recipe, and the structure that is to make it.
class Recipe final : public Component {
 public:
  static void describe(TypeBuilder<Recipe>& type);

  std::int32_t RecipeId() const;
  std::int32_t StructureId() const;

  Ref<SpriteWidget> itemIcon, backing;
  const RecipeStatic* staticRecipe = nullptr;
  std::shared_ptr<Entity> structureInstance;
  std::vector<const EntityStatic*> rewards, requirements;
};

}  // namespace quav
