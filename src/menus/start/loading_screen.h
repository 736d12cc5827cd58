#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "foundation/content/object_ref.h"
#include "island/smooth_damp.h"

namespace quav {

class AudioClip;
class AudioSource;
class Label;
class LoadingScreenTips;

// What the player sees until the first island is there: a tip and music, and who to say they are when they
// ask for help.
class LoadingScreen : public Component {
 public:
  static void describe(TypeBuilder<LoadingScreen>& type);

  Routine<> LoadTip();
  void ShowAccountInfoButton();  // in place of the one that cancels the login
  void ShowCancelLoginButton();  // in place of the one for the account
  void DisplayLastAccountInfo();
  void CancelLogin();
  Routine<> DoTransitionOut();  // fades away with its music, when nothing covers the screen first

  void OnStarted() override;
  void OnFrame() override;

 private:
  std::shared_ptr<AudioClip> Music_;
  ObjectRef<LoadingScreenTips> loadingTips_;
  Ref<Label> loadingTipLabel_, supportIdLabel_;
  Ref<SceneObject> accountInfoButton_, cancelLoginButton_;
  Ref<AudioSource> source_;
  std::shared_ptr<const void> hurry_;
  Damped<float> volume_;
  bool isLeaving_ = false;
};

// A bar that fills again and again, while nobody knows how long it takes.
class LoadingScreenLoadbar : public Component {
 public:
  static void describe(TypeBuilder<LoadingScreenLoadbar>& type) { type.base<Component>(); }
  void OnFrame() override;

 private:
  float filled_ = 0;
};

// Scales the picture on its object so that it covers the whole screen, whatever its form.
class LoadingScreenResizeRatioCorrect : public Component {
 public:
  static void describe(TypeBuilder<LoadingScreenResizeRatioCorrect>& type) { type.base<Component>(); }
  void OnFrame() override;
};

}  // namespace quav
