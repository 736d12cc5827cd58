// A monster gets what it wishes for, and grows up.

#include "client/game_server_state.h"
#include "commands/orders/ordering.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "menus/monsters/monster_order_menu_script.h"
#include "model/catalogue/player_state_static.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"
#include "ui/entries/order_requirement_entry.h"

namespace quav {
namespace {

struct FeedingStep : TutorialBase {
  bool IsDone() const override {
    GameServerState& game = GameServerState::Instance();
    const auto monsters = placed(entity());
    return monsters.empty() || monsters.front()->getLevel() >= tuning().minBreedLevel ||
           !game.isValidCommand(*game.command<GameOrderComplete>(monsters.front()->instanceId), false);
  }
  const MonsterOrderMenuScript* wishes() const {
    const auto* menu = openMenu<MonsterOrderMenuScript>();
    const UIGameEntity* monster = viewOf(entity());
    return menu && monster && menu->target.get() == &monster->object() ? menu : nullptr;
  }
};

struct TutorialFeedingIntro : FeedingStep {
  bool IsDone() const override { return FeedingStep::IsDone() || wishes(); }
  Routine<> Teach() override {
    locks().closeMenus();
    const Ref<UIGameEntity> monster = co_await findView(entity());
    letTouch({&entity()});
    co_await say();
    showIsland(0.8f);
    pointAt(monster->object());
    co_await forever();
  }
};

struct TutorialFeeding : FeedingStep {
  Routine<> Teach() override {
    letTouch({&entity()});
    if (!wishes()) {
      locks().closeMenus();  // or what this one needs could go to whoever was fed before
      bringIntoSight(*co_await findView(entity()));
    }
    co_await say();
    co_await guide([this] { return next(); });
  }

  Sign next() const {
    const UIGameEntity* monster = viewOf(entity());
    const MonsterOrderMenuScript* menu = wishes();
    if (!monster) return {};
    if (!menu) return {&monster->object()};
    const auto* wish = menu->object().getInChildren<OrderRequirementEntry>();
    return wish ? Sign{&wish->itemSprite->object(), &monster->object()} : Sign{};
  }
};

}  // namespace

void addFeedingSteps(TutorialSteps& steps) { steps.add<TutorialFeedingIntro, TutorialFeeding>(); }

}  // namespace quav
