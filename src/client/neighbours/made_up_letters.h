#pragma once

#include <optional>

#include "model/player/server_time.h"
#include "model/rules/mail/mail.h"

namespace quav {

class PlayerState;

// What the neighbours write: to welcome who has finished the tutorial, and then once a day. None while no
// letter is due.
std::optional<Mail> makeNextLetter(const PlayerState& player, ServerTime now);

}  // namespace quav
