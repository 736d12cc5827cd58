#include "client/game_server_state.h"

#include "commands/framework/server_command.h"
#include "foundation/device/client_version.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

std::unique_ptr<GameServerState>& instance() {
  static std::unique_ptr<GameServerState> one;
  return one;
}

}  // namespace

GameServerState::GameServerState() {
  if (const std::int32_t revision = ClientVersion::Revision(); revision > 0) clientVersion = revision;
}

GameServerState& GameServerState::Instance() {
  if (!instance()) instance().reset(new GameServerState);
  return *instance();
}

bool GameServerState::InstanceExists() { return instance() != nullptr; }
void GameServerState::Initialize() { instance().reset(); }

std::string GameServerState::getClientHash() const { return ClientVersion::Hash(); }

// Somebody has asked before whether the player may. Who has not still gets the command run, and a warning.
void GameServerState::processGameCommandInternal(ServerCommand& command) {
  if (isForFrontEnd) {
    const ValidationCode code = command.valid(*activePlayer);
    if (code != ValidationCode::SUCCESS) {
      debugPrintWarningCommand(
          fmt::format("{} runs in spite of {}", command.commandName(), static_cast<int>(code)));
    }
  }
  command.executed = true;
  command.internalProcess(*activePlayer);
}

void GameServerState::AllDataReady(int newStaticDataVersion) {
  staticDataVersion = newStaticDataVersion;
  staticData = GameStaticState::BuildFromDataRuntime();
  // Definitions find each other through the current catalogue, so it must be that first.
  staticData->checkVersionAvailability();
  staticData->hackItemLevelsFromRecipes();
}

}  // namespace quav
