#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"
#include "ui/core/android_input_router.h"

namespace quav {

class Animator;
class AudioClip;
class ContextStatic;
class Label;

// The base of every menu and popup. The manager makes one from its template and shows it; whoever opened it
// then sets `target` and other inputs and calls `Init`. It leaves by `PopMenu`, plays its exit, and is
// destroyed:
//
//   if (auto* menu = UIManager::Instance()->PushMenu<HotelMenuScript>("menu_hotel")) menu->Init(hotel);
//
// docs/menus.md shows how to make one.
class MenuScript : public Component, public IAndroidBackHandleable {
 public:
  // What a two-finger zoom of the island does while this is the top menu.
  enum class ZoomBehaviour { Block, PopMenu, Passthrough };

  static void describe(TypeBuilder<MenuScript>& type);

  static constexpr float OFFSCREEN_OFFSET = -1, ONSCREEN_OFFSET = 0;
  static constexpr float TRANSITION_TIME = 0.5f;  // seconds

  // --- for the opener
  Ref<SceneObject> target;  // the view on the island that the menu is about, perhaps none
  // Brings the camera to the target, the menu's context onto the context bar, and the menu itself into view.
  virtual void Init();
  bool allowPop = true;  // otherwise nothing closes it
  // Runs when it closes; with `overrideCB` in place of all before.
  void SetOnCloseCallback(std::function<void()> callback, bool overrideCB = false);

  Event<> PopEvent;                // it begins to close
  Event<SceneObject&> ReadyToPop;  // its exit is over

  // --- closing
  // Does nothing while it is closing already.
  void PopMenu();
  // Has the manager close it, for buttons: the close button, and whatever is done with the menu.
  virtual void CloseMenu();
  virtual void BackButtonPressed() { CloseMenu(); }
  bool isClosing() const { return closing_; }
  void AndroidBackPressed() override;
  // The exit animation of a template calls this at its end.
  virtual void TransitionComplete() { ReadyToPop(object()); }

  // --- for derived classes; those that override one call it too
  // The manager calls it when the menu appears, and the first frame does so again.
  virtual void Show() {}
  virtual void Hide() {}
  void OnCreated() override;
  void OnStarted() override;

  // --- size
  void ScaleToScreen();  // as large as fits into the manager's panel
  void AnchorToEdges();

  // --- from the template
  std::string title;               // a localization key, for the label "Title text"
  bool waitForTransition = false;  // without an animator, the derived class ends the exit
  Vec2 targetCameraOffset{0};
  float targetCameraZoom = 0;  // keeps the current one
  std::shared_ptr<ContextStatic> context;
  ZoomBehaviour zoomBehaviour = ZoomBehaviour::Block;
  std::shared_ptr<AudioClip> SoundOnEnter, SoundOnExit;
  bool sceneRequired = false;  // stays when all menus are closed

 protected:
  // The closing work. Only ever runs once.
  virtual void Pop();
  // Closes without PopEvent and sound, where a popup's button leads on to something else.
  void PopQuietly();
  // For questions, in each frame: closes when nobody waits for the answer any more, such as a menu below that
  // is gone with the player it was about.
  void stayWhile(bool isAwaited);

  // The island was tapped or dragged, or something selected there.
  virtual void cameraScroller_TouchPassed() {}

  Ref<Animator> animator;

 private:
  void cameraScroller_HandleZoom() { AndroidBackPressed(); }

  Ref<Label> titleText_;
  std::vector<std::function<void()>> onCloseCallback_;
  bool closing_ = false, wasAwaited_ = false;
};

constexpr auto enumNames(MenuScript::ZoomBehaviour) { return std::array{"Block", "PopMenu", "Passthrough"}; }

// Closes a menu when its object is clicked: the close button, the ground behind a popup. It is the nearest
// menu above unless the template names another.
class MenuColliderPopper : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<MenuColliderPopper>& type);
  void OnClicked(const PointerEvent&) override;

  Ref<MenuScript> pop;
};

}  // namespace quav
