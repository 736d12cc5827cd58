#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/vertex.h"
#include "engine/scene/scene_object.h"

namespace quav {

// The number by which an object is known again when it is picked. Everybody who draws the object keeps it;
// when the last one lets go, another object may get it.
using PickId = std::shared_ptr<const std::uint32_t>;

// Numbers the objects that can be picked, so that each can be drawn in a colour of its own. Each of a
// number's three bytes is a multiple of 16, since displays are not exact.
class PickIDGenerator {
 public:
  static void Initialize();  // forgets all

  // The same for the same object. Throws without one.
  static PickId GenerateIDForObject(SceneObject* object);
  // None when nobody has it, or its object is gone.
  static SceneObject* FindObjectFromID(std::uint32_t id);

  // The colour is opaque.
  static Color renderid_2_color(std::uint32_t id);
  static std::uint32_t color_2_renderid(Color32 color);
};

}  // namespace quav
