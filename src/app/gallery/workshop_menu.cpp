#include "app/gallery/workshop_menu.h"

#include <limits>

#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/content/global_lookup_manager.h"
#include "island/overlay/monster_display_widget.h"
#include "menus/crafting/category_widget_script.h"
#include "menus/crafting/recipe_widgets.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void WorkshopMenu::describe(TypeBuilder<WorkshopMenu>& type) {
  type.base<MenuScript>();
  type.fields<&WorkshopMenu::structure_>();
  type.needs<&WorkshopMenu::categories_, &WorkshopMenu::tab_, &WorkshopMenu::recipe_, &WorkshopMenu::card_,
             &WorkshopMenu::stock_, &WorkshopMenu::wish_>();
}

void WorkshopMenu::Init() {
  MenuScript::Init();
  startRoutine(fill());
}

// No game runs in the gallery, so there is no catalogue yet.
Routine<> WorkshopMenu::fill() {
  const Ref<GlobalLookupManager> content = GlobalLookupManager::Instance();
  co_await content->Startup();
  co_await content->UpdateDLC(content->localVersion, "");
  AllData::SetInstance(engine().assets().find<AllData>(AllData::SettingsAssetPath));
  GameServerState& game = GameServerState::Instance();
  constexpr int everything = std::numeric_limits<int>::max();
  game.gatherStaticData(everything);
  game.activePlayer = game.uiPlayer = std::make_shared<PlayerState>();
  game.activePlayer->info.tutorialComplete = true;

  const auto& structure = *findDefinition<StructureStatic>(structure_);
  tab_->Init(structure.recipeBook);
  showPicture(*tab_->tabSprite, structure.IconRef);
  categories_->CategoryChanged.subscribe(this, &WorkshopMenu::show);
  categories_->Init({EntityType::GENERIC, EntityType::DECORATION});
  show(EntityType::GENERIC);
  stock_->Init(3, 12);
  wish_->SetupMonsterAnim(Monster(0, 0));
}

void WorkshopMenu::show(EntityType category) {
  for (const RecipeStatic* recipe : tab_->RecipeBook()->recipes) {
    const EntityStatic* product = productOf(recipe);
    if (!product || product->getType() != category) continue;
    recipe_->staticRecipe = recipe;
    showPicture(*recipe_->itemIcon, product->IconRef);
    return card_->Init(*recipe);
  }
}

}  // namespace quav
