#pragma once

#include <cstdint>

namespace quav {

class PlayerState;

// What a player's level takes and gives.

std::int32_t getPlayerLevel();                      // of whom the screens show; 1 without a player
std::int32_t xpToLevel(const PlayerState& player);  // what it takes to leave the current level

// --- slots of the hatchery, by the player's level; the current count when nothing fits
std::int32_t newHatcherySlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel);  // more than now
std::int32_t getCorrectSlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel);  // as many or more

}  // namespace quav
