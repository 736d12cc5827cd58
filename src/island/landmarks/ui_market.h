#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

// The player's stall, which shows that something was sold. On a friend's island it is the friend's.
class UIMarket final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIMarket>& type) { type.base<UIStructure>(); }

  void OnStarted() override;
  bool CanSelect() const override { return AllowTouch; }
  void Select() override;
  void DisplayMenu() override;

 protected:
  void UpdateCraftingProgress() override;
};

}  // namespace quav
