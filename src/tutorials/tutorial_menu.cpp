#include "tutorials/tutorial_menu.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/typewriter.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/widget.h"
#include "foundation/input/input_manager.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

// Gives the one that is clicked first.
Routine<const Button*> clickOn(std::vector<Ref<Button>> buttons) {
  const auto clicked = std::make_shared<const Button*>(nullptr);
  for (const Ref<Button>& button : buttons) {
    button->clicked.subscribe(button.get(), [clicked, of = button.get()] { *clicked = of; });
  }
  co_await until([clicked] { return *clicked != nullptr; });
  for (const Ref<Button>& button : buttons) button->clicked.unsubscribeAll(button.get());
  co_return *clicked;
}

}  // namespace

void TutorialMenu::describe(TypeBuilder<TutorialMenu>& type) {
  type.base<Component>();
  type.needs<&TutorialMenu::bannerWindow_, &TutorialMenu::popupWindow_, &TutorialMenu::banner_,
             &TutorialMenu::popup_, &TutorialMenu::typewriter_, &TutorialMenu::shield_,
             &TutorialMenu::bannerNextButton_, &TutorialMenu::popupNextButton_, &TutorialMenu::skip_>();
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

Routine<> TutorialMenu::OpenBannerWindow(std::string text, bool isLow, Others others) {
  shield_->setActive(others == Others::wait);
  bannerNextButton_->object().setActive(false);
  banner_->setText("");
  bannerWindow_->object().setActive(true);
  bannerWindow_->object().require<Widget>().anchors().top.relative = isLow ? 0 : 1;
  SceneObject& frame = *bannerWindow_->object().child("Frame");
  const Vec3 place = frame.transform().position();
  frame.transform().setPosition({place.x, isLow ? 92 : -124, 0});
  co_await slide(bannerWindow_, true);
  banner_->setText(VykLocalization::getString(text));
  typewriter_->restart();
}

Routine<> TutorialMenu::BannerTextComplete() {
  co_await until([this] { return !typewriter_->isTyping(); });
  shield_->setActive(false);
}

Routine<> TutorialMenu::CloseBannerWindow() { return slide(bannerWindow_, false); }

Routine<> TutorialMenu::Next() {
  shield_->setActive(true);
  co_await until([this] { return !typewriter_->isTyping(); });
  bannerNextButton_->object().setActive(true);
  co_await clickOn({bannerNextButton_});
  shield_->setActive(false);
  co_await CloseBannerWindow();
}

Routine<bool> TutorialMenu::Popup(std::string text, bool canSkip) {
  popup_->setText(VykLocalization::getString(text));
  skip_->object().setActive(canSkip);
  startRoutine(slide(popupWindow_, true));  // some are quick
  const bool goesOn = co_await clickOn({popupNextButton_, skip_}) != skip_.get();
  co_await slide(popupWindow_, false);
  co_return goesOn;
}

void TutorialMenu::UpdatePopUpButtonText(std::string_view key) {
  popupNextButton_->object()
      .getInChildren<Label>(Inactive::include)
      ->setText(VykLocalization::getString(key));
}

void TutorialMenu::closeAll() {
  shield_->setActive(false);
  startRoutine(slide(bannerWindow_, false));
  startRoutine(slide(popupWindow_, false));
}

}  // namespace quav
