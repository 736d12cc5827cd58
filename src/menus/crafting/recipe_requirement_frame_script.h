#pragma once

#include <memory>

#include "engine/scene/scene_object.h"

namespace quav {

class GridLayout;
class Label;
class RecipeStatic;
class SpriteWidget;
class Template;
class TweenAlpha;
class TweenPosition;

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
  Ref<GridLayout> ingredients_;
  Ref<TweenAlpha> fade_;
  Ref<TweenPosition> slide_;
};

}  // namespace quav
