#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/math.h"
#include "model/rng.h"

namespace quav {

class GeneralInitialEntityPlacement;
class HiddenObjectStatic;
class IslandStatic;
class PlayerState;

// A crystal that lies on an island until somebody taps it.
struct HiddenObject {
  const HiddenObjectStatic* staticData;
  const IslandStatic* island;
  Vec3 pt;
  std::int32_t spawnerId;  // the structure from which it came
};

// The crystals that a player can see now. No save and no server knows them: spawners make them anew. Views
// hold theirs weakly and go when it has gone, also with the whole player.
class HiddenObjectState {
 public:
  using Placements = std::vector<const GeneralInitialEntityPlacement*>;

  // Where a spawner's next crystal may appear: free spots of its grid, once that is open, for the kinds that
  // the caller admits.
  Placements getValidCrystalPlacements(
      const PlayerState& player, const IslandStatic& island, std::int32_t gridId,
      const std::function<bool(const HiddenObjectStatic&)>& isAdmitted) const;
  std::shared_ptr<HiddenObject> SpawnCrystal(const IslandStatic& island,
                                             const GeneralInitialEntityPlacement& placement,
                                             std::int32_t spawnerId);
  void RemoveCrystal(const HiddenObject& crystal);
  void RemoveCrystals(std::int32_t spawnerId);  // before a new view of the spawner makes its own
  void RemoveAllCrystals() { ActiveHiddenObjects.clear(); }

  std::vector<std::shared_ptr<HiddenObject>> ActiveHiddenObjects;
  RNG uiRng = RNG::create(RNG::createSeed());  // for what only the screen shows
};

}  // namespace quav
