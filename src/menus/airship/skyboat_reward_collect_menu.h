#pragma once

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;

// The order is packed: a tap on the chest pays for it, and the airship leaves. The target is the view of its
// dock.
class SkyboatRewardCollectMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<SkyboatRewardCollectMenu>& type);
  void Init() override;

  void OpenChest() { startRoutine(open()); }

 protected:
  void Pop() override;

 private:
  Routine<> open();

  Ref<Button> chest_;
};

}  // namespace quav
