#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/input/input_event.h"
#include "engine/play/onlooker.h"
#include "engine/scene/routine.h"

namespace quav {

// Plays the game as a person does, with a finger on what is seen. Everything waits until it can be done, as a
// person would wait for a menu to slide in, and throws Error with what is wrong when that takes too long.
class Actor {
 public:
  explicit Actor(Engine& engine) : engine_(engine), onlooker_(engine) {}

  // What a finger is put on: the middle of a thing, a point in pixels, or the middle of the screen.
  struct Place {
    std::string name{};
    std::optional<Vec2> point{};
  };

  // --- fingers and keys
  Routine<void> hold(Place place, double duration);
  Routine<void> drag(Place from, Place to, double duration);
  Routine<void> dragBy(Place from, Vec2 way, double duration);
  // Two fingers that end `factor` times as far apart as they begin.
  Routine<void> pinch(Place place, float factor, double duration);
  Routine<void> wheel(Place place, float notches);
  Routine<void> type(InputEvent event);

  // --- eyes
  Routine<void> awaitSeen(std::string name, double patience = usualPatience);
  Routine<void> awaitGone(std::string name, double patience = usualPatience);
  // "*" in the text stands for anything.
  Routine<void> awaitText(std::string name, std::string text);
  Routine<void> awaitCount(std::string name, int count);
  Routine<void> awaitUsable(std::string name, bool usable);  // of a button

  Routine<void> pass(double seconds);
  // Tries every frame until that throws no Error, and throws the last one when patience ends.
  Routine<void> until(std::function<void()> check, double patience = usualPatience);

  static constexpr double usualPatience = 5;  // seconds

 private:
  Routine<Vec2> reach(Place place);
  Vec2 aimAt(const Place& place) const;
  Routine<void> slide(Vec2 from, std::function<Vec2()> to, double duration);
  void finger(InputEvent::Kind kind, Vec2 position, int number = 0);

  Engine& engine_;
  Onlooker onlooker_;
};

}  // namespace quav
