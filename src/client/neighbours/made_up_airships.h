#pragma once

#include "model/player/server_time.h"

namespace quav {

class PlayerMarket;
class PlayerState;
struct GameOrderHelpFriend;
struct Neighbour;

// Those who live next door help with the airship, and are glad of help with theirs.

void loadAirshipOf(const Neighbour& neighbour, PlayerState& home, ServerTime now);  // with its order
// What they ask for, and what they have got of it.
void askForHelp(const Neighbour& neighbour, PlayerMarket& stall, ServerTime now);
// Takes what the player brings. False when nobody wants it any more.
bool takeHelp(const GameOrderHelpFriend& help, ServerTime now);

// Brings what the player has asked for, after a while.
void helpWithAirship(const PlayerState& player, PlayerMarket& stall, ServerTime now);

}  // namespace quav
