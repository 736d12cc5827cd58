#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// Says that there is no bed for a new monster, and takes the player to the castle, which can get more.
class InsufficientBedsMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<InsufficientBedsMenuScript>& type);
  void UpgradeCastle();
};

}  // namespace quav
