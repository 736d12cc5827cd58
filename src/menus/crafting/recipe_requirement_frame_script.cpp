#include "menus/crafting/recipe_requirement_frame_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/listed_items.h"

namespace quav {

void RecipeRequirementFrameScript::describe(TypeBuilder<RecipeRequirementFrameScript>& type) {
  type.base<Component>();
  type.fields<&RecipeRequirementFrameScript::fade_, &RecipeRequirementFrameScript::slide_>();
  type.needs<&RecipeRequirementFrameScript::productIcon_, &RecipeRequirementFrameScript::productName_,
             &RecipeRequirementFrameScript::ingredientsLabel_, &RecipeRequirementFrameScript::ingredients_,
             &RecipeRequirementFrameScript::ingredient_>();
}

void RecipeRequirementFrameScript::Show(const RecipeStatic& recipe) {
  ingredients_->clear();
  const InventoryEntity& product = *recipe.rewards.front();
  if (const EntityStatic* entry = product.entity) {
    showPicture(*productIcon_, entry->IconRef);
    productName_->setText(nameOf(*entry));
  }
  // The price is on the entry itself; but who makes diamonds wants to see what becomes of the coins.
  InventoryEntityList needed = recipe.requirements;
  std::erase_if(needed, [&](const InventoryEntityPtr& item) {
    return isDiamonds(*item) || (isCoins(*item) && !isDiamonds(product));
  });
  ingredientsLabel_->object().setActive(!needed.empty());
  fillWithItems(*ingredients_, *ingredient_, listed(needed));
  constexpr int heightOfProduct = 92, heightWithCaption = 136;
  const int perLine = ingredients_->perLine;
  const int lines = (static_cast<int>(needed.size()) + perLine - 1) / perLine;
  object().require<Widget>().setHeight((needed.empty() ? heightOfProduct : heightWithCaption) +
                                       lines * static_cast<int>(ingredients_->cellSize.y));
  fade_->playForward();
  slide_->playForward();
}

void RecipeRequirementFrameScript::Hide() {
  fade_->playBackward();
  slide_->playBackward();
}

}  // namespace quav
