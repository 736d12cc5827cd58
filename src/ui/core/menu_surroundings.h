#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/event.h"
#include "engine/math.h"

namespace quav {

class ContextStatic;
class SceneObject;
class UIGameEntity;

// What menus ask of the game around them: the island below, its camera, the context bar and the player. The
// world derives from this; without it menus open and close all the same.
class MenuSurroundings {
 public:
  virtual ~MenuSurroundings() = default;

  // The ones of this engine.
  static MenuSurroundings& current();
  static void set(std::unique_ptr<MenuSurroundings> surroundings);

  // --- the island
  // Moves the camera there and follows; a zoom of 0 or less keeps the current one.
  virtual void focusOn(UIGameEntity&, Vec2 /*offset*/, float /*zoom*/) {}
  // When it is what its grid has selected. Says whether it was.
  virtual bool deselect(UIGameEntity&) { return false; }
  virtual void queueContext(SceneObject& /*source*/, UIGameEntity* /*target*/, const ContextStatic&) {}
  Event<> touchPassed;  // the camera was tapped or dragged, or the grid has selected something
  Event<> zoomed;

  // --- the player
  virtual bool tutorialRuns() const { return false; }
  virtual bool isVisiting() const { return false; }  // a friend's island
  virtual void returnHome() {}
  virtual bool isChild() const { return false; }
  virtual void savePermissions() {}  // with the next save
  virtual void sendMetric(const std::string& /*name*/, const std::map<std::string, std::string>&) {}
};

}  // namespace quav
