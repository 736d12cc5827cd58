#pragma once

#include <array>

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
constexpr auto enumNames(EntityType) {
  return std::array{"INVALID",    "GENERIC",    "MONSTER", "STRUCTURE", "OBSTACLE", "NURSERY",     "CASTLE",
                    "DECORATION", "LOOT_TABLE", "RECIPE",  "PORTRAIT",  "LOOT_BAG", "SPINNERBOARD"};
}

// Four kinds of entry are structures.
constexpr bool isStructure(EntityType type) {
  return type >= EntityType::STRUCTURE && type <= EntityType::CASTLE;
}

}  // namespace quav
