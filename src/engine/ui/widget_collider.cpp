#include "engine/ui/widget_collider.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

namespace quav {

void WidgetCollider::describe(TypeBuilder<WidgetCollider>& type) { type.base<Collider>(); }

Bounds WidgetCollider::localBounds() const {
  const Widget* widget = object().get<Widget>();
  const Rect area = widget ? widget->rect() : Rect{};
  return {{area.x, area.y, 0}, {area.right(), area.top(), 0}};
}

std::optional<float> WidgetCollider::distanceInside(const Ray& ray, float length) const {
  if (ray.direction.z == 0) return {};
  const float distance = -ray.origin.z / ray.direction.z;
  const Vec3 point = ray.at(distance);
  const Bounds area = localBounds();
  const bool inside =
      point.x >= area.min.x && point.x < area.max.x && point.y >= area.min.y && point.y < area.max.y;
  return inside && distance >= 0 && distance <= length ? std::optional(distance) : std::nullopt;
}

}  // namespace quav
