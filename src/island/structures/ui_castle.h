#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

// The player's main building, which has the beds of the monsters.
class UICastle final : public UIStructure {
 public:
  static void describe(TypeBuilder<UICastle>& type) { type.base<UIStructure>(); }

  std::string GetUpgradeStat() const override;  // beds
  void OnUpgrade() override;                    // there is room for another favourite

 protected:
  void UpdateCraftingProgress() override;
};

}  // namespace quav
