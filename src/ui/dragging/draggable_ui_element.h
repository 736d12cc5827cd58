#pragma once

#include <optional>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Camera;
class DragScroll;
class ScrollView;
class TweenPosition;

// Something that the player lifts out of a list and drops elsewhere: a monster for a slot, food for a
// monster. It tells what happens to it; the menu that owns it decides what a drop means.
//
// Lifted, it stands below the reparent target and is smaller. The end of a drag sends it home, and that has
// begun already when ElementDropped is raised: an owner that keeps it elsewhere clears `returnWhenDropped` or
// calls `OnLift`. A tap lifts it too, and there nobody sends it home but its owner.
class DraggableUIElement : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<DraggableUIElement>& type);

  Event<DraggableUIElement&> ElementGrabbed, ElementDropped;
  Event<DraggableUIElement&, Vec2> ElementDragged;  // with the step in pixels
  Event<> ElementClicked;
  Event<> ElementTweenComplete;  // its position tween has arrived
  Event<DraggableUIElement&> ElementReturnedToOrigin;

  Ref<SceneObject> reparentTarget;  // where it stands while it is lifted
  bool returnWhenDropped = true;
  bool restrictRange = false;  // only a drag that goes down lifts it; others scroll the list
  bool Locked = false;         // hears no presses and drags

  void SetScrollView(ScrollView* view);

  // Whether its middle lies over the object's collider, or the finger left it over the object's picture.
  // Never once the finger was taken away, so that it is not dropped anywhere.
  bool IsOver(const SceneObject& target) const;

  bool isLifted() const;
  SceneObject* MParent() const { return home_.get(); }  // where it belongs
  const Vec3& LocalOrigin() const { return localOrigin_; }
  TweenPosition& PositionTween() const { return *positionTween_; }

  virtual void ReturnToOrigin(bool restoreScale);
  void SettleIn(SceneObject& slot);  // glides into its middle, and stays there
  void Scale(float factor);
  void SendToReparent();
  virtual void Take() { lift(); }  // for a tap that does as much as a drag; its owner puts it somewhere
  void OnLift();                   // a way home that has begun ends wherever its tween does

  void OnCreated() override;
  void OnStarted() override { settle(); }
  void OnPressed(const PointerEvent& event) override;
  void OnReleased(const PointerEvent& event) override;
  void OnDragged(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent&) override;
  void OnClicked(const PointerEvent&) override { ElementClicked(); }
  void OnAppPaused(bool paused) override;

 protected:
  virtual void ReturnToOriginComplete();
  // Whether a drag that begins with this step lifts it.
  virtual bool lifts(Vec2 step) const { return step.y < 0 && std::abs(step.x) <= std::abs(step.y); }
  void lift();
  void follow(const PointerEvent& event);
  void PlaySelectionTween(bool forward);

  Vec2 dragDist_{0};  // since the press

 private:
  void settle();
  void tweenArrived();

  Ref<SceneObject> home_;
  Vec3 localOrigin_{0}, localScale_{1};
  int homeLayer_ = 0;
  Ref<DragScroll> dragScrollView_;
  Ref<ScrollView> scrollView_;
  Ref<TweenPosition> positionTween_;
  TweenHandle activeTween_;
  bool isReturning_ = false;
  std::optional<Vec2> finger_;  // where it was last, unless it was taken away
  Ref<Camera> uiCamera_;
};

// The same inside a scroll view, in either direction: the first step of a drag decides whether it is lifted
// or the list scrolls until the finger leaves.
class ScrollDraggableElement : public DraggableUIElement {
 public:
  enum Direction { Up = 1, Down = 2, Left = 4, Right = 8, All = 15 };
  static void describe(TypeBuilder<ScrollDraggableElement>& type);

  int validDragDirection = All;  // those that lift it

  void ReturnToOrigin(bool restoreScale) override;
  void Take() override;
  void OnPressed(const PointerEvent& event) override;
  void OnReleased(const PointerEvent& event) override;
  void OnDragged(const PointerEvent& event) override;

 protected:
  void ReturnToOriginComplete() override;
  bool lifts(Vec2 step) const override;

 private:
  enum class State { Drag, Scroll, None };
  State currentState_ = State::None;
};

// A row with something to drag. A tap beside that means it, too.
class DraggableRow final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<DraggableRow>& type);

  Ref<DraggableUIElement> picture;  // gone when it has left for good, or its menu is closing

  void OnClicked(const PointerEvent&) override {
    if (picture) picture->ElementClicked();
  }
};

}  // namespace quav
