#pragma once

#include <array>

#include "island/structures/ui_structure.h"

namespace quav {

// A structure that the player crafts in: a farm, whose items each have a timer of their own, or a factory,
// which makes one after the other.
class UIStructureConstructor : public UIStructure {
 public:
  enum class ConstructorType {
    Generic,
    Bakery,
    Masher,
    Juicer,
    Apothecary,
    CandyFactory,
    ToyFactory,
    Tailor,
    Workshop,
    Jewler,
    FruitTree,
    GardenPatch,
    Weavers,
    Bog,
    IceMachine,
    HerbGarden,
    CostumeTrunk,
  };

  static void describe(TypeBuilder<UIStructureConstructor>& type);

  ConstructorType constructorType = ConstructorType::Generic;  // decides the order of its recipes

  void DisplayMenu() override;

 protected:
  bool isInUse() const override { return isWorking(); }
  bool showsProgressBar() const override { return false; }
  bool soundsWhenDone() const override { return false; }  // too much is made here
};

constexpr auto enumNames(UIStructureConstructor::ConstructorType) {
  return std::array{"Generic",    "Bakery", "Masher",     "Juicer",     "Apothecary",  "CandyFactory",
                    "ToyFactory", "Tailor", "Workshop",   "Jewler",     "FruitTree",   "GardenPatch",
                    "Weavers",    "Bog",    "IceMachine", "HerbGarden", "CostumeTrunk"};
}

}  // namespace quav
