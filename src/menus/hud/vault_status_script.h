#pragma once

#include <cstdint>
#include <vector>

#include "engine/math.h"
#include "engine/scene/component.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class CollectedItem;
class Label;
class ProgressBar;
class TweenScale;

// The places of the player's vault, and whether few or hardly any are left.
struct VaultCapacity {
  enum class Room { plenty, little, none };

  std::int32_t used = 0, capacity = 0;
  Room room() const;
};
VaultCapacity vaultCapacity();
// How many are used, as a text and as a bar in the colour of the room that is left.
void showCapacity(const VaultCapacity& vault, Label& label, ProgressBar& bar,
                  const std::vector<Color>& colors);

// How full the vault is. It comes when something flies into it, and leaves when the last has landed.
class VaultStatusScript : public Component {
 public:
  static void describe(TypeBuilder<VaultStatusScript>& type);

  void expect(CollectedItem& item);

  void OnFrame() override;

 private:
  void UpdateCapacity();

  InventoryEntityList inFlight_;  // the player has them already
  double lastCollection_ = -1;    // when; below 0 once that was long ago
  std::int32_t shown_ = 0;        // how many places, since it came

  std::vector<Color> colors_;  // of the bar, by the room that is left
  Ref<Label> capacityLabel_;
  Ref<ProgressBar> capacityBar_;
  Ref<TweenScale> vaultScaleTween_;
};

}  // namespace quav
