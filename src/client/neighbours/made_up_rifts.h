#pragma once

#include "model/player/server_time.h"
#include "model/rules/replies/server_replies.h"

namespace quav {

// When the rift opens, which only a server decides: each day for another kind of monster.
ResponseScheduleData makeRiftSchedules(ServerTime now);

// Tells this game's own rift, once a day. A game without a server does so, and a server for its own checks.
void announceRifts(ServerTime now);

}  // namespace quav
