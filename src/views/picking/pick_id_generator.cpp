#include "views/picking/pick_id_generator.h"

#include "base/error.h"
#include "foundation/log/output.h"
#include "foundation/singletons/per_engine.h"

namespace quav {

PickIDGenerator::State& PickIDGenerator::state() {
  static auto& state = *new PerEngine<State>;
  return *state;
}

void PickIDGenerator::Initialize() { state() = {}; }

std::uint32_t PickIDGenerator::GenerateIDForObject(SceneObject* object) {
  if (!object) throw ArgumentError("Null Object Requesting PICK ID");
  State& all = state();
  if (const auto known = all.go2id.find(object); known != all.go2id.end()) {
    Output::LogWarning("KQ.Poly2D", "the object already has a pick id: {}", object->name());
    return known->second;
  }

  std::uint32_t id;
  if (!all.freeids.empty()) {
    id = all.freeids.back();
    all.freeids.pop_back();
  } else {
    id = all.NextID;
    // Each byte counts in steps of 16 and carries into the next.
    all.NextID += 0x10;
    if ((all.NextID & 0xFF) == 0) all.NextID += 0xF00;
    if ((all.NextID & 0xFFFF) == 0) all.NextID += 0xF0000;
  }
  all.id2go[id] = object;
  all.go2id[object] = id;
  return id;
}

void PickIDGenerator::ReleaseID(std::uint32_t id) {
  State& all = state();
  const auto known = all.id2go.find(id);
  if (known == all.id2go.end()) return;  // freed twice, it would be given to two
  all.go2id.erase(known->second);
  all.id2go.erase(known);
  all.freeids.push_back(id);
}

void PickIDGenerator::ReleaseID(const SceneObject& object) {
  const auto& ids = state().go2id;
  const auto known = ids.find(const_cast<SceneObject*>(&object));
  if (known != ids.end()) ReleaseID(known->second);
}

SceneObject* PickIDGenerator::FindObjectFromID(std::uint32_t id) {
  const auto& objects = state().id2go;
  const auto known = objects.find(id);
  return known == objects.end() ? nullptr : known->second.get();
}

Color PickIDGenerator::renderid_2_color(std::uint32_t id) {
  const auto channel = [&](int shift) { return static_cast<float>(id >> shift & 0xFF) / 255; };
  return {channel(0), channel(16), channel(8), 1};
}

std::uint32_t PickIDGenerator::color_2_renderid(Color32 color) {
  return ((std::uint32_t{color.r} | std::uint32_t{color.b} << 8 | std::uint32_t{color.g} << 16) + 0x080808) &
         0xF0F0F0;
}

}  // namespace quav
