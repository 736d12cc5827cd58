#include "island/structures/ui_vault.h"

#include "engine/scene/scene_object.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_script.h"

namespace quav {

void UIVault::DisplayMenu() {
  UIStructure::DisplayMenu();
  auto* menu = ActiveMenu ? ActiveMenu->get<MenuScript>() : nullptr;
  if (!menu) return;
  play("open");
  menu->PopEvent.subscribe(this, [this] {
    play("idle");
    if (IsSelected())
      HudPort::current().QueueContext(SelectedContext());  // the menu's own has no use any more
  });
}

// It would close by itself.
void UIVault::UpdateCraftingProgress() {
  if (!HasMenu()) return UIStructure::UpdateCraftingProgress();
  if (!isWorking()) DestroyProgressBar();
}

std::string UIVault::GetUpgradeStat() const { return levelChange(tuning().vaultLimit); }

}  // namespace quav
