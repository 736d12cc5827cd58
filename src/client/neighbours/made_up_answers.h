#pragma once

#include <memory>

namespace quav {

class PlayerState;
class ServerCommandQueue;

// What a server says to a batch that this player has done, as commands for the player: somebody's stall, the
// mail, or what nobody asked for but is due, such as the airship's next order. The world that it tells of is
// small, with a few neighbours. A game without a server answers itself, and the practice server says the
// same.
std::shared_ptr<ServerCommandQueue> answerTo(ServerCommandQueue& batch, const PlayerState& player);

}  // namespace quav
