#pragma once

#include <cstdint>
#include <vector>

#include "engine/math.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class ProgressBar;
class UIMonster;

// How many of the hotel's beds are taken, and how many would be with those whom the player has chosen.
class HotelCapacityWidget final : public Component {
 public:
  static void describe(TypeBuilder<HotelCapacityWidget>& type);

  void UpdateCapacity();
  void SetNewStoringQuantity(const std::vector<Ref<UIMonster>>& guests);
  bool isOverfull() const { return totalStoring_ > maxCapacity_; }

  void OnStarted() override;

 private:
  void show(ProgressBar& bar, std::int32_t beds) const;

  std::int32_t usedCapacity_ = 0, maxCapacity_ = 0, totalStoring_ = 0;  // beds
  Color defaultTint_;
  Ref<ProgressBar> presetCapacity_, additionalCapacity_;
  Ref<Label> capacityLabel_;
};

}  // namespace quav
