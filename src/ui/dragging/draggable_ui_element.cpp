#include "ui/dragging/draggable_ui_element.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/ui_root.h"
#include "media/picking/select_per_pixel_manager.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"

namespace quav {
namespace {

constexpr float liftedScale = 0.8f;

}  // namespace

void DraggableUIElement::describe(TypeBuilder<DraggableUIElement>& type) {
  type.base<Component>();
  type.fields<&DraggableUIElement::reparentTarget, &DraggableUIElement::returnWhenDropped,
              &DraggableUIElement::restrictRange>();
}

// --- at home

void DraggableUIElement::OnCreated() { dragScrollView_ = object().get<DragScroll>(); }

// A finger may be faster than its first frame.
void DraggableUIElement::settle() {
  if (positionTween_) return;
  home_ = object().parent();
  homeLayer_ = object().layer();
  localOrigin_ = object().transform().position();
  localScale_ = object().transform().scale();
  positionTween_ = object().get<TweenPosition>();
  if (!positionTween_) {
    positionTween_ = object().add<TweenPosition>();
    positionTween_->duration = 0.35;
    positionTween_->setEnabled(false);
  }
  positionTween_->onFinished.subscribe(this, &DraggableUIElement::tweenArrived);
}

bool DraggableUIElement::isLifted() const { return home_.isSet() && object().parent() != home_.get(); }

void DraggableUIElement::SetScrollView(ScrollView* view) {
  scrollView_ = view;
  if (!dragScrollView_) dragScrollView_ = object().get<DragScroll>();
  if (dragScrollView_) dragScrollView_->setView(view);
}

void DraggableUIElement::Scale(float factor) {
  engine().tweens().to(scaleOf(object()), Vec3(factor), {.duration = 0.35});
}

// Smaller while it is in the player's hand.
void DraggableUIElement::PlaySelectionTween(bool forward) {
  activeTween_.kill();
  activeTween_ = engine().tweens().to(scaleOf(object()), forward ? localScale_ * liftedScale : localScale_,
                                      {.duration = 0.15});
}

// --- lifted

void DraggableUIElement::SendToReparent() {
  if (!reparentTarget || object().parent() == reparentTarget.get()) return;
  object().setParent(reparentTarget.get());
  if (dragScrollView_) dragScrollView_->setEnabled(false);
}

void DraggableUIElement::OnLift() {
  settle();  // one that goes along with another may be as new
  isReturning_ = false;
}

void DraggableUIElement::lift() {
  OnLift();  // which must still find it at home
  SendToReparent();
  PlaySelectionTween(true);
  ElementGrabbed(*this);
}

void DraggableUIElement::OnPressed(const PointerEvent& event) {
  if (Locked) return;
  settle();
  finger_ = event.position;
  uiCamera_ = event.camera;
  if (dragScrollView_ && scrollView_) dragScrollView_->setView(scrollView_.get());
  if (const auto& data = AllData::Instance()) {
    AudioManager::PlaySound(data->menuData.SoundTapItem, AudioManager::SoundContext::ANY);
  }
  positionTween_->setEnabled(false);
  if (!restrictRange) lift();
}

void DraggableUIElement::OnReleased(const PointerEvent& event) {
  if (home_.isSet() && !home_) return object().destroy();  // its menu has closed under the finger
  if (Locked) return;
  finger_ = event.isCancelled ? std::nullopt : std::optional(event.position);
  dragDist_ = {};
  ElementDropped(*this);
  if (!isLifted()) PlaySelectionTween(false);
}

void DraggableUIElement::OnDragged(const PointerEvent& event) {
  if (Locked) return;
  if (restrictRange && dragDist_ == Vec2(0)) {
    if (!lifts(event.delta)) return;
    lift();
  }
  follow(event);
}

void DraggableUIElement::follow(const PointerEvent& event) {
  finger_ = event.position;
  if (dragDist_ != Vec2(0) && reparentTarget && isLifted()) {
    static constexpr int dragging = layerNamed("Dragging");
    if (object().layer() != dragging) object().setLayerOfAll(dragging);
    object().transform().setPosition(Vec3(event.positionOn(*reparentTarget), 0));
  }
  ElementDragged(*this, event.delta);
  dragDist_ += event.delta;
}

bool DraggableUIElement::IsOver(const SceneObject& target) const {
  if (!finger_) return false;
  if (uiCamera_) {
    const Ray ray =
        uiCamera_->screenToRay(Vec2(uiCamera_->worldToScreen(object().transform().worldPosition())));
    const auto hits = engine().physics().castAll(ray, {.layers = {1u << target.layer()}});
    if (std::ranges::any_of(hits, [&](const RayHit& hit) { return &hit.object() == &target; })) return true;
  }
  if (target.getInParents<UiRoot>()) return false;  // only what stands on the island is picked by its picture
  SelectPerPixelManager* pixels = SelectPerPixelManager::Instance();
  const SceneObject* picked = pixels ? pixels->SelectObject(nullptr, finger_->x, finger_->y) : nullptr;
  return picked && picked->isBelow(target);
}

// --- on the way home

void DraggableUIElement::OnDragEnded(const PointerEvent&) {
  if (returnWhenDropped && isLifted()) ReturnToOrigin(false);
}

void DraggableUIElement::OnAppPaused(bool paused) {
  if (!paused && reparentTarget && object().parent() == reparentTarget.get()) ReturnToOrigin(false);
}

void DraggableUIElement::ReturnToOrigin(bool restoreScale) {
  if (!home_) return object().destroy();  // its list is gone
  if (dragScrollView_) dragScrollView_->setEnabled(true);
  if (reparentTarget) object().setParent(reparentTarget.get());
  isReturning_ = true;

  const SceneObject* above = object().parent();
  const Vec3 target = home_->transform().pointToWorld(localOrigin_);
  positionTween_->from = object().transform().position();
  positionTween_->to = above ? above->transform().pointToLocal(target) : target;
  positionTween_->delay = 0;
  positionTween_->duration = 0.2;
  positionTween_->playFromStart();
  activeTween_.kill();
  if (restoreScale) {
    PlaySelectionTween(false);
  } else {
    Scale(1);
  }
}

void DraggableUIElement::SettleIn(SceneObject& slot) {
  OnLift();
  object().setParent(&slot);
  object().setLayerOfAll(slot.layer());
  positionTween_->from = object().transform().position();
  positionTween_->to = Vec3(0);
  positionTween_->playFromStart();
}

void DraggableUIElement::tweenArrived() {
  ElementTweenComplete();
  if (std::exchange(isReturning_, false)) ReturnToOriginComplete();
}

void DraggableUIElement::ReturnToOriginComplete() {
  if (!home_) return object().destroy();
  engine().tweens().killAll(object());
  object().setParent(home_.get());
  object().transform().setPosition(localOrigin_);
  object().transform().setScale(localScale_);
  object().setLayerOfAll(homeLayer_);
  ElementReturnedToOrigin(*this);
}

// --- ScrollDraggableElement

void ScrollDraggableElement::describe(TypeBuilder<ScrollDraggableElement>& type) {
  type.base<DraggableUIElement>();
  type.fields<&ScrollDraggableElement::validDragDirection>();
}

bool ScrollDraggableElement::lifts(Vec2 step) const {
  const float x = std::abs(step.x), y = std::abs(step.y);
  return (step.y > 0 && validDragDirection & Up && y >= x) ||
         (step.y < 0 && validDragDirection & Down && y >= x) ||
         (step.x < 0 && validDragDirection & Left && x >= y) ||
         (step.x > 0 && validDragDirection & Right && x >= y);
}

// Both begin with a drag that is over, unless the element is still in the player's hand.
void ScrollDraggableElement::OnPressed(const PointerEvent& event) {
  if (currentState_ != State::Drag) {
    currentState_ = State::None;
  } else if (!returnWhenDropped && !Locked && restrictRange) {
    lift();
  }
  DraggableUIElement::OnPressed(event);
}

void ScrollDraggableElement::OnReleased(const PointerEvent& event) {
  if (currentState_ != State::Drag) currentState_ = State::None;
  DraggableUIElement::OnReleased(event);
}

void ScrollDraggableElement::OnDragged(const PointerEvent& event) {
  if (!restrictRange) return DraggableUIElement::OnDragged(event);
  if (Locked || currentState_ == State::Scroll) return;
  if (currentState_ == State::None) {
    currentState_ = lifts(event.delta) ? State::Drag : State::Scroll;
    if (currentState_ == State::Scroll) return;
    lift();
  }
  follow(event);
}

void ScrollDraggableElement::Take() {
  currentState_ = State::Drag;
  DraggableUIElement::Take();
}

void ScrollDraggableElement::ReturnToOrigin(bool restoreScale) {
  if (currentState_ == State::Drag || !restrictRange) DraggableUIElement::ReturnToOrigin(restoreScale);
}

void ScrollDraggableElement::ReturnToOriginComplete() {
  currentState_ = State::None;
  DraggableUIElement::ReturnToOriginComplete();
}

// --- DraggableRow

void DraggableRow::describe(TypeBuilder<DraggableRow>& type) {
  type.base<Component>();
  type.needs<&DraggableRow::picture>();
}

}  // namespace quav
