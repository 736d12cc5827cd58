#include "engine/ui/progress_bar.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/template.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

// In the space of its parent.
Rect placeOf(const Widget& widget) {
  const Vec3& position = widget.object().transform().position();
  const Rect rect = widget.rect();
  return {rect.x + position.x, rect.y + position.y, rect.width, rect.height};
}

void setPlace(Widget& widget, const Rect& place) {
  widget.setSize({static_cast<int>(std::lround(place.width)), static_cast<int>(std::lround(place.height))});
  const Rect rect = widget.rect();
  Transform& transform = widget.object().transform();
  transform.setPosition({place.x - rect.x, place.y - rect.y, transform.position().z});
}

}  // namespace

void ProgressBar::describe(TypeBuilder<ProgressBar>& type) {
  type.base<Component>();
  type.fields<&ProgressBar::value_, &ProgressBar::steps_, &ProgressBar::direction_, &ProgressBar::foreground_,
              &ProgressBar::thumb_, &ProgressBar::changed>();
  type.operation("SetValue", &ProgressBar::setValue);
}

void ProgressBar::OnCreated() {
  frame_ = object().get<Widget>();
  if (frame_) frame_->dimensionsChanged.subscribe(this, &ProgressBar::refresh);
  value_ = stepped(value_);
  measure();
}

void ProgressBar::measure() {
  frameAtStart_ = frame_ ? frame_->rect() : Rect{};
  fullAtStart_ = foreground_ ? placeOf(*foreground_) : frameAtStart_;
  refresh();
}

void ProgressBar::setForeground(Widget* foreground) {
  foreground_ = foreground;
  measure();
}

void ProgressBar::setDirection(Direction direction) {
  direction_ = direction;
  refresh();
}

void ProgressBar::setValue(float value) {
  value = stepped(value);
  if (value == value_) return;
  value_ = value;
  refresh();
  changed(value_);
}

void ProgressBar::setSteps(int steps) {
  steps_ = steps;
  setValue(value_);
}

float ProgressBar::stepped(float value) const {
  value = std::isnan(value) ? 0 : std::clamp(value, 0.0f, 1.0f);
  if (steps_ < 2) return value;
  const auto gaps = static_cast<float>(steps_ - 1);
  return std::round(value * gaps) / gaps;
}

Rect ProgressBar::full() const {
  if (!frame_) return fullAtStart_;
  const Rect now = frame_->rect();
  return {fullAtStart_.x + now.x - frameAtStart_.x, fullAtStart_.y + now.y - frameAtStart_.y,
          std::max(fullAtStart_.width + now.width - frameAtStart_.width, 0.0f),
          std::max(fullAtStart_.height + now.height - frameAtStart_.height, 0.0f)};
}

float ProgressBar::partAt(Vec2 point) const {
  const Rect full = this->full();
  const float length = isUpright() ? full.height : full.width;
  if (length <= 0) return 0;
  const float part = (isUpright() ? point.y - full.y : point.x - full.x) / length;
  return growsBackwards() ? 1 - part : part;
}

void ProgressBar::refresh() {
  const Rect full = this->full();
  const auto along = [&](float part) { return growsBackwards() ? 1 - part : part; };
  if (foreground_) {
    const Part part = covered();
    const float low = std::min(along(part.from), along(part.to)), length = part.to - part.from;
    setPlace(*foreground_, isUpright()
                               ? Rect{full.x, full.y + low * full.height, full.width, length * full.height}
                               : Rect{full.x + low * full.width, full.y, length * full.width, full.height});
  }
  if (thumb_) {
    Vec3 position = thumb_->transform().position();
    if (isUpright())
      position.y = full.y + along(value_) * full.height;
    else
      position.x = full.x + along(value_) * full.width;
    thumb_->transform().setPosition(position);
  }
}

}  // namespace quav
