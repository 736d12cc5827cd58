#pragma once

#include <cstdint>

namespace quav {

class PlayerMarket;
class PlayerState;
struct MarketListing;

// A player's own stall at the market.

bool isMarketOpen(const PlayerState& player);  // whether the player has come far enough for it
const MarketListing* findListing(const PlayerState& player, std::int32_t slot);  // none when it is free

// For commands that run, which cannot do without it.
PlayerMarket& requireMarket(const PlayerState& player);
MarketListing& requireListing(const PlayerState& player, std::int32_t slot);

}  // namespace quav
