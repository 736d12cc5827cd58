#pragma once

#include "views/entities/plain_view.h"

namespace quav {

// Stands in for a view whose template is still to be loaded, and looks like it as soon as it can: until then
// a monster is an egg, and everything else a cloud. The grid swaps the two.
class UILoadingEntity : public PlainView {
 public:
  static void describe(TypeBuilder<UILoadingEntity>& type) { type.base<PlainView>(); }

  // Runs once the template is there; when it ends, the real view takes this one's place.
  virtual Routine<> OnLoadComplete() { co_return; }
};

}  // namespace quav
