// The rift changes the colour of monsters, and shards help it to choose.

#include "engine/ui/layout/layout.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "menus/rift/chromatic_rift_menu_script.h"
#include "model/catalogue/player_state_static.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "tutorials/tutorial_steps.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {
namespace {

const EntityStatic& rift() { return *tuning().rift; }

struct TutorialChromaticRiftIntro : TutorialBase {
  Routine<> Teach() override {
    co_await tell();
    showIsland(0.5f, 1.5f);
  }
};

// Leads to the rift, if it does not close meanwhile.
struct TutorialChromaticRiftSelect : TutorialBase {
  bool IsPossible() const override {
    return Schedules::Instance()->IsAnyRiftOpenOnIsland(coreIslandId()) && queuedIn(rift()) == 0;
  }
  Routine<> Teach() override {
    co_await leadTo(rift(), Words::last);
    co_await opened<ChromaticRiftMenuScript>();
  }
};

struct RiftListStep : TutorialBase {
  Routine<> tellAbout(Ref<Layout> ChromaticRiftMenuScript::* list, NotificationDirection side) {
    auto* menu = openMenu<ChromaticRiftMenuScript>();
    if (!menu) co_return goBack();
    locks().keepOpen(*menu);
    co_await say(Others::wait);
    const auto& entries = (menu->*list)->object().children();
    if (!entries.empty()) pointAt(*entries.front(), side);
    co_await this->menu().Next();
  }
};

// For whom it is open.
struct TutorialChromaticRiftMonsters : RiftListStep {
  Routine<> Teach() override {
    return tellAbout(&ChromaticRiftMenuScript::scheduleMonsterGrid, NotificationDirection::left);
  }
};

// Who of them lives here. Whether somebody goes is up to the player: the island is theirs again, and the
// camera steps back from the rift.
struct TutorialChromaticRiftMonstersOwned : RiftListStep {
  Routine<> Teach() override {
    co_await tellAbout(&ChromaticRiftMenuScript::monsterGrid, NotificationDirection::right);
    locks().closeMenus();
    CameraScroller* camera = CameraScroller::main(menu().scene());
    const UIGameEntity* view = viewOf(rift());
    if (camera && view) camera->FocusOn(view->object(), Vec2(0), 1, 1);
  }
};

// While a monster stands in the rift. The player may as well take it out or send it off.
struct TutorialChromaticRiftFragment : TutorialBase {
  using State = ChromaticRiftMenuScript::ViewState;
  bool IsPossible() const override {
    const auto* menu = openMenu<ChromaticRiftMenuScript>();
    return menu && menu->CurrentState() != State::AllHidden;
  }
  Routine<> Teach() override {
    const Ref<ChromaticRiftMenuScript> menu = openMenu<ChromaticRiftMenuScript>();
    letTouch({});
    co_await say();
    pointAt(menu->selectedFragment->object(), NotificationDirection::left);
    co_await until([menu] { return menu && menu->CurrentState() == State::FragmentSelection; });
  }
};

}  // namespace

void addRiftSteps(TutorialSteps& steps) {
  steps.add<TutorialChromaticRiftIntro, TutorialChromaticRiftSelect, TutorialChromaticRiftMonsters,
            TutorialChromaticRiftMonstersOwned, TutorialChromaticRiftFragment>();
}

}  // namespace quav
