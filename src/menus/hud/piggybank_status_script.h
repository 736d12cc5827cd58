#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class Label;
class TweenScale;

// How many diamonds are in the piggy bank. It comes for a moment whenever there is a good deal more.
class PiggybankStatusScript final : public Component {
 public:
  static void describe(TypeBuilder<PiggybankStatusScript>& type);

  void ShowPiggybank();
  void OnStarted() override;
  void OnFrame() override;

 private:
  void itemsChanged(const InventoryEntityList& items);
  void UpdateCapacity();
  void slide(bool in);

  std::int64_t threshhold_ = 10'000'000;  // coins
  Ref<Label> capacityLabel_;
  Ref<TweenScale> vaultScaleTween_;

  std::int64_t currentCoins_ = 0;
  double leavesAt_ = -1;  // below 0 while it is away
};

}  // namespace quav
