#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "model/player/entities/world_entity.h"
#include "model/rules/quests/tutorial_set.h"
#include "tutorials/tutorial_locks.h"
#include "tutorials/tutorial_menu.h"
#include "tutorials/tutorial_signs.h"
#include "ui/core/ui_manager.h"

namespace quav {

class EntityStatic;
class UIGameEntity;
class UIMonster;
class UIStructure;

// One step of a tutorial. It says what to show from top to bottom, and is over at the end of that:
//
//   Routine<> TutorialVaultIntro::Teach() {
//     co_await say();
//     const auto vault = co_await findView(entity());
//     co_await lookAt(vault);
//     letTouch({&entity()});
//     pointAt(vault->object());
//     co_await opened<VaultMenuScript>();
//   }
//
// Whatever the player shall do must be allowed; all else is locked. Arrows, hands, locks and the banner end
// with the step. docs/tutorials.md tells more.
class TutorialBase : public Tracked {
 public:
  virtual ~TutorialBase();

  virtual Routine<> Teach() = 0;
  // Asked in each frame, and before anything is shown: the player has done it, however they got there.
  virtual bool IsDone() const { return false; }
  // Asked just as often. Otherwise the tutorial ends, and comes back another time.
  virtual bool IsPossible() const { return true; }

  // --- for the launcher
  virtual void Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks);
  bool wantsBack() const { return wantsBack_; }
  void removeSigns();

 protected:
  // --- words
  const TutorialStatic& data() const { return *data_; }
  TutorialMenu& menu() const { return *menu_; }
  // Its banner, which stays there.
  using Others = TutorialMenu::Others;
  Routine<> say(Others others = Others::answer) {
    return menu().OpenBannerWindow(data().banner, data().isLow, others);
  }
  Routine<> sayAndWait();  // until the player goes on
  Routine<> tell();        // its popup, until it is read

  // --- what the player can do; see `TutorialLocks` for the rest
  TutorialLocks& locks() const { return *locks_; }
  void letTouch(std::vector<const EntityStatic*> things) { locks().allowTouching(things); }

  // --- signs. An arrow takes the place of those before it, unless they are to stay
  void pointAt(SceneObject& thing, NotificationDirection side = NotificationDirection::above,
               bool keepsOthers = false);
  void showDragging(SceneObject& from, SceneObject& to);
  // What to touch next, or to drag to a target. Without a thing there is something to wait for.
  struct Sign {
    SceneObject* thing = nullptr;
    SceneObject* target = nullptr;
    NotificationDirection side = NotificationDirection::above;
  };
  // Asked in each frame until there is none, so that nobody gets lost, whatever they touch.
  Routine<> guide(std::function<std::optional<Sign>()> next);

  // --- the island
  const EntityStatic& entity(std::size_t index = 0) const;  // that content gave to this step
  static std::vector<WorldEntityPtr> placed(const EntityStatic& thing);
  static bool isPlacing();     // something new is in the player's hand
  static Sign confirmPlace();  // where it stands; if there is no room, it moves a little
  static UIGameEntity* viewOf(const EntityStatic& thing);  // the first that is placed; none while it loads
  static Routine<Ref<UIGameEntity>> findView(const EntityStatic& thing);   // waits for it
  static Routine<> lookAt(Ref<UIGameEntity> view, float slowness = 1.3f);  // goes on when the camera is there
  // The camera stays if that can be seen. Who comes back may have left while they looked elsewhere.
  static void bringIntoSight(const UIGameEntity& view);
  void lookAtWhoeverIsPlaced();  // from now on, as soon as the player has found the place
  void showIsland(float zoom, float slowness = 1) const;  // from its middle
  // The player can do nothing but touch it. The words come before the camera goes there, or once it is there.
  enum class Words { first, last };
  Routine<> leadTo(const EntityStatic& thing, Words words = Words::first, float slowness = 1.3f);
  static int queuedIn(const EntityStatic& structure);    // what it works on, and what lies there finished
  static int finishedIn(const EntityStatic& structure);  // the latter alone

  static std::vector<UIMonster*> FindAllMonstersUI();
  static std::vector<UIStructure*> FindAllStructuresUI();
  static void ActivateMonster(const EntityStatic& kind, bool active);  // or it is neither seen nor heard
  // Buys one for the middle of the screen, if it has room there.
  static Routine<> SpawnEntity(const EntityStatic& thing);

  // --- menus
  static SceneObject* contextButton(std::string_view name);  // none while it cannot be pressed
  template <class Menu>
  static Menu* openMenu();  // none when it is not there, or on its way out
  template <class Menu>
  static Routine<Ref<Menu>> opened();  // waits for it

  static auto forever() {  // until `IsDone`
    return until([] { return false; });
  }
  // Begins the step before this one anew, when what this one builds upon is gone: co_return goBack();
  void goBack() { wantsBack_ = true; }

 private:
  SceneObject& addSign(std::string_view name);

  const TutorialStatic* data_ = nullptr;
  TutorialMenu* menu_ = nullptr;
  TutorialLocks* locks_ = nullptr;
  std::vector<Ref<SceneObject>> signs_;
  bool wantsBack_ = false;
};

template <class Menu>
Menu* TutorialBase::openMenu() {
  const auto manager = UIManager::Instance();
  Menu* menu = manager ? manager->FindActiveMenuOfType<Menu>() : nullptr;
  return menu && !menu->isClosing() ? menu : nullptr;
}

template <class Menu>
Routine<Ref<Menu>> TutorialBase::opened() {
  co_await until([] { return openMenu<Menu>() != nullptr; });
  co_return openMenu<Menu>();
}

}  // namespace quav
