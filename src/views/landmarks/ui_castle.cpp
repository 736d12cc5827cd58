/*
 * Gives the castle's view its upgrade text, taken from the table of beds, and adds the castle menu
 * as a reason for its progress bar not to fade.
 */
#include "views/landmarks/ui_castle.h"

#include <fmt/format.h>

#include "engine/scene/scene_object.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/structure.h"
#include "model/rules/roles.h"
#include "ui/overlay/object_progress_bar.h"

namespace quav {

std::string UICastle::GetUpgradeStat() const {
  const XPTable* beds = tuning().castleBeds;
  // Either may be missing, and then the text is empty; at level 2 the entries for 2 and 3 are
  // shown.
  if (!beds || !structure()) return {};
  const std::int32_t level = structure()->getLevel();
  return fmt::format("{} -> {}", beds->tableInt(level), beds->tableInt(level + 1));
}

// How far it is can be seen while its menu is open.
void UICastle::UpdateCraftingProgress() {
  UIStructure::UpdateCraftingProgress();
  if (progressBar()) progressBar()->require<ObjectProgressBar>().addReasonNotToFade("menu_castle");
}

}  // namespace quav
