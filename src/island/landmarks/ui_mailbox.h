#pragma once

#include <string>

#include "island/structures/ui_structure.h"

namespace quav {

// Shows by its flag and its icon whether mail is waiting.
class UIMailbox final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIMailbox>& type) { type.base<UIStructure>(); }
  void OnStarted() override;
  void DisplayMenu() override { DisplayMenu(""); }
  void DisplayMenu(const std::string& deepLinkedMail);  // at the gifts of that letter

 protected:
  void UpdateCraftingProgress() override;  // it makes nothing, but is asked as often
};

}  // namespace quav
