#pragma once

#include <array>

#include "engine/ui/layout/layout.h"

namespace quav {

// Children in cells of one size.
class GridLayout : public Layout {
 public:
  enum class Direction { horizontal, vertical };

  static void describe(TypeBuilder<GridLayout>& type);

  Vec2 cellSize{200, 200};
  Direction direction = Direction::horizontal;  // in which a line runs; the lines follow one another across
  int perLine = 0;                              // 0: all in one line
  // Which part of the whole stands at the object: (0, 1) is the middle of the upper left cell.
  Vec2 pivot{0, 1};

 protected:
  std::vector<Vec2> places(const Children& children) const override;
};

constexpr auto enumNames(GridLayout::Direction) { return std::array{"horizontal", "vertical"}; }

}  // namespace quav
