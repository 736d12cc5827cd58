#pragma once

#include <memory>

namespace quav {

class PlayerState;
class ServerCommand;
struct GameVerifyPurchase;

// What a server says to a receipt, where no shop can be asked whether it is good: it sends what was bought,
// with the offer under which it was, and each receipt counts once.
std::shared_ptr<ServerCommand> answerToReceipt(const GameVerifyPurchase& purchase, const PlayerState& player);

// The token for the starter pack, once the player knows their way about. None when it is not due.
std::shared_ptr<ServerCommand> offerStarterPack(const PlayerState& player);

}  // namespace quav
