// Welcome, plain words, and farewell.

#include "commands/account/profile.h"
#include "island/camera_scroller.h"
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

// The monsters that it names sleep until each of them is tapped, which the first one is in this step.
struct WakingStep : TutorialBase {
  static constexpr int bars = 2;

  void letSleep() {
    for (std::size_t i = 0; i < data().entities.size(); ++i) {
      if (auto* sleeper = dynamic_cast<UIMonster*>(viewOf(entity(i)))) naps_.push_back(sleeper->takeNap());
    }
  }

  // Gives what the monster sings with.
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
    co_return singer;
  }

 private:
  std::vector<std::shared_ptr<const void>> naps_;
};

// The promise of the game comes first: one sings alone. Whoever knows it can have the island at once.
struct TutorialIntro : WakingStep {
  Routine<> Teach() override {
    letSleep();
    if (co_await menu().Popup(data().popup, true)) {
      const Ref<MidiTrackInstance> singer = co_await wakeFirst();
      co_await menu().CloseBannerWindow();
      if (singer) co_await seconds(singer->singAlone(bars));
      co_return;
    }
    act<ServerTutorialComplete>({.showsError = false});
    TutorialPort::current().LaunchTutorial();  // which finds nothing left to learn
  }
};

// And then another one joins in.
struct TutorialJoiningIn : WakingStep {
  Routine<> Teach() override {
    letSleep();
    co_await wakeFirst();
    co_await menu().CloseBannerWindow();
    co_await seconds(listening);
  }
  static constexpr double listening = 5;
};

struct TutorialPlainBanner : TutorialBase {
  Routine<> Teach() override { return sayAndWait(); }
};

struct TutorialPlainPopup : TutorialBase {
  Routine<> Teach() override { return tell(); }
};

// Newcomers know the game now, and see the whole of their island again.
struct TutorialEnd : TutorialBase {
  Routine<> Teach() override {
    CameraScroller* camera = CameraScroller::main(menu().scene());
    if (camera) camera->FocusOnDefault(fromAfar);
    menu().UpdatePopUpButtonText("OK");
    co_await tell();
    NewsflashManager::Instance()->LoadNewsflash();
    MetricsPort::current().LogEvent("tutorial_complete", {});
  }
  static constexpr float fromAfar = 0.8f;
};

}  // namespace

void addIntroSteps(TutorialSteps& steps) {
  steps.add<TutorialIntro, TutorialJoiningIn, TutorialPlainBanner, TutorialPlainPopup, TutorialEnd>();
}

}  // namespace quav
