// Welcome, plain words, and the way to the goals.

#include "commands/account/profile.h"
#include "tutorials/tutorial_steps.h"
#include "ui/actions/player_action.h"
#include "ui/core/menu_script.h"
#include "ui/hud/hud_script.h"

namespace quav {
namespace {

// Whoever knows the game already can have the island at once.
struct TutorialIntro : TutorialBase {
  Routine<> Teach() override {
    if (co_await menu().Popup(data().popup, true)) co_return;
    act<ServerTutorialComplete>({.showsError = false});
    UIManager::Instance()->hud->LaunchTutorial();  // which finds nothing left to learn
  }
};

struct TutorialPlainBanner : TutorialBase {
  Routine<> Teach() override { return sayAndWait(); }
};

// The player looks at their goals, and then has the whole island.
struct TutorialPostEnd : TutorialBase {
  Routine<> Teach() override {
    const auto manager = UIManager::Instance();
    locks().closeMenus();
    locks().allowFeature(HudFeature::goals);
    co_await say();
    pointAt(manager->hud->featureButton(HudFeature::goals), NotificationDirection::right);
    co_await until([manager] { return manager->ActiveMenus() > 0; });  // nothing else can be opened
    removeSigns();
    co_await menu().CloseBannerWindow();
    co_await until([manager] { return manager->ActiveMenus() == 0; });
  }
};

}  // namespace

void addIntroSteps(TutorialSteps& steps) { steps.add<TutorialIntro, TutorialPlainBanner, TutorialPostEnd>(); }

}  // namespace quav
