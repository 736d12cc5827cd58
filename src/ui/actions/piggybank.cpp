#include "ui/actions/piggybank.h"

#include "client/game_server_state.h"
#include "commands/inventory/piggybank.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/roles.h"

namespace quav {

std::shared_ptr<GamePiggybankCollect> piggybankCommand(const std::string& mailId) {
  const GameServerState& game = GameServerState::Instance();
  const std::int64_t coins = game.activePlayer->inventory.count(tuning().piggybankCoin.Id());
  const auto breaking = game.command<GamePiggybankCollect>(tuning().piggybankHammer.Id(), coins, mailId);
  breaking->setOffer(findStrongestOffer(*breaking, CouponType::DIAMOND_MULTIPLIER, false));
  return breaking;
}

std::int64_t diamondsFrom(GamePiggybankCollect& breaking) {
  for (const InventoryEntityPtr& reward : breaking.reward(*GameServerState::Instance().activePlayer)) {
    if (isDiamonds(*reward)) return reward->count;
  }
  return 0;
}

}  // namespace quav
