#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

// The view of the grove in which two monsters get an egg. While they wait for it, the nest shows whose it
// will be; then a tap brings it to a hatchery.
//
// Its first result slot is that of the egg, the next two are those of the parents.
class UIBreedingGround final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIBreedingGround>& type) { type.base<UIStructure>(); }
  void DisplayMenu() override;  // not while an egg is on its way
  void CollectQueueIndex(std::int32_t index) override;

 protected:
  void UpdateResultSlotContent() override;
};

}  // namespace quav
