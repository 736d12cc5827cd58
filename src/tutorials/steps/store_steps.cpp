// Something from the shop comes to the island.

#include "client/game_server_state.h"
#include "commands/entities/buying_entities.h"
#include "engine/ui/button.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/grid.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"
#include "ui/entries/category_tab.h"

namespace quav {
namespace {

constexpr const char* shopButton = "ContextButton_Shop";

// Buys one more of a thing, unless it cannot be had.
struct StoreStep : TutorialBase {
  void Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks) override {
    TutorialBase::Init(data, menu, locks);
    owned_ = placed(entity()).size();
  }
  bool IsDone() const override { return placed(entity()).size() > owned_ || !canBuy(); }
  // Where it will stand is still to be decided.
  bool canBuy() const {
    GameServerState& game = GameServerState::Instance();
    const auto code = game.commandValidate(
        *game.command<GameEntityBuy>(entity().getDatabaseID(), coreIslandId(), 0, -1, -1, false));
    return code == ValidationCode::SUCCESS || code == ValidationCode::INVALID_LOCATION;
  }

 private:
  std::size_t owned_ = 0;
};

struct TutorialStoreIntro : StoreStep {
  bool IsDone() const override { return StoreStep::IsDone() || isPlacing() || openMenu<BladeMenuScript>(); }
  Routine<> Teach() override {
    locks().closeMenus();
    locks().allowButtons({shopButton});
    co_await say();
    co_await guide([] { return Sign{contextButton(shopButton)}; });
  }
};

// From its row to where it stands, beside who likes it when the tutorial names somebody.
struct TutorialStore : StoreStep {
  Routine<> Teach() override { return buy(data().isLow); }

  Routine<> buy(bool isBannerLow) {
    locks().allowPlacing();
    locks().allowButtons({shopButton, "ContextButton_Confirm"});
    co_await menu().OpenBannerWindow(data().banner, isBannerLow);
    co_await guide([this] { return next(); });
  }

  // Each time the shop opens: it would cover the place on a narrow screen, and some have gone to look at the
  // sea, where nothing can be put.
  void showBeside(BladeMenuScript& shop, const Component& place) {
    if (shownBeside_.get() == &shop) return;
    shownBeside_ = shop;
    if (CameraScroller* camera = CameraScroller::main(place.scene()))
      camera->FocusOn(place.object(), Vec2(-1.5f, 0), 0.5f, 1);
  }

  Sign next() {
    if (isPlacing()) return confirmPlace();
    auto* shop = openMenu<BladeMenuScript>();
    if (!shop) return {contextButton(shopButton)};
    const Component* place = GameStateManager::Instance().grid.get();
    if (data().entities.size() > 1) place = viewOf(entity(1));
    if (place) showBeside(*shop, *place);
    offerOnlyThis(*shop);
    for (const Ref<CategoryTab>& tab : {shop->monsterTab, shop->structureTab, shop->decorationTab}) {
      const bool isRight = tab->entityType == entity().getType();
      if (isRight && shop->ActiveCategory() != tab->entityType)
        return {&tab->object(), nullptr, NotificationDirection::below};
    }
    const BladeEntryGameEntity* entry = shop->FindEntry(entity().getDatabaseID());
    if (!entry || !place) return {};
    return {&entry->objectSprite->object(), &place->object()};
  }

  // The coins would not be enough for everything.
  void offerOnlyThis(const BladeMenuScript& shop) const {
    for (BladeEntryGameEntity* entry : shop.entries()) {
      if (entry->entityStatic == &entity()) continue;
      entry->SetLocked(true);
      entry->showInfo = false;
    }
  }

 private:
  Ref<BladeMenuScript> shownBeside_;
};

struct TutorialStoreMonsterIntro : TutorialStoreIntro {};
struct TutorialStoreStructureIntro : TutorialStoreIntro {};
struct TutorialStoreStructure : TutorialStore {};

// It is over once the newcomer can be seen.
struct TutorialStoreMonster : TutorialStore {
  Routine<> Teach() override {
    lookAtWhoeverIsPlaced();
    return TutorialStore::Teach();
  }
  bool IsDone() const override {
    if (!TutorialStore::IsDone()) return false;
    const std::vector<WorldEntityPtr> monsters = placed(entity());
    const Grid* grid = GameStateManager::Instance().grid.get();
    return !grid || std::ranges::all_of(monsters, [grid](const WorldEntityPtr& monster) {
      const UIGameEntity* view = grid->view(monster->instanceId);
      return view && view->AnimationsLoaded;
    });
  }
};

// The way there leads out of the goals.
struct TutorialToDoListMasher : TutorialStore {
  Routine<> Teach() override {
    co_await say();
    co_await guide([]() -> std::optional<Sign> {
      auto* goals = openMenu<GoalMenuScript>();
      if (!goals) return std::nullopt;
      goals->LockAchievements();
      return Sign{&goals->object().getInChildren<MenuColliderPopper>()->object(), nullptr,
                  NotificationDirection::below};
    });
    locks().closeMenus();  // "Show me" has selected something, which hides the shop
    co_await buy(false);   // a low banner would hide the shop's button
  }
};

}  // namespace

void addStoreSteps(TutorialSteps& steps) {
  steps.add<TutorialStoreIntro, TutorialStore, TutorialToDoListMasher>();
  steps.add<TutorialStoreMonsterIntro, TutorialStoreMonster, TutorialStoreStructureIntro,
            TutorialStoreStructure>();
}

}  // namespace quav
