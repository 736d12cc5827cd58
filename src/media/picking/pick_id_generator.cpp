#include "media/picking/pick_id_generator.h"

#include <algorithm>
#include <map>
#include <vector>

#include "base/error.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct Ids {
  struct Holder {
    Ref<SceneObject> object;
    std::weak_ptr<const std::uint32_t> id;
  };
  std::map<std::uint32_t, Holder> holders;
  std::vector<std::uint32_t> free;
  std::uint32_t next = 16;

  std::uint32_t take() {
    if (!free.empty()) {
      const std::uint32_t id = free.back();
      free.pop_back();
      return id;
    }
    const std::uint32_t id = next;
    // Each byte counts in steps of 16 and carries into the next.
    next += 0x10;
    if ((next & 0xFF) == 0) next += 0xF00;
    if ((next & 0xFFFF) == 0) next += 0xF0000;
    return id;
  }
};

// Also kept by each id that is given away, which comes back by itself.
std::shared_ptr<Ids>& ids() {
  static auto& ids = *new PerEngine<std::shared_ptr<Ids>>;
  if (!*ids) *ids = std::make_shared<Ids>();
  return *ids;
}

}  // namespace

void PickIDGenerator::Initialize() { ids() = std::make_shared<Ids>(); }

PickId PickIDGenerator::GenerateIDForObject(SceneObject* object) {
  if (!object) throw ArgumentError("Null Object Requesting PICK ID");
  const auto all = ids();
  const auto known = std::ranges::find_if(
      all->holders, [&](const auto& entry) { return entry.second.object.get() == object; });
  if (known != all->holders.end()) return known->second.id.lock();

  const PickId id(new std::uint32_t(all->take()), [all](const std::uint32_t* id) {
    all->holders.erase(*id);
    all->free.push_back(*id);
    delete id;
  });
  all->holders[*id] = {object, id};
  return id;
}

SceneObject* PickIDGenerator::FindObjectFromID(std::uint32_t id) {
  const auto known = ids()->holders.find(id);
  return known == ids()->holders.end() ? nullptr : known->second.object.get();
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
