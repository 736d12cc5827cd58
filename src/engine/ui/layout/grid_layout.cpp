#include "engine/ui/layout/grid_layout.h"

#include <algorithm>

namespace quav {

void GridLayout::describe(TypeBuilder<GridLayout>& type) {
  type.base<Layout>();
  type.fields<&GridLayout::cellSize, &GridLayout::direction, &GridLayout::perLine, &GridLayout::pivot>();
}

std::vector<Vec2> GridLayout::places(const Children& children) const {
  const int count = static_cast<int>(children.size());
  if (count == 0) return {};
  const int line = perLine > 0 ? std::min(perLine, count) : count;
  // Columns and rows, less one; the lines run down from the top.
  IVec2 last{line - 1, (count - 1) / line};
  if (direction == Direction::vertical) std::swap(last.x, last.y);
  const Vec2 upperLeft = Vec2(-pivot.x, 1 - pivot.y) * Vec2(last) * cellSize;

  std::vector<Vec2> places(children.size());
  for (int i = 0; i < count; ++i) {
    IVec2 cell{i % line, i / line};
    if (direction == Direction::vertical) std::swap(cell.x, cell.y);
    places[i] = upperLeft + Vec2(cell.x, -cell.y) * cellSize;
  }
  return places;
}

}  // namespace quav
