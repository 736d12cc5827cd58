#include "menus/missions/deconstructor_menu_script.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/exploring/missions.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void DeconstructorMenuScript::describe(TypeBuilder<DeconstructorMenuScript>& type) {
  type.base<MissionMenuScript>();
  type.needs<&DeconstructorMenuScript::craftingItemsGrid_, &DeconstructorMenuScript::decorationsGrid_,
             &DeconstructorMenuScript::separatorLabel_>();
}

void DeconstructorMenuScript::Populate() {
  const auto* deconstructor =
      dynamic_cast<const StructureStatic*>(target->require<UIGameEntity>().staticData);
  InventoryEntityList items = GameServerState::Instance().activePlayer->inventory.getItemList();
  std::erase_if(items, [&](const InventoryEntityPtr& item) {
    const RecipeStatic* recipe = item->entity && item->count > 0 ? item->entity->getRecipe() : nullptr;
    return !recipe || !deconstructor || !deconstructor->recipeBook.containsRecipe(recipe);
  });
  std::ranges::stable_sort(items, std::greater(), &InventoryEntity::count);
  for (const InventoryEntityPtr& item : items) {
    const bool isDecoration = item->getItemCategory() == EntityType::DECORATION;
    addItem(isDecoration ? *decorationsGrid_ : *craftingItemsGrid_, *item, nameOf(*item->entity),
            item->entity->getRecipe()->getDatabaseID());
  }
  separatorLabel_->setActive(!decorationsGrid_->object().children().empty());
  craftingItemsGrid_->reposition();
  decorationsGrid_->reposition();
}

std::shared_ptr<ServerCommand> DeconstructorMenuScript::commandFor(std::int32_t recipeId) const {
  return GameServerState::Instance().command<GameDeconstructItem>(structureId(), recipeId);
}

MissionMenuScript::Mission DeconstructorMenuScript::missionWith(std::int32_t recipeId) const {
  GameServerState& game = GameServerState::Instance();
  const PlayerStateStatic& rules = tuning();
  const auto& recipe = requireDefinition<RecipeStatic>(recipeId);
  Mission mission{
      .rewards = {}, .seconds = rules.deconstructorDeconstructionRecipe->baseTime, .level = recipe.level};
  const auto command = game.command<GameDeconstructItem>(structureId(), recipeId);
  game.applyBestOffer(*command);
  if (!game.isValidCommand(*command, false)) return mission;  // which is told when the player begins
  const auto add = [&](const EntityStatic* item, float share, std::int64_t count) {
    if (item && count > 0) mission.rewards.push_back({item, share, count});
  };
  add(rules.musicEssence, 1, command->musicEssenceReward(*game.activePlayer));
  add(rules.deconstructorEssenceRewards, 1, command->elementalEssencesReward(*game.activePlayer));
  const float chance = static_cast<float>(rules.deconstructorIngredientRewardChance) / 100;
  for (const InventoryEntityPtr& ingredient : recipe.requirements) {
    add(ingredient->entity, chance, ingredient->count);
  }
  return mission;
}

}  // namespace quav
