#include "model/player/entities/hidden_object_state.h"

#include <algorithm>

#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/rules/placement.h"

namespace quav {
namespace {

constexpr float leastDistance = 0.3f;  // between two crystals

Vec3 positionOf(const GeneralInitialEntityPlacement& placement) {
  return {placement.x, placement.y, placement.z};
}

const HiddenObjectStatic* kindOf(const GeneralInitialEntityPlacement& placement) {
  return dynamic_cast<const HiddenObjectStatic*>(placement.entity.Object());
}

}  // namespace

HiddenObjectState::Placements HiddenObjectState::getValidCrystalPlacements(
    const PlayerState& player, const IslandStatic& island, std::int32_t gridId,
    const std::function<bool(const HiddenObjectStatic&)>& isAdmitted) const {
  Placements free;
  if (!IsGridUnlocked(player, island.getDatabaseID(), gridId)) return free;
  for (const GeneralInitialEntityPlacement& placement : island.PlaceableLocations) {
    const HiddenObjectStatic* kind = kindOf(placement);
    if (!placement.gridStatic || placement.gridStatic->gridId != gridId || !kind || !isAdmitted(*kind))
      continue;
    const bool isTaken = std::ranges::any_of(ActiveHiddenObjects, [&](const auto& crystal) {
      const Vec3 way = crystal->pt - positionOf(placement);
      return crystal->island == &island && glm::dot(way, way) < leastDistance * leastDistance;
    });
    if (!isTaken) free.push_back(&placement);
  }
  return free;
}

std::shared_ptr<HiddenObject> HiddenObjectState::SpawnCrystal(const IslandStatic& island,
                                                              const GeneralInitialEntityPlacement& placement,
                                                              std::int32_t spawnerId) {
  const HiddenObject crystal{kindOf(placement), &island, positionOf(placement), spawnerId};
  return ActiveHiddenObjects.emplace_back(std::make_shared<HiddenObject>(crystal));
}

void HiddenObjectState::RemoveCrystal(const HiddenObject& crystal) {
  std::erase_if(ActiveHiddenObjects, [&](const auto& one) { return one.get() == &crystal; });
}
void HiddenObjectState::RemoveCrystals(std::int32_t spawnerId) {
  std::erase_if(ActiveHiddenObjects, [=](const auto& one) { return one->spawnerId == spawnerId; });
}

}  // namespace quav
