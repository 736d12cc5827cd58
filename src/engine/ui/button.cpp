#include "engine/ui/button.h"

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

// What becomes of the normal colour in each state.
constexpr Color tints[] = {
    {1, 1, 1, 1}, {0.92f, 0.92f, 0.92f, 1}, {0.75f, 0.75f, 0.75f, 1}, {0.5f, 0.5f, 0.5f, 1}};

}  // namespace

void ButtonColors::describe(TypeBuilder<ButtonColors>& type) {
  type.fields<&ButtonColors::normal, &ButtonColors::hovered, &ButtonColors::pressed,
              &ButtonColors::disabled>();
}

void Button::describe(TypeBuilder<Button>& type) {
  type.base<Component>();
  type.fields<&Button::widget_, &Button::colors_, &Button::fadeTime_, &Button::clicked>();
}

// --- usable or not

bool Button::isUsable() const {
  const Collider* collider = object().get<Collider>();
  return enabled() && (!collider || collider->enabled());
}

void Button::setUsable(bool usable, Change change) {
  Collider* collider = object().get<Collider>();
  if (collider) collider->setEnabled(usable);
  if (usable || !collider) setEnabled(usable);
  refresh(change);
}

void Button::setAllUsable(const SceneObject& top, bool usable) {
  for (Button* button : top.allInChildren<Button>(Inactive::include)) button->setUsable(usable);
}

// --- looks

Color Button::color(State state) const {
  const std::optional<Color>* const colors[] = {&colors_.normal, &colors_.hovered, &colors_.pressed,
                                                &colors_.disabled};
  const auto index = static_cast<std::size_t>(state);
  return *colors[index] ? **colors[index] : colors_.normal.value_or(Color()) * tints[index];
}

void Button::setColors(const ButtonColors& colors) {
  colors_ = colors;
  if (widget_) widget_->setColor(color(state_));
}

void Button::refresh(Change change) {
  if (!isUsable()) hovered_ = pressed_ = false;
  const State state = !isUsable() ? State::disabled
                      : pressed_  ? State::pressed
                      : hovered_  ? State::hovered
                                  : State::normal;
  // A colour that others have given meanwhile stays until the state changes.
  if (state == state_ && change == Change::faded) return;
  state_ = state;
  if (!widget_) return;
  fadeFrom_ = widget_->color();
  faded_ = 0;
  // Without frame calls there is nobody to fade it.
  if (change == Change::atOnce || !isActive()) {
    faded_ = fadeTime_;
    widget_->setColor(color(state));
  }
}

void Button::OnFrame() {
  if (faded_ >= fadeTime_ || !widget_) return;
  faded_ += static_cast<float>(engine().delta());
  widget_->setColor(faded_ < fadeTime_ ? mix(fadeFrom_, color(state_), faded_ / fadeTime_) : color(state_));
}

// --- the moments

void Button::OnCreated() {
  if (!widget_) widget_ = object().getInChildren<Widget>(Inactive::include);
  if (widget_ && !colors_.normal) colors_.normal = widget_->color();
  faded_ = fadeTime_;
  refresh(Change::atOnce);
}
void Button::OnActivated() { refresh(Change::atOnce); }
void Button::OnDeactivated() {
  hovered_ = pressed_ = false;
  refresh(Change::atOnce);
}

void Button::OnHovered(bool over) {
  hovered_ = over;
  refresh(Change::faded);
}
void Button::OnPressed(const PointerEvent&) {
  pressed_ = true;
  refresh(Change::faded);
}
void Button::OnReleased(const PointerEvent&) {
  pressed_ = false;
  refresh(Change::faded);
}
void Button::OnClicked(const PointerEvent&) {
  if (isUsable()) clicked();
}

}  // namespace quav
