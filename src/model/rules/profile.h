#pragma once

#include <cstdint>
#include <string>

namespace quav {

class PlayerInfo;

// Whom the screens show: the player, or the friend whom the player visits.

const PlayerInfo& shownProfile();             // an empty one before there is any player
std::int64_t getPlayerItem(std::int32_t id);  // how many of an item that player holds
// What stores and the support are told; they know these texts for a player who is not there yet.
std::string getPlayerUserID();
std::string getPlayerFriendCode();

void updatePlayerName(const std::string& name);  // the player's own, at once; no server hears of it

}  // namespace quav
