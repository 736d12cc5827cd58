#pragma once

#include "foundation/support/csr_support.h"

namespace quav {

// What helps the support to understand a player's state: the account and save files of `report.userGameId`,
// purchases, the game as it is now, the device and the last lines of the log.
void attachFacts(CSRReport& report);

// Sends what the player has written, with all of that.
void SendCSRData(CSRReport report, CSRSupport::CSRResponse onResponse = {});

}  // namespace quav
