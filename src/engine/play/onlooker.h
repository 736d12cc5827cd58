#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Engine;

// Looks at the game as a person does: finds things by name, and says where they are seen or why not.
//
// A name is that of an object, or a path of names: "menu_castle/Upgrade" is an Upgrade anywhere below a
// menu_castle. "Row[2]" is the second Row, "Row[Fern]" the one that shows the text Fern.
class Onlooker {
 public:
  explicit Onlooker(Engine& engine) : engine_(engine) {}

  std::vector<SceneObject*> find(std::string_view name, Inactive inactive = Inactive::skip) const;

  struct Sight {
    Rect area;           // in pixels, what others cut off left out
    std::string hidden;  // why it is not seen; empty when it is
  };
  Sight look(const SceneObject& object) const;

  // These throw NotFoundError, which says what there is instead, unless it is brief.
  std::vector<SceneObject*> seen(std::string_view name) const;  // at least one
  SceneObject& theOne(std::string_view name) const;             // that is seen
  // Where a finger touches it: at the middle of what is seen.
  Vec2 requireTouched(std::string_view name) const;

  // All that labels from there down show, without markup, with a space in between.
  std::string textOf(const SceneObject& object) const;

  // All widgets that a finger can touch now, a line each: a name that finds only that one, and what it shows.
  std::string touchable() const;

  bool isBrief = false;  // to look for what is not there takes long, and who tries anew does not read it

 private:
  std::string nearestNames(std::string_view name) const;
  std::string nameOf(const SceneObject& object) const;

  Engine& engine_;
};

std::string pathOf(const SceneObject& object);  // "Interface/Menus/menu_castle"

}  // namespace quav
