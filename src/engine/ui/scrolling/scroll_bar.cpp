#include "engine/ui/scrolling/scroll_bar.h"

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/ui/scrolling/scroll_view.h"

namespace quav {

void ScrollBar::describe(TypeBuilder<ScrollBar>& type) {
  type.base<ProgressBar>();
  type.fields<&ScrollBar::view_>();
}

void ScrollBar::OnCreated() {
  ProgressBar::OnCreated();
  changed.subscribe(this, &ScrollBar::moveView);
}

ProgressBar::Part ScrollBar::covered() const {
  const float from = value() * (1 - seen_);
  return {from, from + seen_};
}

void ScrollBar::moveView(float value) {
  if (!view_) return;
  Vec2 part = view_->scrolled();
  float& along = isUpright() ? part.y : part.x;
  // A value that came from the view must not stop its movement, beyond its ends least of all.
  if (std::clamp(along, 0.0f, 1.0f) == value) return;
  along = value;
  view_->setScrolled(part);
}

void ScrollBar::OnLateFrame() {
  if (!view_) return;
  const Rect content = view_->contentBounds(), region = view_->panel().rect();
  const float all = isUpright() ? content.height : content.width;
  const float shown = isUpright() ? region.height : region.width;
  const float seen = all > shown ? shown / all : 1;
  const Vec2 part = view_->scrolled();
  setValue(isUpright() ? part.y : part.x);
  if (std::exchange(seen_, seen) != seen) refresh();
  if (Widget* bar = object().get<Widget>()) bar->setAlpha(seen < 1 ? 1 : 0);
}

void ScrollBar::OnPressed(const PointerEvent& event) {
  const float part = partAt(event.positionOn(object()));
  const auto [from, to] = covered();
  grabbed_ = part >= from && part <= to ? part - from : seen_ / 2;
  follow(event);
}
void ScrollBar::OnDragged(const PointerEvent& event) { follow(event); }

void ScrollBar::follow(const PointerEvent& event) {
  if (seen_ < 1) setValue((partAt(event.positionOn(object())) - grabbed_) / (1 - seen_));
}

}  // namespace quav
