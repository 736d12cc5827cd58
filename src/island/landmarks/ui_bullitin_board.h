#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

// Where news are pinned. Children are told first that other games are shown there.
class UIBullitinBoard final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIBullitinBoard>& type) { type.base<UIStructure>(); }
  void OnStarted() override;
  void DisplayMenu() override;
};

}  // namespace quav
