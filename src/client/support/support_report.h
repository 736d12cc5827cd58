#pragma once

#include "foundation/support/csr_support.h"
#include "json/json_object.h"

namespace quav {

class GameServerState;

// What helps the support to understand a player's state: the account and save files of `report.userGameId`,
// purchases, the game as it is now, the device and the last lines of the log.
void attachFacts(CSRReport& report);

// Sends what the player has written, with all of that.
void SendCSRData(CSRReport report, CSRSupport::CSRResponse onResponse = {});

// The game as it is now. Nothing in it lets anybody act as the player.
JsonObject describeGame(const GameServerState& game);

}  // namespace quav
