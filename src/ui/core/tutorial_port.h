#pragma once

#include <memory>

#include "model/ports/port.h"

namespace quav {

class TutorialSet;

// Whoever meets something new can have it explained.
class TutorialPort : public Port<TutorialPort> {
 public:
  // Says whether one begins. Without a set it is the introduction, which takes the place of the one that
  // runs; others only begin where the player has learnt that, and does nothing else.
  virtual bool LaunchTutorial(std::shared_ptr<const TutorialSet> /*set*/ = nullptr) { return false; }
  virtual bool isTeaching() const { return false; }  // one is on the screen
};

}  // namespace quav
