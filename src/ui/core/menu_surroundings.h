#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/event.h"
#include "model/ports/port.h"

namespace quav {

class SceneObject;

// What menus ask of the game around them: the island and the ads. Without an island they
// open and close all the same.
class MenuSurroundings : public Port<MenuSurroundings> {
 public:
  // --- the island
  virtual std::int32_t currentIsland() const { return -1; }  // -1 for none
  // Deselects the view when it is what its grid has selected. Says whether it was.
  virtual bool deselect(SceneObject& /*view*/) { return false; }
  // The player has closed a menu about the view: it stays selected only if another one is open.
  virtual void menuClosedByHand(SceneObject& /*view*/) {}
  Event<> touchPassed;  // the camera was tapped or dragged, or the grid has selected something
  Event<> zoomed;

  // --- ads, by the name of their placement
  virtual bool hasAd(const std::string& /*placement*/) const { return false; }
  // Tells afterwards whether the player has earned what it offers.
  virtual void showAd(const std::string& /*placement*/, const std::function<void(bool earned)>& shown = {}) {
    if (shown) shown(false);
  }
};

}  // namespace quav
