#pragma once

#include <optional>

#include "island/camera_scroller.h"
#include "island/structures/ui_structure.h"

namespace quav {

// The player's main building, which has the beds of the monsters.
class UICastle final : public UIStructure {
 public:
  static void describe(TypeBuilder<UICastle>& type) { type.base<UIStructure>(); }

  std::string GetUpgradeStat() const override;  // beds
  void OnUpgrade() override;                    // there is room for another favourite
  bool hasGrown() const;                        // and a tap shows it

  // Its menu leads to the back of the island. Afterwards the player goes on where they were.
  void DisplayMenu() override;
  void Deselect() override;

 protected:
  bool keepsProgressBar() const override { return true; }

 private:
  struct Visit {
    CameraScroller::View before, here;
  };
  std::optional<Visit> visit_;
};

}  // namespace quav
