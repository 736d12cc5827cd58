#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/graphics/vertex.h"
#include "engine/scene/scene_object.h"

namespace quav {

// Numbers the objects that can be picked, so that each can be drawn in a colour by which it is known again.
// Each of a number's three bytes is a multiple of 16, since displays are not exact.
class PickIDGenerator {
 public:
  static void Initialize();  // forgets all

  // The object keeps its id until it is released. Throws without an object.
  static std::uint32_t GenerateIDForObject(SceneObject* object);
  static void ReleaseID(std::uint32_t id);
  static void ReleaseID(const SceneObject& object);
  // None when nobody has it, or its object is gone.
  static SceneObject* FindObjectFromID(std::uint32_t id);

  // The colour is opaque.
  static Color renderid_2_color(std::uint32_t id);
  static std::uint32_t color_2_renderid(Color32 color);

 private:
  struct State {
    std::unordered_map<std::uint32_t, Ref<SceneObject>> id2go;
    std::unordered_map<Ref<SceneObject>, std::uint32_t> go2id;
    std::vector<std::uint32_t> freeids;
    std::uint32_t NextID = 16;
  };
  static State& state();
};

}  // namespace quav
