#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class Label;

// Says that there is no bed for a new monster, and takes the player to the castle, which can get more, is
// getting them, or already has them and waits for a tap.
class InsufficientBedsMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<InsufficientBedsMenuScript>& type);
  void Init() override;
  void UpgradeCastle();

 private:
  Ref<Label> text_;
};

}  // namespace quav
