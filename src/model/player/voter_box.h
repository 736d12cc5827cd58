#pragma once

#include <deque>
#include <string>

#include "model/player/server_time.h"

namespace quav {

// The islands that a player has voted for lately, each once until the server lets the box be emptied.
class VoterBox {
 public:
  static constexpr std::size_t MAX_VOTES = 250;

  VoterBox() = default;
  VoterBox(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  bool canVote(const std::string& userId, std::int32_t island) const;
  void addVote(std::string userId, std::int32_t island);  // a full box forgets its oldest
  std::size_t voteCount() const { return votes.size(); }

  bool checkCanReset(ServerTime when) const {
    return when.isEqualOrAfter(nextReset) && nextReset.isAfter(didReset);
  }
  void reset(ServerTime when);

  ServerTime nextReset, didReset;

 private:
  struct Vote {
    std::string userId;
    std::int32_t islandId;
    bool operator==(const Vote&) const = default;
  };

  std::deque<Vote> votes;  // oldest first
};

}  // namespace quav
