#pragma once

#include <memory>
#include <string>

namespace quav {

class GameServerState;
class VykServerMasterText;

// What the server has answered: an array of objects, each of which goes to whoever it concerns. One that
// cannot be read or handled hides no other, but such an answer does not count as one: the request is sent
// again later.
void handleServerResponse(GameServerState& game, const std::string& text);

// The server's texts, which everybody finds by their keys from then on.
void setMTF(GameServerState& game, std::shared_ptr<VykServerMasterText> texts);

}  // namespace quav
