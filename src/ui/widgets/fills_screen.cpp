#include "ui/widgets/fills_screen.h"

#include "engine/ui/ui_root.h"
#include "ui/core/ui_manager.h"

namespace quav {

// The panel of all menus keeps only half of a notch free, on both sides, so that what is in the middle stays
// there.
void FillsScreen::fill() {
  const auto manager = UIManager::Instance();
  const UiRoot* root = manager ? manager->object().getInParents<UiRoot>() : nullptr;
  const Widget* panel = manager ? manager->object().get<Widget>() : nullptr;
  Widget* own = object().get<Widget>();
  if (!root || !panel || !own) return;
  const Rect room = panel->boundsIn(root->object()), safe = root->safeArea();
  own->anchorTo(manager->object(), safe.x - room.x, safe.y - room.y, safe.right() - room.right(),
                safe.top() - room.top());
}

}  // namespace quav
