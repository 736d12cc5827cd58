#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace quav {

class PlayerState;
class Quest;
class RNG;
class ServerTime;

// Quests that only a server makes up. Their ids are the server's own: negative, as of all that is made for
// one player, and far from those that the player's commands give out.

// What they are drawn from: the same for the same player at the same moment. Use one for all of a moment, or
// they will be alike.
RNG diceFor(const PlayerState& player, ServerTime when);

// What an airship wants next: an order for itself, whose parts have orders of their own. Players of that
// level can make it.
std::map<std::int32_t, std::shared_ptr<Quest>> makeAirshipOrder(std::int32_t level, std::int32_t airshipId,
                                                                ServerTime when, RNG& dice);
// So many new ones, until the next day begins. They start after a pause, in seconds.
std::vector<std::shared_ptr<Quest>> makeDailyQuests(const PlayerState& player, std::int32_t count,
                                                    ServerTime when, RNG& dice, std::int64_t pause = 0);

}  // namespace quav
