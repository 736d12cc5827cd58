#pragma once

#include "views/entities/ui_game_entity.h"

namespace quav {

// Stands in for a view whose template is still to be loaded. The grid swaps the two.
class UILoadingEntity : public UIGameEntity {
 public:
  static void describe(TypeBuilder<UILoadingEntity>& type) { type.base<UIGameEntity>(); }

  // Runs once the template is there; when it ends, the real view takes this one's place.
  virtual Routine<> OnLoadComplete() { co_return; }
};

}  // namespace quav
