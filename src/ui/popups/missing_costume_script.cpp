#include "ui/popups/missing_costume_script.h"

#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/recipes/recipe_static.h"

namespace quav {

void MissingCostumeScript::describe(TypeBuilder<MissingCostumeScript>& type) {
  type.base<NotificationScript>();
  type.needs<&MissingCostumeScript::grid_, &MissingCostumeScript::recipeEntryTemplate_>();
}

void MissingCostumeScript::Init(const std::string& text, const RecipeStatic& recipe) {
  Init(text, listed(recipe.rewards));
}

void MissingCostumeScript::Init(const std::string& text, ListedItems listedItems) {
  items = std::move(listedItems);
  NotificationScript::Init(splitAtItems(Localize_Get(text)).first);
  fillWithItems(*grid_, *recipeEntryTemplate_, items);
}

}  // namespace quav
