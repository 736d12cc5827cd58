#include "model/rules/market/stall.h"

#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/roles.h"

namespace quav {

bool isMarketOpen(const PlayerState& player) {
  const EntityStatic* market = tuning().market;
  return !market || player.info.level >= market->level;
}

const MarketListing* findListing(const PlayerState& player, std::int32_t slot) {
  if (!player.market) return nullptr;
  const auto found = player.market->listings.find(slot);
  return found == player.market->listings.end() ? nullptr : &found->second;
}

PlayerMarket& requireMarket(const PlayerState& player) {
  if (!player.market) throw NotFoundError("the player has no market");
  return *player.market;
}

MarketListing& requireListing(const PlayerState& player, std::int32_t slot) {
  const MarketListing* listing = findListing(player, slot);
  if (!listing) throw NotFoundError(fmt::format("nothing is offered in slot {}", slot));
  return const_cast<MarketListing&>(*listing);
}

}  // namespace quav
