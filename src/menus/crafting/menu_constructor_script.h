#pragma once

#include <memory>

#include "engine/math.h"
#include "engine/scene/routine.h"
#include "model/catalogue/entities/entity_type.h"
#include "ui/core/menu_structure_script.h"

namespace quav {

class BladeEntryRecipe;
class CategoryTab;
class CategoryWidgetScript;
class ConstructorQueueScript;
class Label;
class RecipeListScript;
class RecipeRequirementFrameScript;
class ServerCommand;
class UIDropZone;
class UIStructureConstructor;

// Where the player crafts: recipes on one side, the structure's queue on the other. A recipe is held over the
// next open slot, as often as it shall be made, or dropped on the structure. The target is the structure's
// view.
class MenuConstructorScript final : public MenuStructureScript {
 public:
  static void describe(TypeBuilder<MenuConstructorScript>& type);
  void Init() override;

  void SpeedUp();

  Ref<ConstructorQueueScript> queue;
  Ref<RecipeListScript> recipeList;

 private:
  UIStructureConstructor* crafter() const;  // none once the island has been made anew
  void showLevel();
  void showCategories();
  void setHolding(bool holding);  // a recipe
  void recipeGrabbed(BladeEntryRecipe& entry);
  void recipeDragged(BladeEntryRecipe& entry, Vec2 step);
  void recipeDropped(BladeEntryRecipe& entry);
  void craft(const BladeEntryRecipe& entry);
  Routine<> ShowMissingMaterialsPrompt(std::shared_ptr<ServerCommand> command);

  Ref<RecipeRequirementFrameScript> requirementFrame_;
  Ref<CategoryTab> itemTab_, decorationTab_;
  Ref<SceneObject> tabs_, reparentTarget_;
  Ref<UIDropZone> dropZone_;
  Ref<CategoryWidgetScript> categoryWidget_;
  Ref<Label> structureName_, structureLevelLabel_;
  bool isRefused_ = false;  // what the player holds, until they take something again
};

}  // namespace quav
