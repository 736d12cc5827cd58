// Welcome, plain words, and farewell.

#include "commands/account/profile.h"
#include "menus/hud/hud_script.h"
#include "tutorials/tutorial_steps.h"
#include "ui/actions/player_action.h"
#include "ui/core/tutorial_port.h"

namespace quav {
namespace {

// Whoever knows the game already can have the island at once.
struct TutorialIntro : TutorialBase {
  Routine<> Teach() override {
    if (co_await menu().Popup(data().popup, true)) co_return;
    act<ServerTutorialComplete>({.showsError = false});
    TutorialPort::current().LaunchTutorial();  // which finds nothing left to learn
  }
};

struct TutorialPlainBanner : TutorialBase {
  Routine<> Teach() override { return sayAndWait(); }
};

struct TutorialPlainPopup : TutorialBase {
  Routine<> Teach() override { return tell(); }
};

}  // namespace

void addIntroSteps(TutorialSteps& steps) {
  steps.add<TutorialIntro, TutorialPlainBanner, TutorialPlainPopup>();
}

}  // namespace quav
