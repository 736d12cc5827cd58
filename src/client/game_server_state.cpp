#include "client/game_server_state.h"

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

const Offer* GameServerState::getCoupon(int /*couponId*/) const { return nullptr; }

}  // namespace quav
