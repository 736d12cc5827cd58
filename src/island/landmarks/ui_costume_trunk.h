#pragma once

#include "island/structures/ui_structure_constructor.h"

namespace quav {

// Where costumes are sewn. It stays locked until the player may make one of them.
class UICostumeTrunk final : public UIStructureConstructor {
 public:
  static void describe(TypeBuilder<UICostumeTrunk>& type) { type.base<UIStructureConstructor>(); }
  void DisplayMenu() override;

 protected:
  void UpdateActiveAnimation() override;
  std::string_view restingAnimation() const override { return isLocked_ ? "locked" : "idle"; }

 private:
  bool isLocked_ = true;
};

}  // namespace quav
