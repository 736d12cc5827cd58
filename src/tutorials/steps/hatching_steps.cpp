// An egg is hurried in the nest and in the hatchery, and whoever hatches finds a place.

#include "engine/ui/button.h"
#include "island/entities/ui_game_entity.h"
#include "island/popups/hatch_monster_menu_script.h"
#include "island/popups/speedup_confirmation_script.h"
#include "menus/hatching/blade_entry_crafting.h"
#include "menus/hatching/hatchery_menu_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

// --- hurrying

// It is over when the egg is ready, whoever was faster.
struct SpeedUpStep : TutorialBase {
  virtual const EntityStatic& place() const = 0;
  bool IsDone() const override { return queuedIn(place()) == 0 || finishedIn(place()) > 0; }

  // The player may change their mind as often as they like: in the end the egg comes by itself.
  Routine<> hurry() {
    constexpr const char* button = "ContextButton_SpeedUp";
    const Ref<UIGameEntity> view = viewOf(place());
    locks().allowButtons({button});
    co_await guide([view]() -> std::optional<Sign> {
      if (const auto* question = openMenu<SpeedupConfirmationScript>())
        return Sign{question->object().child("Use diamonds"), nullptr, NotificationDirection::below};
      return view && view->IsSelected() ? std::optional(Sign{contextButton(button)}) : std::nullopt;
    });
    goBack();
  }
};
struct NestStep : SpeedUpStep {
  const EntityStatic& place() const override { return *tuning().breedingGround; }
  // As `leadTo`, but the camera stays where it sees the nest.
  Routine<> pointOut() {
    locks().closeMenus();
    const Ref<UIGameEntity> view = co_await findView(place());
    bringIntoSight(*view);
    co_await say();
    letTouch({&place()});
    pointAt(view->object());
  }
};
// Its entity is the hatchery.
struct HatcheryStep : SpeedUpStep {
  const EntityStatic& place() const override { return entity(); }
};

struct TutorialBreedingSpeedUpIntro : NestStep {
  Routine<> Teach() override {
    co_await pointOut();
    co_await until([view = Ref(viewOf(place()))] { return view && view->IsSelected(); });
  }
};

struct TutorialBreedingSpeedUp : NestStep {
  Routine<> Teach() override { return hurry(); }
};

// The egg comes into the hatchery.
struct TutorialBreedingSpeedUpEnd : NestStep {
  bool IsDone() const override { return queuedIn(place()) == 0 || queuedIn(*tuning().hatchery) > 0; }
  Routine<> Teach() override {
    co_await pointOut();
    co_await forever();
  }
};

struct TutorialHatcherySpeedUpIntro : HatcheryStep {
  Routine<> Teach() override {
    co_await leadTo(place(), Words::first, 1);
    co_await until([view = Ref(viewOf(place()))] { return view && view->IsSelected(); });
  }
};

struct TutorialHatcherySpeedUp : HatcheryStep {
  Routine<> Teach() override { return hurry(); }
};

// --- hatching

// Whoever closes the popup or puts the newcomer away begins again.
struct TutorialHatcherySpeedUpEnd : HatcheryStep {
  bool IsDone() const override { return queuedIn(place()) == 0; }
  Routine<> Teach() override {
    lookAtWhoeverIsPlaced();
    for (;;) {
      letTouch({&place()});
      locks().allowButtons({});
      co_await say();
      if (!openMenu<HatcheryMenuScript>()) co_await lookAt(viewOf(place()));
      co_await guide([this]() -> std::optional<Sign> {
        if (isPlacing() || openMenu<HatchMonsterMenuScript>()) return std::nullopt;
        return eggSign();
      });
      co_await menu().CloseBannerWindow();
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
      co_await guide([] { return isPlacing() ? std::optional(confirmPlace()) : std::nullopt; });
    }
  }

  Sign eggSign() const {
    const auto* eggs = openMenu<HatcheryMenuScript>();
    if (eggs && !eggs->entries.empty())
      return {&eggs->entries.begin()->second->object(), nullptr, NotificationDirection::right};
    const UIGameEntity* view = viewOf(place());
    return {view ? &view->object() : nullptr};
  }
};

}  // namespace

void addHatchingSteps(TutorialSteps& steps) {
  steps.add<TutorialBreedingSpeedUpIntro, TutorialBreedingSpeedUp, TutorialBreedingSpeedUpEnd,
            TutorialHatcherySpeedUpIntro, TutorialHatcherySpeedUp, TutorialHatcherySpeedUpEnd>();
}

}  // namespace quav
