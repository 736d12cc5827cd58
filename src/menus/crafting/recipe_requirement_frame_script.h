#pragma once

#include <memory>

#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class Layout;
class RecipeStatic;
class SpriteWidget;
class Template;
class TweenAlpha;

// What a recipe makes, and what it takes of things that the player can run out of.
class RecipeRequirementFrameScript final : public Component {
 public:
  static void describe(TypeBuilder<RecipeRequirementFrameScript>& type);

  void Show(const RecipeStatic& recipe);
  void Hide();

 private:
  std::shared_ptr<Template> ingredient_;
  Ref<SpriteWidget> productIcon_;
  Ref<Label> productName_, ingredientsLabel_;
  Ref<Layout> ingredients_;
  Ref<TweenAlpha> fade_;
};

}  // namespace quav
