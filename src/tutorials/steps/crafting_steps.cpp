// Something grows, and is gathered.

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/engine.h"
#include "engine/ui/button.h"
#include "island/entities/ui_game_entity.h"
#include "menus/crafting/blade_entry_recipe.h"
#include "menus/crafting/constructor_queue_script.h"
#include "menus/crafting/menu_constructor_script.h"
#include "menus/crafting/recipe_list_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/recipes.h"
#include "tutorials/tutorial_steps.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {
namespace {

// Its menu stays open, and the pearls are for later.
void keepOpen(TutorialLocks& locks, MenuConstructorScript& crafting) {
  if (!crafting.allowPop) return;
  locks.keepOpen(crafting);
  if (const QueueSlotScript* forSale = crafting.queue->LockedQueueSlot())
    forSale->purchaseButton->setUsable(false, Change::atOnce);
}

// The first entity is the structure, the second what comes out of it.
struct CraftStep : TutorialBase {
  // Something grows already, or nothing can be begun.
  bool IsDone() const override {
    if (queuedIn(entity()) > 0) return true;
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
};

struct TutorialCraftIntro : CraftStep {
  Routine<> Teach() override {
    co_await leadTo(entity());
    co_await opened<MenuConstructorScript>();
  }
};

struct TutorialCrafting : CraftStep {
  Routine<> Teach() override {
    const Ref<MenuConstructorScript> crafting = openMenu<MenuConstructorScript>();
    if (!crafting) co_return goBack();
    keepOpen(locks(), *crafting);
    co_await say();
    co_await guide([=, this] { return crafting ? std::optional(next(*crafting)) : std::nullopt; });
    goBack();
  }

  Sign next(const MenuConstructorScript& crafting) const {
    UIGameEntity* structure = viewOf(entity());
    for (const BladeEntryRecipe* entry : crafting.recipeList->object().allInChildren<BladeEntryRecipe>()) {
      if (structure && entry->recipeStatic == recipe())
        return {&entry->objectSprite->object(), &structure->object()};
    }
    return {};
  }
};

// The player watches it grow. Who has left meanwhile can look around, and open the menu again.
struct WaitStep : TutorialBase {
  // `isOver` is asked with the seconds since the banner stands there.
  Routine<> watch(std::function<bool(double)> isOver) {
    const auto stay = [this] {
      auto* crafting = openMenu<MenuConstructorScript>();
      crafting ? keepOpen(locks(), *crafting) : locks().allowLookingAround();
    };
    letTouch({&entity()});
    stay();
    co_await say();
    const double begin = menu().engine().time();
    co_await until([=, this] {
      stay();
      return isOver(menu().engine().time() - begin);
    });
  }
};

struct TutorialCraftWait : WaitStep {
  bool IsDone() const override { return finishedIn(entity()) > 0 || queuedIn(entity()) == 0; }
  Routine<> Teach() override {
    return watch([](double time) { return time >= 7; });
  }
};

// Nothing is gathered before the player goes on.
struct TutorialCraftWaitEnd : WaitStep {
  bool IsDone() const override { return queuedIn(entity()) == 0; }
  Routine<> Teach() override {
    co_await watch([this](double) { return finishedIn(entity()) > 0; });
    co_await menu().Next();
    locks().closeMenus();
  }
};

// The first entity is what grew, the second where it did.
struct TutorialCraftEnd : TutorialBase {
  void Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks) override {
    TutorialBase::Init(data, menu, locks);
    ownedBefore_ = owned();
  }
  bool IsDone() const override { return owned() != ownedBefore_ || queuedIn(entity(1)) == 0; }
  Routine<> Teach() override {
    co_await leadTo(entity(1));
    co_await forever();
  }

 private:
  std::int64_t owned() const {
    return GameServerState::Instance().activePlayer->inventory.count(entity().getDatabaseID());
  }
  std::int64_t ownedBefore_ = 0;
};

}  // namespace

void addCraftingSteps(TutorialSteps& steps) {
  steps.add<TutorialCraftIntro, TutorialCrafting>();
  steps.add<TutorialCraftWait, TutorialCraftWaitEnd, TutorialCraftEnd>();
}

}  // namespace quav
