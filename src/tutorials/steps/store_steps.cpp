// Something from the shop comes to the island.

#include "client/game_server_state.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/grid.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"
#include "ui/entries/category_tab.h"

namespace quav {
namespace {

constexpr const char* shopButton = "ContextButton_Shop";

// Buys one more of a thing, unless the money is not enough.
struct StoreStep : TutorialBase {
  void Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks) override {
    TutorialBase::Init(data, menu, locks);
    owned_ = placed(entity()).size();
  }
  bool IsDone() const override {
    const PlayerState& player = *GameServerState::Instance().activePlayer;
    return placed(entity()).size() > owned_ ||
           !missingItems(player, buyCost(player, entity(), coreIslandId())).empty();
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
  Routine<> Teach() override {
    locks().allowPlacing();
    locks().allowButtons({shopButton, "ContextButton_Confirm"});
    if (data().entities.size() > 1) showBesideShop(viewOf(entity(1)));
    co_await say();
    co_await guide([this] { return next(); });
  }

  // On a narrow screen the shop would cover whom the thing is for.
  static void showBesideShop(const UIGameEntity* view) {
    CameraScroller* camera = view ? CameraScroller::main(view->scene()) : nullptr;
    if (camera) camera->FocusOn(view->object(), Vec2(-1.5f, 0), 0.5f, 1);
  }

  Sign next() const {
    if (isPlacing()) return confirmPlace();
    auto* shop = openMenu<BladeMenuScript>();
    if (!shop) return {contextButton(shopButton)};
    offerOnlyThis(*shop);
    for (const Ref<CategoryTab>& tab : {shop->monsterTab, shop->structureTab, shop->decorationTab}) {
      const bool isRight = tab->entityType == entity().getType();
      if (isRight && shop->ActiveCategory() != tab->entityType)
        return {&tab->object(), nullptr, NotificationDirection::below};
    }
    const BladeEntryGameEntity* entry = shop->FindEntry(entity().getDatabaseID());
    const Component* place = GameStateManager::Instance().grid.get();
    if (data().entities.size() > 1) place = viewOf(entity(1));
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
};

}  // namespace

void addStoreSteps(TutorialSteps& steps) { steps.add<TutorialStoreIntro, TutorialStore>(); }

}  // namespace quav
