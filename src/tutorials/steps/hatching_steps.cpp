// An egg is hurried, and whoever hatches finds a place.

#include "engine/ui/button.h"
#include "island/entities/ui_game_entity.h"
#include "island/popups/hatch_monster_menu_script.h"
#include "island/popups/speedup_confirmation_script.h"
#include "menus/hatching/blade_entry_crafting.h"
#include "menus/hatching/hatchery_menu_script.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

// Its entity is the hatchery. A tap on an egg hurries it, and opens it when it is ready.
struct EggStep : TutorialBase {
  Routine<> Teach() override {
    letTouch({&entity()});
    if (!openMenu<HatcheryMenuScript>()) {
      locks().closeMenus();
      co_await lookAt(viewOf(entity()));
    }
    co_await say();
    co_await guide([this] { return next(); });
  }

  Sign next() const {
    if (const auto* question = openMenu<SpeedupConfirmationScript>())
      return {question->object().child("Use diamonds"), nullptr, NotificationDirection::below};
    const auto* eggs = openMenu<HatcheryMenuScript>();
    if (eggs && !eggs->entries.empty())
      return {&eggs->entries.begin()->second->object(), nullptr, NotificationDirection::right};
    const UIGameEntity* hatchery = viewOf(entity());
    return {hatchery ? &hatchery->object() : nullptr};
  }
};

struct TutorialHatcherySpeedUpIntro : EggStep {
  bool IsDone() const override { return queuedIn(entity()) == 0 || finishedIn(entity()) > 0; }
};

struct TutorialHatcherySpeedUp : EggStep {
  bool IsDone() const override {
    return queuedIn(entity()) == 0 || isPlacing() || openMenu<HatchMonsterMenuScript>();
  }
};

struct TutorialHatcherySpeedUpEnd : TutorialBase {
  bool IsDone() const override { return queuedIn(entity()) == 0; }
  Routine<> Teach() override {
    if (auto* newcomer = openMenu<HatchMonsterMenuScript>()) {
      for (const Ref<Button>& button : {newcomer->shareButton, newcomer->sellButton})
        button->setUsable(false, Change::atOnce);
      pointAt(newcomer->placeButton->object(), NotificationDirection::right);  // their name stands above
      co_await until([] { return !openMenu<HatchMonsterMenuScript>(); });
      removeSigns();
      co_await seconds(0.5);  // until they are in the player's hand
    }
    locks().allowPlacing();
    locks().allowButtons({"ContextButton_Confirm"});
    if (isPlacing()) co_await say();
    co_await guide([] { return isPlacing() ? std::optional(confirmPlace()) : std::nullopt; });
    goBack();
  }
};

}  // namespace

void addHatchingSteps(TutorialSteps& steps) {
  steps.add<TutorialHatcherySpeedUpIntro, TutorialHatcherySpeedUp, TutorialHatcherySpeedUpEnd>();
}

}  // namespace quav
