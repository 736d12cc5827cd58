#pragma once

namespace quav {

// What kind of thing a catalogue entry is.
enum class EntityType : int {
  INVALID = 0,
  GENERIC = 1,
  MONSTER = 2,
  STRUCTURE = 3,
  OBSTACLE = 4,
  NURSERY = 5,
  CASTLE = 6,
  DECORATION = 7,
  LOOT_TABLE = 8,
  RECIPE = 9,
  PORTRAIT = 10,
  LOOT_BAG = 11,
  SPINNERBOARD = 12,
};

// Four kinds of entry are structures.
constexpr bool isStructure(EntityType type) {
  return type >= EntityType::STRUCTURE && type <= EntityType::CASTLE;
}

}  // namespace quav
