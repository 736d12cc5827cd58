#include "engine/ui/layout/table_layout.h"

#include <algorithm>
#include <numeric>

#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

namespace quav {

void TableLayout::describe(TypeBuilder<TableLayout>& type) {
  type.base<Layout>();
  type.fields<&TableLayout::columns, &TableLayout::padding, &TableLayout::pivot,
              &TableLayout::cellAlignment>();
}

std::vector<Vec2> TableLayout::places(const Children& children) const {
  if (children.empty()) return {};
  const std::size_t columnCount = columns > 0 ? static_cast<std::size_t>(columns) : children.size();
  std::vector<float> widths(std::min(columnCount, children.size()), 0);
  std::vector<float> heights((children.size() + columnCount - 1) / columnCount, 0);

  // What each child covers, seen from its own position.
  std::vector<Rect> extents(children.size());
  for (std::size_t i = 0; i < children.size(); ++i) {
    Rect& extent = extents[i] = Widget::boundsOf({&children[i], 1}, object());
    const Vec3 position = children[i]->transform().position();
    if (extent != Rect{}) extent.x -= position.x, extent.y -= position.y;
    float& width = widths[i % columnCount];
    float& height = heights[i / columnCount];
    width = std::max(width, extent.width + 2 * padding.x);
    height = std::max(height, extent.height + 2 * padding.y);
  }

  const Vec2 whole(std::accumulate(widths.begin(), widths.end(), 0.0f),
                   std::accumulate(heights.begin(), heights.end(), 0.0f));
  std::vector<Vec2> places(children.size());
  float left = 0, top = 0;  // of the cell, from the upper left of the whole
  for (std::size_t i = 0; i < children.size(); ++i) {
    const std::size_t column = i % columnCount, row = i / columnCount;
    if (column == 0) {
      left = -pivot.x * whole.x;
      top = row == 0 ? (1 - pivot.y) * whole.y : top - heights[row - 1];
    }
    const Rect& extent = extents[i];
    const Vec2 spare(widths[column] - 2 * padding.x - extent.width,
                     heights[row] - 2 * padding.y - extent.height);
    places[i] = {left + padding.x + spare.x * cellAlignment.x - extent.x,
                 top - heights[row] + padding.y + spare.y * cellAlignment.y - extent.y};
    left += widths[column];
  }
  return places;
}

}  // namespace quav
