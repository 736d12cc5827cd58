#pragma once

#include "model/player/player_state.h"

namespace quav {

// What the content calls the things that tests play with.
inline constexpr std::int32_t homeIsland = 1, otherIsland = 2;
inline constexpr std::int32_t xp = 3, coins = 4, piggybankCoin = 10, mango = 50;
inline constexpr std::int32_t monsterKind = 200, pipfrond = 200, bombu = 201, redMonster = 220;
inline constexpr std::int32_t castle = 300, breedingGround = 301, airship = 307, rift = 311, teleporter = 353;
inline constexpr std::int32_t decoration = 400;

inline constexpr auto inventory = PlayerState::InventoryType::Default;
inline constexpr auto escrow = PlayerState::InventoryType::Escrow;

}  // namespace quav
