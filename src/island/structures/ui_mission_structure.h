#pragma once

#include <string>

#include "island/structures/ui_structure.h"

namespace quav {

enum class HudFeature;

// The view of a structure that does one thing at a time, which its menu begins, and whose finds the player is
// shown before they are collected: the deconstructor and the wishing well, and the cave.
class UIMissionStructure : public UIStructure {
 public:
  static void describe(TypeBuilder<UIMissionStructure>& type);

  bool isOnMission() const;  // until what comes of it is collected

  void DisplayMenu() override;     // none during a mission
  void CollectRewards() override;  // shows them, and asks
  void ForceCollectRewards();
  void OnDestroyed() override;

 protected:
  bool isInUse() const override { return isWorking(); }
  void UpdateCraftingProgress() override;

 private:
  void CollectRewardsAtIndex(std::int32_t) override { CollectRewards(); }
  Routine<> payOut(InventoryEntityList rewards);

  // --- from the template
  std::string rewardMenu_;
  HudFeature hudFeature_{};         // its button at the side, while something can be collected
  bool asksBeforePlacing_ = false;  // a decoration that was won
};

}  // namespace quav
