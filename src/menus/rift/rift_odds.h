#pragma once

#include <cstdint>
#include <vector>

#include "model/catalogue/entities/chromatic_color.h"

namespace quav {

class MonsterStatic;
class WorldEntity;

// What may come of sending a monster into the rift, worked out for the player to see. Chances are parts of a
// billion. The rift itself decides when the monster sets out.

inline constexpr std::int32_t certainty = 1'000'000'000;

struct RiftForm {
  const MonsterStatic* monster = nullptr;
  std::int32_t chance = 0;
  std::int32_t seconds = 0;  // until it is back
};

struct RiftOdds {
  std::vector<RiftForm> forms;                       // in the order of the rift's table
  std::int32_t failedSeconds = 0;                    // until it is back as it was
  const RiftForm* form(ChromaticColor color) const;  // the first; none when the rift has no such colour
};
RiftOdds riftOdds(const WorldEntity& rift, const WorldEntity& monster);

// Each item adds the step to the chance.
std::int32_t raisedChance(std::int64_t chance, std::int64_t count, std::int64_t step);  // at most certainty
std::int32_t itemsToCertainty(std::int32_t chance, std::int32_t step);                  // as many as it takes
std::int32_t itemsWithinCertainty(std::int32_t chance, std::int32_t step);  // as many as are not too many

// A whole percentage, never more than the chance.
constexpr int percentOf(std::int32_t chance) { return chance / (certainty / 100); }

}  // namespace quav
