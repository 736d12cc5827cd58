#pragma once

#include <array>
#include <cstdint>

#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class TweenPosition;
class Widget;

// A counter that leaves over the upper edge of the screen and comes back, whenever somebody tells it to.
class SlidingCounter : public Component {
 public:
  enum class TransitionState { STATE_VISIBLE, STATE_HIDDEN, STATE_SHOWING, STATE_HIDING };

  static void describe(TypeBuilder<SlidingCounter>& type);

  void Show();
  virtual void Hide();
  void TransitionComplete();
  TransitionState State() const { return state_; }

  void OnStarted() override;

 protected:
  void findWayOut();  // from where it stands

 private:
  Ref<TweenPosition> positionTween_;
  TransitionState state_ = TransitionState::STATE_VISIBLE;
};

// How much money the player has.
class PlayerCurrencyScript final : public SlidingCounter {
 public:
  static void describe(TypeBuilder<PlayerCurrencyScript>& type);

  std::int32_t Amount() const { return amount_; }
  void SetAmount(std::int32_t amount);  // on the label alone
  void UpdateLabel(std::int32_t amount);
  void UpdateTransition(float offset);  // moves its anchors up, by so many heights of what they hold on to

  void OnStarted() override;

 private:
  Ref<Label> label_;
  std::int32_t amount_ = 0;
  std::array<float, 2> anchored_{};  // its lower and its upper edge, as in the template
};

// How far the player has come on their level.
class PlayerLevelScript final : public SlidingCounter {
 public:
  static void describe(TypeBuilder<PlayerLevelScript>& type);

  void Hide() override;
  float Percentage() const { return percentage_; }  // 0 to 1
  void UpdateFill(float percentage);

  void OnStarted() override;

 private:
  Ref<Widget> backing_, fill_;
  int maxWidth_ = 0;
  float percentage_ = 0;
};

}  // namespace quav
