// Welcome, plain words, and the way to the goals.

#include "tutorials/tutorial_steps.h"
#include "ui/core/menu_script.h"
#include "ui/hud/hud_script.h"

namespace quav {
namespace {

struct TutorialIntro : TutorialBase {
  Routine<> Teach() override { return tell(); }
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
