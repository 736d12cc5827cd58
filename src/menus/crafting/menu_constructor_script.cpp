#include "menus/crafting/menu_constructor_script.h"

#include "base/containers.h"
#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/toggle.h"
#include "island/structures/ui_structure_constructor.h"
#include "menus/crafting/blade_entry_recipe.h"
#include "menus/crafting/category_widget_script.h"
#include "menus/crafting/constructor_queue_script.h"
#include "menus/crafting/recipe_list_script.h"
#include "menus/crafting/recipe_requirement_frame_script.h"
#include "menus/store/sale_tag.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/drop_targets.h"
#include "ui/entries/category_tab.h"

namespace quav {

void MenuConstructorScript::describe(TypeBuilder<MenuConstructorScript>& type) {
  type.base<MenuStructureScript>();
  type.needs<&MenuConstructorScript::queue, &MenuConstructorScript::recipeList,
             &MenuConstructorScript::requirementFrame_, &MenuConstructorScript::itemTab_,
             &MenuConstructorScript::decorationTab_, &MenuConstructorScript::tabs_,
             &MenuConstructorScript::reparentTarget_, &MenuConstructorScript::dropZone_,
             &MenuConstructorScript::structureName_, &MenuConstructorScript::structureLevelLabel_,
             &MenuConstructorScript::categoryWidget_>();
  type.operation("SpeedUp", &MenuConstructorScript::SpeedUp);
}

UIStructureConstructor* MenuConstructorScript::crafter() const {
  return target && !isClosing() ? target->get<UIStructureConstructor>() : nullptr;
}

void MenuConstructorScript::Init() {
  ScaleToScreen();
  MenuStructureScript::Init();
  UIStructureConstructor& view = *crafter();
  structureName_->setText(view.EntityName());
  showLevel();
  dropZone_->Init(*target, Vec2(0), false);
  queue->Init(view);
  recipeList->reparentTarget = reparentTarget_;
  recipeList->RecipeGrabbed.subscribe(this, &MenuConstructorScript::recipeGrabbed);
  recipeList->RecipeDragged.subscribe(this, &MenuConstructorScript::recipeDragged);
  recipeList->RecipeDropped.subscribe(this, &MenuConstructorScript::recipeDropped);
  recipeList->Init(view);
  showCategories();
  view.OnCraftCollect.subscribe(this, [this](auto&, auto&) {
    if (!crafter()) return;  // this menu is leaving
    showLevel();
    recipeList->Refresh();
  });
}

void MenuConstructorScript::showLevel() {
  structureLevelLabel_->setText(std::to_string(crafter()->InstanceItem()->getLevel()));
}

// Tabs only where there is a choice, and otherwise a title.
void MenuConstructorScript::showCategories() {
  const std::vector<EntityType>& categories = recipeList->categories();
  tabs_->setActive(categories.size() > 1);
  categoryWidget_->object().setActive(categories.size() == 1);
  if (categories.empty()) return;
  if (categories.size() == 1) categoryWidget_->Init(categories);
  for (const Ref<CategoryTab>& tab : {itemTab_, decorationTab_}) {
    tab->CategorySelected.subscribe(recipeList.get(), &RecipeListScript::SetCategory);
    if (tab->entityType == categories.front()) tab->ToggleComponent().setValueSilently(true);
    tab->SetEnabled(contains(categories, tab->entityType));
  }
  recipeList->SetCategory(categories.front());
}

void MenuConstructorScript::SpeedUp() {
  if (crafter()) crafter()->ConfirmSpeedUp();
}

// --- a recipe in the player's hand

void MenuConstructorScript::setHolding(bool holding) {
  queue->setHolding(holding);
  dropZone_->setColliderEnabled(holding);
  GameEntitySaleTag::ShowAll(recipeList->object(), !holding);
  // Another category would take away the entry of what is held.
  for (const Ref<CategoryTab>& tab : {itemTab_, decorationTab_}) tab->SetTouchEnabled(!holding);
}

void MenuConstructorScript::recipeGrabbed(BladeEntryRecipe& entry) {
  isRefused_ = false;
  requirementFrame_->Show(*entry.recipeStatic);
  setHolding(true);
}

void MenuConstructorScript::recipeDragged(BladeEntryRecipe& entry, Vec2 step) {
  if (step != Vec2(0)) requirementFrame_->Hide();
  const QueueSlotScript* slot = isRefused_ ? nullptr : queue->NextOpenQueueSlot();
  if (slot && entry.objectSprite->IsOver(slot->object())) craft(entry);
}

void MenuConstructorScript::recipeDropped(BladeEntryRecipe& entry) {
  requirementFrame_->Hide();
  if (!isRefused_ && entry.objectSprite->IsOver(dropZone_->object())) craft(entry);
  entry.objectSprite->ReturnToOrigin(true);
  setHolding(false);
}

void MenuConstructorScript::craft(const BladeEntryRecipe& entry) {
  if (!crafter()) return;
  const auto command = GameServerState::Instance().command<GameCraftQueueAdd>(crafter()->InstanceId(),
                                                                              entry.recipeStatic->databaseId);
  const auto& structure = dynamic_cast<const Structure&>(*crafter()->InstanceItem());
  const auto tell = [&](ValidationCode code) {
    const bool isFull = code == ValidationCode::INSUFFICIENT_CRAFTING_SLOTS &&
                        structure.craftingQueue.slotCount >= structure.getStructureStatic()->maxSlotCount;
    if (isFull) {
      UIManager::Instance()->DisplayNotification("ERROR_QUEUE_SLOTS_FULL");
      playErrorSound();
    }
    return isFull || isMissingSomething(code);
  };
  const ActionResult done = act(command, {.rewardsComeLater = true, .refused = tell});
  isRefused_ = !done;
  if (isMissingSomething(done.code)) startRoutine(ShowMissingMaterialsPrompt(command));
}

Routine<> MenuConstructorScript::ShowMissingMaterialsPrompt(std::shared_ptr<ServerCommand> command) {
  const auto& wanted = dynamic_cast<const GameCraftQueueAdd&>(*command);
  GameServerState::Instance().SendMetricEvent(
      "buy_missing", {{"reason", "craft"}, {"database_id", std::to_string(wanted.recipeId)}});
  co_await buyMissingMaterials(command, {.rewardsComeLater = true});
}

}  // namespace quav
