#pragma once

#include "views/entities/ui_structure.h"

namespace quav {

// Shows by its flag and its icon whether mail is waiting.
class UIMailbox final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIMailbox>& type) { type.base<UIStructure>(); }
  void OnStarted() override;

 protected:
  void UpdateCraftingProgress() override;  // it makes nothing, but is asked as often
};

}  // namespace quav
