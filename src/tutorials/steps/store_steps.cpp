// Something from the shop comes to the island.

#include "client/game_server_state.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/draggable_to_grid.h"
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

// The thing to buy is one that nobody has from the start.
struct StoreStep : TutorialBase {
  bool IsDone() const override {
    const PlayerState& player = *GameServerState::Instance().activePlayer;
    return !placed(entity()).empty() ||
           !missingItems(player, buyCost(player, entity(), coreIslandId())).empty();
  }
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

// From its row to where it stands, best beside who likes it.
struct TutorialStore : StoreStep {
  Routine<> Teach() override {
    locks().allowPlacing();
    locks().allowButtons({shopButton, "ContextButton_Confirm"});
    co_await say();
    co_await guide([this] { return next(); });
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
    const UIGameEntity* friendOfIt = viewOf(entity(1));
    if (!entry || !friendOfIt) return {};
    return {&entry->objectSprite->object(), &friendOfIt->object()};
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
