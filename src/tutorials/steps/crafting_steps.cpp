// Something grows, and is gathered.

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/ui/button.h"
#include "island/entities/ui_game_entity.h"
#include "menus/crafting/blade_entry_recipe.h"
#include "menus/crafting/constructor_queue_script.h"
#include "menus/crafting/menu_constructor_script.h"
#include "menus/crafting/recipe_list_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/recipes.h"
#include "tutorials/tutorial_steps.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {
namespace {

// The first entity is the structure, the second what comes out of it. As much is begun as there is room for.
struct CraftStep : TutorialBase {
  bool IsDone() const override {
    GameServerState& game = GameServerState::Instance();
    const RecipeStatic* wanted = recipe();
    return !wanted || !game.isValidCommand(*game.command<GameCraftQueueAdd>(
                                               placed(entity()).front()->instanceId, wanted->databaseId),
                                           false);
  }
  const RecipeStatic* recipe() const {
    const auto* structure = dynamic_cast<const StructureStatic*>(&entity());
    const bool isThere = structure && !placed(entity()).empty();
    return isThere ? findRecipe(structure->recipeBook, entity(1).getDatabaseID()) : nullptr;
  }
  Sign structureSign() const {
    const UIGameEntity* view = viewOf(entity());
    return {view ? &view->object() : nullptr};
  }
};

struct TutorialCraftIntro : CraftStep {
  bool IsDone() const override { return CraftStep::IsDone() || openMenu<MenuConstructorScript>(); }
  Routine<> Teach() override {
    locks().closeMenus();
    letTouch({&entity()});
    co_await say();
    co_await lookAt(viewOf(entity()));
    co_await guide([this] { return structureSign(); });
  }
};

struct TutorialCrafting : CraftStep {
  Routine<> Teach() override {
    letTouch({&entity()});
    co_await say();
    co_await guide([this] { return next(); });
  }

  Sign next() const {
    const auto* crafting = openMenu<MenuConstructorScript>();
    if (!crafting) return structureSign();
    // The pearls are for later.
    if (const QueueSlotScript* forSale = crafting->queue->LockedQueueSlot())
      forSale->purchaseButton->setUsable(false, Change::atOnce);
    const QueueSlotScript* slot = crafting->queue->NextOpenQueueSlot();
    for (const BladeEntryRecipe* entry : crafting->recipeList->object().allInChildren<BladeEntryRecipe>()) {
      if (slot && entry->recipeStatic == recipe()) return {&entry->objectSprite->object(), &slot->object()};
    }
    return {};
  }
};

// It is only a moment: whoever has looked at something else meanwhile will not see it.
struct TutorialCraftWait : TutorialBase {
  bool IsDone() const override { return finishedIn(entity()) == queuedIn(entity()); }
  Routine<> Teach() override {
    locks().closeMenus();
    co_await lookAt(viewOf(entity()));
    co_await say();
    co_await forever();
  }
};

struct TutorialCraftEnd : CraftStep {
  bool IsDone() const override { return queuedIn(entity()) == 0; }
  Routine<> Teach() override {
    locks().closeMenus();
    letTouch({&entity()});
    co_await lookAt(viewOf(entity()));
    co_await say();
    co_await guide([this] { return structureSign(); });
  }
};

}  // namespace

void addCraftingSteps(TutorialSteps& steps) {
  steps.add<TutorialCraftIntro, TutorialCrafting, TutorialCraftWait, TutorialCraftEnd>();
}

}  // namespace quav
