#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

class HiddenObjectStatic;
struct HiddenObject;

// The structure around which crystals appear, one after another until a few lie there. How many there should
// be is a matter of time; the view sees to it that they are.
class UICrystalSpawner : public UIStructure {
 public:
  static void describe(TypeBuilder<UICrystalSpawner>& type) { type.base<UIStructure>(); }

  void InitOnGrid(GridObject& place) override;
  void Tick() override;
  // One more for a new player, as soon as the rules allow it, where it is easily found.
  void ForceSpawnCrystal() { startRoutine(WaitForSpawnCommand()); }

 private:
  void spawnWhatIsDue();
  void SpawnCrystal();
  bool isAdmitted(const HiddenObjectStatic& kind) const;
  Routine<> CreateCrystalObject(std::weak_ptr<HiddenObject> crystal);
  Routine<> WaitForSpawnCommand();

  std::int32_t amountSpawned_ = 0;
  // Essences are rare: so many by this view, and so many that the player had found that day before.
  std::int32_t numEssencesSpawned_ = 0, totalEssencesCollected_ = 0;
  bool forceSpawned_ = false;  // the next one is for a new player
};

}  // namespace quav
