#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

// Where the player's items are kept. A tap shows them, and it stands open meanwhile.
class UIVault final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIVault>& type) { type.base<UIStructure>(); }

  void DisplayMenu() override;
  std::string GetUpgradeStat() const override;

 protected:
  bool keepsProgressBar() const override { return true; }
  void UpdateCraftingProgress() override;
};

}  // namespace quav
