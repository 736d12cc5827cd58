#pragma once

#include <memory>

#include "ui/core/menu_script.h"

namespace quav {

struct GameCraftQueueAddPair;
class Label;
class Layout;
class RecipeStatic;
class SpriteWidget;
class Template;
class UIGameEntity;

// What can be made in the whirlpool, and of what.
class WhirlpoolRecipeList final : public MenuScript {
 public:
  static void describe(TypeBuilder<WhirlpoolRecipeList>& type);
  void Init() override;

 private:
  std::shared_ptr<Template> recipeTemplate_;
  Ref<Layout> grid_;
};

class WhirlpoolRecipe final : public Component {
 public:
  static void describe(TypeBuilder<WhirlpoolRecipe>& type);
  void Init(const RecipeStatic& recipe, UIGameEntity& whirlpool);
  void Brew();

 private:
  std::shared_ptr<GameCraftQueueAddPair> makeCommand() const;

  const RecipeStatic* recipe_ = nullptr;
  Ref<UIGameEntity> whirlpool_;

  std::shared_ptr<Template> componentTemplate_;
  Ref<SpriteWidget> productIcon_;
  Ref<Label> productName_;
  Ref<Layout> componentGrid_;
  Ref<SceneObject> brewButton_;  // while it can be made
};

}  // namespace quav
