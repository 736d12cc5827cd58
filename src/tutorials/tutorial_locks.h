#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/ref.h"

namespace quav {

class EntityStatic;
class MenuScript;
enum class HudFeature;

// What the player can do while a tutorial runs: nothing, but for what its present step allows. However the
// tutorial ends, all is free again with the end of this object.
class TutorialLocks {
 public:
  TutorialLocks();
  TutorialLocks(const TutorialLocks&) = delete;
  ~TutorialLocks();

  void lockAll();  // takes back what was allowed

  // --- the island
  void allowTouching(std::span<const EntityStatic* const> things);  // those of the catalogue; none else
  void allowCrystals();                                             // to collect those that lie about
  void allowPlacing();        // to move what is in the player's hand, and the view with it
  void keepSelection();       // whatever is selected stays so, with its menu and its buttons
  void allowLookingAround();  // until a menu is kept open

  // --- the HUD
  void allowButtons(std::vector<std::string> names);  // of the context bar, in whatever context
  void allowFeature(HudFeature feature);

  // --- menus; they can be closed unless they are kept
  void keepOpen(MenuScript& menu);
  void closeMenus();  // those too, and nothing is selected any more

 private:
  void releaseMenus();

  std::vector<Ref<MenuScript>> kept_;
};

}  // namespace quav
