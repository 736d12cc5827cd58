#pragma once

#include <memory>

#include "menus/monsters/monster_card.h"

namespace quav {

class DraggableToGrid;

// A monster that sleeps in the hotel. Its picture can be pulled out onto the island.
class HotelEntryScript final : public MonsterCard {
 public:
  static void describe(TypeBuilder<HotelEntryScript>& type);
  void Init(std::shared_ptr<Monster> shown);

  std::shared_ptr<Monster> monster;
  Ref<DraggableToGrid> draggableToGrid;
};

}  // namespace quav
