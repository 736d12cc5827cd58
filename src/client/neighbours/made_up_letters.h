#pragma once

#include <optional>
#include <string>

#include "model/player/server_time.h"
#include "model/rules/mail/mail.h"

namespace quav {

class PlayerState;

// The beginning of a key for what is put into the mailbox then. The mailbox has the last key on top, so this
// follows all keys of before, also "letter-" and "purchase-" in older games.
std::string mailKey(ServerTime when);

// What the neighbours write: to welcome who has finished the tutorial, and then once a day. None while no
// letter is due.
std::optional<Mail> makeNextLetter(const PlayerState& player, ServerTime now);

}  // namespace quav
