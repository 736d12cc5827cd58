// Welcome, plain words, and farewell.

#include "commands/account/profile.h"
#include "island/entities/ui_entity_touchable.h"
#include "island/entities/ui_monster.h"
#include "island/scene_object_selection.h"
#include "media/midi/midi_track_instance.h"
#include "menus/hud/hud_script.h"
#include "model/ports/metrics_port.h"
#include "services/ads/newsflash_manager.h"
#include "tutorials/tutorial_steps.h"
#include "ui/actions/player_action.h"
#include "ui/core/tutorial_port.h"

namespace quav {
namespace {

// The monsters that it names sleep until each of them is tapped.
struct SleepyStep : TutorialBase {
  void letSleep() {
    for (std::size_t i = 0; i < data().entities.size(); ++i) {
      if (auto* sleeper = dynamic_cast<UIMonster*>(viewOf(entity(i)))) naps_.push_back(sleeper->takeNap());
    }
  }

  // The first one. Gives what it sings with.
  Routine<Ref<MidiTrackInstance>> wakeFirst() {
    const Ref<UIGameEntity> sleeper = co_await findView(entity());
    letTouch({&entity()});
    struct : Tracked {
      bool isTapped = false;
    } finger;  // quick ones tap while words and camera are still on their way
    sleeper->grid->ObjectSelectionForwarding.subscribe(&finger, [&](const SceneObject* picked) {
      finger.isTapped = finger.isTapped || SceneObjectSelection::viewOf(picked) == sleeper.get();
    });
    co_await say();
    co_await lookAt(sleeper);
    pointAt(sleeper->object());
    co_await until([&] { return finger.isTapped; });
    removeSigns();
    letTouch({});
    if (!naps_.empty()) naps_.erase(naps_.begin());  // none while its picture was still loading
    if (auto* touchable = sleeper->object().getInChildren<UIEntityTouchable>()) touchable->Poke();
    const Ref<MidiTrackInstance> singer = sleeper->object().getInChildren<MidiTrackInstance>();
    co_await until([=] { return !singer || !sleeper || singer->IsMuted() == sleeper->isMuted(); });
    co_await menu().CloseBannerWindow();
    co_return singer;
  }

 private:
  std::vector<std::shared_ptr<const void>> naps_;
};

// A word of welcome, and a look at the island. Whoever knows it can have it at once.
struct TutorialIntro : SleepyStep {
  Routine<> Teach() override {
    letSleep();
    if (co_await menu().Popup(data().popup, true)) co_return showIsland(0.5f, 1.5f);
    act<ServerTutorialComplete>({.showsError = false});
    TutorialPort::current().LaunchTutorial();  // which finds nothing left to learn
  }
};

// The promise of the game comes first: one sings alone.
struct TutorialFirstVoice : SleepyStep {
  static constexpr int bars = 2;
  Routine<> Teach() override {
    letSleep();
    const Ref<MidiTrackInstance> singer = co_await wakeFirst();
    if (singer) co_await seconds(singer->singAlone(bars));
  }
};

// And then another one joins in.
struct TutorialJoiningIn : SleepyStep {
  static constexpr double listening = 5;
  Routine<> Teach() override {
    letSleep();
    co_await wakeFirst();
    co_await seconds(listening);
  }
};

struct TutorialPlainBanner : TutorialBase {
  Routine<> Teach() override { return sayAndWait(); }
};

struct TutorialPlainPopup : TutorialBase {
  Routine<> Teach() override { return tell(); }
};

// Those that are only words.
struct TutorialFeedingEnd : TutorialPlainBanner {};
struct TutorialCrystalEnd : TutorialPlainBanner {};
struct TutorialChromaticRiftFragmentIntro : TutorialPlainBanner {};
struct TutorialChromaticRiftEnd : TutorialPlainPopup {};
struct TutorialFavoriteMonster : TutorialPlainPopup {};

// Newcomers know the game now, and see the whole of their island again.
struct TutorialEnd : TutorialBase {
  Routine<> Teach() override {
    showIsland(0.8f);
    menu().UpdatePopUpButtonText("OK");
    co_await tell();
    NewsflashManager::Instance()->LoadNewsflash();
    MetricsPort::current().LogEvent("tutorial_complete", {});
  }
};

}  // namespace

void addIntroSteps(TutorialSteps& steps) {
  steps.add<TutorialIntro, TutorialFirstVoice, TutorialJoiningIn, TutorialEnd>();
  steps.add<TutorialPlainBanner, TutorialPlainPopup, TutorialFeedingEnd, TutorialCrystalEnd,
            TutorialChromaticRiftFragmentIntro, TutorialChromaticRiftEnd, TutorialFavoriteMonster>();
}

}  // namespace quav
