#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace quav {

class ConfirmationScript;

// A component that wants the device's back key while it is open, selected or on.
class IAndroidBackHandleable {
 public:
  virtual ~IAndroidBackHandleable() = default;
  virtual void AndroidBackPressed() = 0;
  virtual bool CanHandlePress() const { return true; }  // otherwise the key does nothing
};

// Menus, views and buttons only register while this is so: a tutorial cannot be left by the back key.
bool backKeyIsFree();

// Gives the back key to whoever registered last. When nobody is left, it asks whether to quit, or to return
// home from a friend's island.
class AndroidInputRouter : public Component {
 public:
  static void describe(TypeBuilder<AndroidInputRouter>& type) { type.base<Component>(); }

  static AndroidInputRouter& Instance();  // found in the scene, or made

  // Who is registered already keeps its place.
  void Register(IAndroidBackHandleable& handler);
  // Only the last one leaves; others stay, and are forgotten once they are gone.
  void Unregister(const IAndroidBackHandleable& handler);
  // For a handler that stayed behind and has nothing left to do: the key is for the next one.
  void PassOn(const IAndroidBackHandleable& handler);

  void PromptToQuit();
  void PromptToReturnHome();

  void OnFrame() override;

 private:
  struct Handler {
    Ref<Component> owner;
    IAndroidBackHandleable* handler;
  };
  void dropDead();
  void press();

  std::vector<Handler> registeredComponents_;
  Ref<ConfirmationScript> activeConfirmation_;
  bool isWriting_ = false;  // the key only ends that, as it puts away a phone's keyboard
};

}  // namespace quav
