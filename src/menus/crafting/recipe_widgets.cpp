#include "menus/crafting/recipe_widgets.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/entity.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/listed_items.h"

namespace quav {

// --- RecipeRequirementScript

void RecipeRequirementScript::describe(TypeBuilder<RecipeRequirementScript>& type) {
  type.base<Component>();
  type.needs<&RecipeRequirementScript::ingredient_, &RecipeRequirementScript::productIcon_,
             &RecipeRequirementScript::productName_, &RecipeRequirementScript::timeLabel_,
             &RecipeRequirementScript::ingredients_>();
}

void RecipeRequirementScript::OnCreated() {
  positionTween_ = object().require<TweenPosition>();
  fadeTween_ = object().require<TweenAlpha>();
}

void RecipeRequirementScript::OnStarted() {
  constexpr float rise = 20;
  positionTween_->to = object().transform().position();
  positionTween_->from = positionTween_->to - Vec3(0, rise, 0);
  positionTween_->playFromStart();
  fadeTween_->playForward();
}

void RecipeRequirementScript::Init(const RecipeStatic& recipe) {
  if (const EntityStatic* product = productOf(&recipe)) {
    productName_->setText(nameOf(*product));
    showPicture(*productIcon_, product->IconRef);
  }
  timeLabel_->setText(std::to_string(recipe.baseTime));
  ingredients_->clear();
  fillWithItems(*ingredients_, *ingredient_, listed(recipe.requirements));
}

// --- RecipeRequirementLabelScript

void RecipeRequirementLabelScript::describe(TypeBuilder<RecipeRequirementLabelScript>& type) {
  type.base<Component>();
  type.needs<&RecipeRequirementLabelScript::ownedLabel_, &RecipeRequirementLabelScript::requiredLabel_>();
}

void RecipeRequirementLabelScript::OnCreated() {
  requiredPlace_ = requiredLabel_->object().transform().position();
}

void RecipeRequirementLabelScript::Init(std::int32_t numOwned, std::int32_t numRequired) {
  ownedLabel_->setText(std::to_string(numOwned));
  ownedLabel_->setColor(numOwned < numRequired ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
  requiredLabel_->setText("/" + std::to_string(numRequired));
  const float wider = static_cast<float>(requiredLabel_->width() - ownedLabel_->width());
  requiredLabel_->object().transform().setPosition(requiredPlace_ + Vec3(wider * 0.5f, 0, 0));
}

// --- RecipeTabScript

void RecipeTabScript::describe(TypeBuilder<RecipeTabScript>& type) {
  type.base<Component>();
  type.needs<&RecipeTabScript::tabSprite>();
}

// --- Recipe

void Recipe::describe(TypeBuilder<Recipe>& type) {
  type.base<Component>();
  type.needs<&Recipe::itemIcon, &Recipe::backing>();
}

std::int32_t Recipe::RecipeId() const { return staticRecipe->databaseId; }
std::int32_t Recipe::StructureId() const { return structureInstance->instanceId; }

}  // namespace quav
