#include "menus/missions/whirlpool_recipe_list.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "ui/actions/player_action.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/order_requirement_entry.h"

namespace quav {

// --- WhirlpoolRecipeList

void WhirlpoolRecipeList::describe(TypeBuilder<WhirlpoolRecipeList>& type) {
  type.base<MenuScript>();
  type.needs<&WhirlpoolRecipeList::grid_, &WhirlpoolRecipeList::recipeTemplate_>();
}

void WhirlpoolRecipeList::Init() {
  MenuScript::Init();
  auto& view = target->require<UIGameEntity>();
  const auto* whirlpool = dynamic_cast<const StructureStatic*>(view.staticData);
  for (const RecipeStatic* recipe :
       whirlpool ? whirlpool->recipeBook.recipes : std::vector<RecipeStaticDbRef>()) {
    if (recipe)
      recipeTemplate_->copy(scene(), &grid_->object()).require<WhirlpoolRecipe>().Init(*recipe, view);
  }
  grid_->reposition();
}

// --- WhirlpoolRecipe

void WhirlpoolRecipe::describe(TypeBuilder<WhirlpoolRecipe>& type) {
  type.base<Component>();
  type.needs<&WhirlpoolRecipe::productIcon_, &WhirlpoolRecipe::productName_, &WhirlpoolRecipe::componentGrid_,
             &WhirlpoolRecipe::brewButton_, &WhirlpoolRecipe::componentTemplate_>();
  type.operation("Brew", &WhirlpoolRecipe::Brew);
}

void WhirlpoolRecipe::Init(const RecipeStatic& recipe, UIGameEntity& whirlpool) {
  recipe_ = &recipe;
  whirlpool_ = whirlpool;
  productName_->setText(nameOf(recipe));
  if (const EntityStatic* product = productOf(&recipe)) showPicture(*productIcon_, product->IconRef);
  if (recipe.requirements.size() != 2) {
    Log::error("ERROR Recipe {}: Incorrect number of components.", recipe.entityName);
  }
  for (const InventoryEntityPtr& item : recipe.requirements) {
    auto& component = componentTemplate_->copy(scene(), &componentGrid_->object());
    component.require<OrderRequirementEntry>().Init(*item->entity, item->count, true);
    component.find("Plus")->setActive(item != recipe.requirements.back());
  }
  componentGrid_->reposition();
  const auto command = makeCommand();
  brewButton_->setActive(command && GameServerState::Instance().isValidCommand(*command, false));
}

std::shared_ptr<GameCraftQueueAddPair> WhirlpoolRecipe::makeCommand() const {
  const InventoryEntityList& items = recipe_->requirements;
  if (items.size() < 2 || !whirlpool_) return nullptr;
  return GameServerState::Instance().command<GameCraftQueueAddPair>(
      whirlpool_->InstanceId(), items[0]->getDatabaseID(), items[1]->getDatabaseID());
}

void WhirlpoolRecipe::Brew() {
  const auto command = makeCommand();
  if (command && act(command, {.showsError = false})) whirlpool_->grid->DeselectEntity();
}

}  // namespace quav
