#pragma once

#include "engine/ui/layout/layout.h"

namespace quav {

// Children in rows and columns that are as large as the widgets in them, downwards from the object's
// position.
class TableLayout : public Layout {
 public:
  static void describe(TypeBuilder<TableLayout>& type);

  int columns = 1;           // 0: all in one row
  Vec2 padding{0};           // on each side of a cell
  Vec2 pivot{0, 1};          // which part of the whole stands at the object
  Vec2 cellAlignment{0, 1};  // where a child lies in a cell that is larger

 protected:
  std::vector<Vec2> places(const Children& children) const override;
};

}  // namespace quav
