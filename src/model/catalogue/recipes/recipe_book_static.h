#pragma once

#include "model/catalogue/db_ref.h"

namespace quav {

// The recipes that one structure offers.
class RecipeBookStatic {
 public:
  std::int32_t recipeCount() const { return static_cast<std::int32_t>(recipes.size()); }
  bool containsRecipe(const RecipeStatic* recipe) const;

  std::vector<RecipeStaticDbRef> recipes;
};

}  // namespace quav
