#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "ui/core/android_input_router.h"

namespace quav {

class Label;
class Sprite;
class SpriteWidget;

// Slides a part of the HUD off the screen and back.
class UIViewModeHelper : public Component {
 public:
  enum class SlideDirection { UP, DOWN, LEFT, RIGHT };

  static void describe(TypeBuilder<UIViewModeHelper>& type);

  void Toggle(bool shown);
  Event<bool> OnShow;

 private:
  Vec3 wayOut() const;

  SlideDirection direction_ = SlideDirection::UP;
};
constexpr auto enumNames(UIViewModeHelper::SlideDirection) {
  return std::array{"UP", "DOWN", "LEFT", "RIGHT"};
}

// Collects the coins of all monsters at once. It shows itself while there are some and nothing else is going
// on.
class PiggybankSticker : public Component {
 public:
  static void describe(TypeBuilder<PiggybankSticker>& type);

  void CollectAllCoins();
  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<Label> coinLabel_;
  Ref<UIViewModeHelper> helper_;
  bool isShown_ = true;
  std::int64_t total_ = 0;
  double nextCount_ = 0;  // when
};

// Clears the screen, so that nothing but the island is to be seen, and brings everything back.
class ViewModeButton : public Component, public IAndroidBackHandleable {
 public:
  static void describe(TypeBuilder<ViewModeButton>& type);

  void OnClick();
  void AndroidBackPressed() override;
  bool ViewModeEnabled() const { return viewModeEnabled_; }
  void OnViewModeChange(bool enabled);

 private:
  bool viewModeEnabled_ = false;
  std::shared_ptr<Sprite> viewModeOn_, viewModeOff_;
  Ref<SpriteWidget> icon_;
};

// Leads to the device's own account for games. Children have none.
class GooglePlayHUDButton : public Component {
 public:
  static void describe(TypeBuilder<GooglePlayHUDButton>& type);
  void OnClick();
  void OnStarted() override;
};

}  // namespace quav
