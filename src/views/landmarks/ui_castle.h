#pragma once

#include "views/entities/ui_structure.h"

namespace quav {

// The home of all monsters of an island.
class UICastle final : public UIStructure {
 public:
  static void describe(TypeBuilder<UICastle>& type) { type.base<UIStructure>(); }

  std::string GetUpgradeStat() const override;  // beds

 protected:
  void UpdateCraftingProgress() override;
};

}  // namespace quav
