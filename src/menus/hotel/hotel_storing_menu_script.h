#pragma once

#include "engine/tween/tweens.h"
#include "ui/core/menu_script.h"

namespace quav {

class HotelCapacityWidget;
class SpriteWidget;

// Stands beside the island while the player chooses who goes to the hotel, and says whether the beds suffice.
// The target is the view of the hotel.
class HotelStoringMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<HotelStoringMenuScript>& type);
  void Init() override;
  void CloseMenu() override;  // ends the choice
  void AndroidBackPressed() override { CloseMenu(); }

 private:
  void hotel_OnEntitySelectionUpdated();
  void SetOverflowWarningVisible(bool visible);

  Ref<HotelCapacityWidget> capacityWidget_;
  Ref<Label> label_;
  Ref<SpriteWidget> warningIcon_;
};

}  // namespace quav
