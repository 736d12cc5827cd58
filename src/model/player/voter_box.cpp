#include "model/player/voter_box.h"
#include "base/containers.h"

#include <algorithm>

namespace quav {

void VoterBox::jsonKeys(JsonKeys& json) {
  constexpr const char* votesKey = "votes";
  constexpr const char* latestResetKey = "latestReset";
  constexpr const char* canResetKey = "canReset";
  if (JsonObjectBuilder* writing = json.writing()) {
    JsonArrayBuilder array;
    for (const Vote& vote : votes) array.add(vote.userId).add(vote.islandId);
    writing->add(votesKey, array).add(canResetKey, nextReset.isAfter(didReset));
  } else {
    const JsonArray array = json.reading()->getJsonArray(votesKey);
    for (std::int32_t i = 0, count = array.size(); i < count; i += 2) {
      votes.push_back({array.getString(i).value_or(""), array.getInt(i + 1)});
    }
  }
  json.key("timestamp", nextReset);
  if (json.writing() || json.reading()->containsKey(latestResetKey)) {
    json.key(latestResetKey, didReset);
  } else {  // older boxes only say whether they may be emptied, and say it the wrong way round
    const bool isDone = !json.reading()->containsKey(canResetKey) || json.reading()->getBoolean(canResetKey);
    didReset = isDone ? nextReset : ServerTime();
  }
}

bool VoterBox::canVote(const std::string& userId, std::int32_t island) const {
  return !contains(votes, Vote{userId, island});
}

void VoterBox::addVote(std::string userId, std::int32_t island) {
  while (votes.size() >= MAX_VOTES) votes.pop_front();
  votes.push_back({std::move(userId), island});
}

void VoterBox::reset(ServerTime when) {
  votes.clear();
  didReset = when;
}

}  // namespace quav
