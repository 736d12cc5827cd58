#include "client/game_server_state.h"

#include "commands/framework/metrics_data.h"
#include "commands/framework/server_command.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

std::unique_ptr<GameServerState>& instance() {
  static std::unique_ptr<GameServerState> one;
  return one;
}

}  // namespace

GameServerState& GameServerState::Instance() {
  if (!instance()) instance().reset(new GameServerState);
  return *instance();
}

bool GameServerState::InstanceExists() { return instance() != nullptr; }
void GameServerState::Initialize() { instance().reset(); }

const Offer* GameServerState::getCoupon(int couponId) const {
  if (!couponList) return nullptr;
  const auto& coupons = couponList->coupons;
  auto found = coupons.find(couponId);
  const PlayerStateStatic* tuning = staticData ? staticData->getPlayerStaticState() : nullptr;
  if (found == coupons.end() && tuning) found = coupons.find(tuning->getDefaultOfferId());
  return found == coupons.end() ? nullptr : found->second.get();
}

std::int32_t GameServerState::getPlayerLevel() const { return uiPlayer ? uiPlayer->getLevel() : 1; }

void GameServerState::setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player) {
  GameServerStateBase::setupServerStateForNewPlayer(player);
  player->info.setStaticDataVersion(getStaticDataVersion());
  player->info.setClientVersion(getClientVersion());
  player->info.setClientHash(getClientHash());
}

// Somebody has asked before whether the player may. Who has not still gets the command run, and a warning.
MetricsData& GameServerState::processGameCommandInternal(ServerCommand& command) {
  static MetricsData noMetrics;
  if (isForFrontEnd) {
    const ValidationCode code = command.valid(*activePlayer);
    if (code != ValidationCode::SUCCESS) {
      debugPrintWarningCommand(fmt::format("{} runs in spite of {}", command.commandName(), static_cast<int>(code)));
    }
  }
  command.executed = true;
  command.internalProcess(*activePlayer, noMetrics);
  return noMetrics;
}

void GameServerState::AllDataReady(int newStaticDataVersion) {
  staticDataVersion = newStaticDataVersion;
  staticData = GameStaticState::BuildFromDataRuntime();
  // Definitions find each other through the current catalogue, so it must be that first.
  staticData->checkVersionAvailability();
  staticData->hackItemLevelsFromRecipes();
}

}  // namespace quav
