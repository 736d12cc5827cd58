#include "engine/ui/panel.h"

#include "engine/scene/template.h"

namespace quav {

void Panel::describe(TypeBuilder<Panel>& type) {
  type.base<Widget>();
  type.field("clips", &Panel::clips, &Panel::setClips);
  type.field("clipOffset", &Panel::clipOffset, &Panel::setClipOffset);
  type.field("clipSoftness", &Panel::clipSoftness, &Panel::setClipSoftness);
  type.field("sortingOrder", &Panel::sortingOrder_);
  type.field("clipMoved", &Panel::clipMoved);
}

void Panel::setClips(bool clips) { clips_ = clips; }

void Panel::setClipOffset(Vec2 offset) {
  if (offset == clipOffset_) return;
  clipOffset_ = offset;
  clipMoved();
}

void Panel::setClipSoftness(Vec2 softness) { clipSoftness_ = softness; }

Rect Panel::rect() const {
  Rect rect = Widget::rect();
  rect.x += clipOffset_.x, rect.y += clipOffset_.y;
  return rect;
}

bool Panel::shows(Vec3 worldPoint) const {
  for (const Panel* panel = this; panel; panel = panel->panel()) {
    if (panel->clips_ &&
        !panel->rect().contains(Vec2(panel->object().transform().pointToLocal(worldPoint)))) {
      return false;
    }
  }
  return true;
}

}  // namespace quav
