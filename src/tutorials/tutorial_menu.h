#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class Button;
class Label;
class TweenScale;
class Typewriter;

// The voice of a tutorial: a banner that says what to do while the player does it, and a popup that is read
// before anything else happens. A tap anywhere shows the whole of a text that is still being written.
class TutorialMenu : public Component {
 public:
  static void describe(TypeBuilder<TutorialMenu>& type);

  // Whether all else answers while a banner is there.
  enum class Others { wait, answer };
  // These go on when the window stands there, or is gone.
  Routine<> OpenBannerWindow(std::string text, bool isLow = false, Others others = Others::answer);
  Routine<> BannerTextComplete();  // all of it can be read, and all else answers again
  Routine<> CloseBannerWindow();
  // The player has read the banner and goes on, which closes it.
  Routine<> Next();
  // Shown, read and closed. Who may skip the rest can say so, which gives false.
  Routine<bool> Popup(std::string text, bool canSkip = false);
  void UpdatePopUpButtonText(std::string_view key);  // of the button that closes it

  void closeAll();

  void OnCreated() override;
  void OnFrame() override;

 private:
  static Routine<> slide(Ref<TweenScale> window, bool open);

  Ref<TweenScale> bannerWindow_, popupWindow_;
  Ref<Label> banner_, popup_;
  Ref<Typewriter> typewriter_;
  Ref<SceneObject> shield_;  // takes all touches while a banner is read
  Ref<Button> bannerNextButton_, popupNextButton_, skip_;
};

}  // namespace quav
