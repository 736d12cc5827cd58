#include "client/saves/islands_writer.h"

#include <algorithm>

#include "model/player/player_state.h"

namespace quav {

IslandsWriter::IslandsWriter(const PlayerState& player) : islands_(player.getIslands()) {
  std::ranges::reverse(islands_);
  for (const auto& [id, island] : player.retiredIslands) done_.add(island);
  begin();
}

void IslandsWriter::begin() {
  if (islands_.empty()) return;
  written_ = {};
  entities_ = islands_.back()->getSavedItems();
  std::ranges::reverse(entities_);
}

bool IslandsWriter::writeNext() {
  if (islands_.empty()) return false;
  if (!entities_.empty()) {
    written_.add(*entities_.back());
    entities_.pop_back();
    return true;
  }
  done_.add(islands_.back()->toJson(written_));
  islands_.pop_back();
  begin();
  return true;
}

JsonObject IslandsWriter::toJson() const { return JsonObjectBuilder().add("islands", done_).build(); }

}  // namespace quav
