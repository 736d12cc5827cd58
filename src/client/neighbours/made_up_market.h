#pragma once

#include <memory>

#include "model/player/server_time.h"

namespace quav {

class NewsPaper;
class PlayerMarket;
struct MarketBuyCommand;
struct Neighbour;

// The market of a game that no other players have joined: the neighbours sell something new every now and
// then.

std::shared_ptr<PlayerMarket> stallOf(const Neighbour& neighbour, ServerTime now);
std::shared_ptr<NewsPaper> makeNewsPaper(ServerTime now);  // of all that they still have
// Takes what is bought off the neighbour's stall. False when it is not there any more.
bool takeFromStall(const MarketBuyCommand& purchase, ServerTime now);
void refillStalls();  // with all that was bought

}  // namespace quav
