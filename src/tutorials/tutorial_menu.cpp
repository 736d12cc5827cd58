#include "tutorials/tutorial_menu.h"

#include "engine/text/label.h"
#include "engine/text/typewriter.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/widget.h"
#include "foundation/input/input_manager.h"
#include "localization/vyk_localization.h"

namespace quav {

void TutorialMenu::describe(TypeBuilder<TutorialMenu>& type) {
  type.base<Component>();
  type.needs<&TutorialMenu::bannerWindow_, &TutorialMenu::popupWindow_, &TutorialMenu::banner_,
             &TutorialMenu::popup_, &TutorialMenu::typewriter_, &TutorialMenu::bannerNextButton_,
             &TutorialMenu::popupNextButton_>();
}

void TutorialMenu::OnCreated() {
  for (const Ref<TweenScale>& window : {bannerWindow_, popupWindow_}) {
    window->resetToStart();
    window->object().setActive(false);
  }
}

void TutorialMenu::OnFrame() {
  if (InputManager::IsNewTouchDown(0) && typewriter_->isTyping()) typewriter_->finishNow();
}

Routine<> TutorialMenu::slide(Ref<TweenScale> window, bool open) {
  if (!open && !window->object().activeSelf()) co_return;
  window->object().setActive(true);
  window->play(open);
  co_await until([window] { return !window || !window->enabled(); });
  // Somebody may have opened it again.
  if (window && !open && window->factor() == 0) window->object().setActive(false);
}

Routine<> TutorialMenu::press(Ref<Button> button) {
  const auto isPressed = std::make_shared<bool>(false);
  button->clicked.subscribe(button.get(), [isPressed] { *isPressed = true; });
  co_await until([isPressed] { return *isPressed; });
  button->clicked.unsubscribeAll(button.get());
}

Routine<> TutorialMenu::OpenBannerWindow(std::string text, bool isLow) {
  bannerNextButton_->object().setActive(false);
  banner_->setText(VykLocalization::getString(text));
  bannerWindow_->object().setActive(true);
  bannerWindow_->object().require<Widget>().anchors().top.relative = isLow ? 0 : 1;
  SceneObject& frame = *bannerWindow_->object().child("Frame");
  const Vec3 place = frame.transform().position();
  frame.transform().setPosition({place.x, isLow ? 92 : -124, 0});
  typewriter_->restart();
  co_await slide(bannerWindow_, true);
}

Routine<> TutorialMenu::CloseBannerWindow() { return slide(bannerWindow_, false); }

Routine<> TutorialMenu::Next() {
  co_await until([this] { return !typewriter_->isTyping(); });
  bannerNextButton_->object().setActive(true);
  co_await press(bannerNextButton_);
  co_await CloseBannerWindow();
}

Routine<> TutorialMenu::Popup(std::string text) {
  popup_->setText(VykLocalization::getString(text));
  co_await slide(popupWindow_, true);
  co_await press(popupNextButton_);
  co_await slide(popupWindow_, false);
}

void TutorialMenu::closeAll() {
  startRoutine(slide(bannerWindow_, false));
  startRoutine(slide(popupWindow_, false));
}

}  // namespace quav
