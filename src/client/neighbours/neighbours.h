#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace quav {

class Friend;
class PlayerInfo;
class PlayerState;

// Who lives next door where nobody else plays: without a server, and on the practice server. Their islands
// can be visited like those of real players.
struct Neighbour {
  const char* userId;
  const char* friendCode;
  const char* name;
  const char* message;
  std::int32_t level;  // which says who can live with them
  std::int32_t likes;  // that their island gets each week
};

std::span<const Neighbour> neighbours();
const Neighbour* findNeighbour(std::string_view userId);  // none when it is somebody else

std::shared_ptr<Friend> friendOf(const Neighbour& neighbour);
std::shared_ptr<PlayerInfo> profileOf(const Neighbour& neighbour);
std::shared_ptr<PlayerState> homeOf(const Neighbour& neighbour);  // as a visitor finds it

}  // namespace quav
