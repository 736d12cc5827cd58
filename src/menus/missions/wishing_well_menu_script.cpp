#include "menus/missions/wishing_well_menu_script.h"

#include "client/game_server_state.h"
#include "commands/exploring/missions.h"
#include "engine/scene/template.h"
#include "model/catalogue/recipe_static.h"
#include "model/catalogue/structure_static.h"
#include "model/rules/coupons.h"
#include "ui/widgets/catalogue_looks.h"
#include "views/entities/ui_game_entity.h"

namespace quav {

void WishingWellMenuScript::Populate() {
  GameServerState& game = GameServerState::Instance();
  const auto* well = dynamic_cast<const StructureStatic*>(target->require<UIGameEntity>().staticData);
  for (const RecipeStatic* recipe : well ? well->recipeBook.recipes : std::vector<RecipeStaticDbRef>()) {
    if (!recipe) continue;
    const auto wish = commandFor(recipe->getDatabaseID());
    game.applyBestOffer(*wish);
    const InventoryEntityList price = wish->cost(*game.activePlayer);
    if (price.empty()) continue;
    addItem(*grid_, *price.front(), nameOf(*recipe), recipe->getDatabaseID());
  }
}

std::shared_ptr<ServerCommand> WishingWellMenuScript::commandFor(std::int32_t recipeId) const {
  return GameServerState::Instance().command<GameMakeAWish>(structureId(), recipeId);
}

MissionMenuScript::Mission WishingWellMenuScript::missionWith(std::int32_t recipeId) const {
  const auto& recipe = requireDefinition<RecipeStatic>(recipeId);
  return {lootOdds(recipe, defaultOffer()), recipe.baseTime, recipe.level};
}

}  // namespace quav
