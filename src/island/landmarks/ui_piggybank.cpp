#include "island/landmarks/ui_piggybank.h"

#include "engine/scene/scene_object.h"
#include "menus/market/piggybank_menu_script.h"

namespace quav {

void UIPiggybank::DisplayMenu() {
  auto* menu = dynamic_cast<PiggybankMenuScript*>(openMenu("menu_piggybank"));
  if (menu) menu->takeHammerFrom(std::exchange(collectMailId, ""), std::exchange(collectAttachmentId, ""));
}

}  // namespace quav
