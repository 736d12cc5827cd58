#pragma once

#include "model/json_keys.h"

namespace quav {

// The two monsters that were last bred in one structure; all by their instance ids.
struct LastBreedingCombinations {
  void jsonKeys(JsonKeys& json) {
    json.key("breeding_structure_id", breedingStructureId);
    json.key("monster_1", monsterId1);
    json.key("monster_2", monsterId2);
  }

  std::int32_t breedingStructureId = -1;
  std::int32_t monsterId1 = -1;
  std::int32_t monsterId2 = -1;
};

}  // namespace quav
