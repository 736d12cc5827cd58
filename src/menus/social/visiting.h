#pragma once

#include <cstdint>
#include <string>

namespace quav {

// Takes the player to somebody's island, from whatever menu: all close, and a banner with the host's name
// stays until the server has answered. Without an id it is anybody's. False when the player may not go there.
bool visitPlayer(const std::string& userId, std::int32_t islandId, const std::string& hostName,
                 bool showsError = true);

}  // namespace quav
