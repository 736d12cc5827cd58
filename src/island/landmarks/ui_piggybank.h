#pragma once

#include <string>

#include "island/structures/ui_structure.h"

namespace quav {

// The piggy bank. Whoever finds a hammer in their mail is taken here, and breaks it with that one.
class UIPiggybank final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIPiggybank>& type) { type.base<UIStructure>(); }
  void DisplayMenu() override;

  std::string collectMailId, collectAttachmentId;  // where the hammer is; its menu takes that over
};

}  // namespace quav
