#pragma once

#include <cstdint>

#include "engine/scene/routine.h"
#include "model/catalogue/entities/entity_type.h"
#include "ui/core/menu_script.h"

namespace quav {

class CategoryWidgetScript;
class MonsterDisplayWidget;
class Recipe;
class RecipeRequirementLabelScript;
class RecipeRequirementScript;
class RecipeTabScript;

// What templates can show of a workshop, all at once.
class WorkshopMenu : public MenuScript {
 public:
  static void describe(TypeBuilder<WorkshopMenu>& type);
  void Init() override;

 private:
  Routine<> fill();
  void show(EntityType category);  // its first recipe

  std::int32_t structure_ = 0;
  Ref<CategoryWidgetScript> categories_;
  Ref<RecipeTabScript> tab_;
  Ref<Recipe> recipe_;
  Ref<RecipeRequirementScript> card_;
  Ref<RecipeRequirementLabelScript> stock_;
  Ref<MonsterDisplayWidget> wish_;
};

}  // namespace quav
