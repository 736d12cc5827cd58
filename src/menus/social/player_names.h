#pragma once

#include <cstdint>
#include <string>

namespace quav {

// How menus call a player, who may not have chosen a name, what the player says, and how far they have come.
std::string playerName(const std::string& displayName, const char* nameless = "DEFAULT_PLAYER_NAME");
std::string playerMessage(const std::string& displayMessage);
std::string playerLevel(std::int32_t level);

}  // namespace quav
