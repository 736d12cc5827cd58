#pragma once

#include <memory>
#include <vector>

#include "model/player/island.h"

namespace quav {

class PlayerState;

// The islands of a save, put together entity by entity, so that no frame has to wait for a large player.
// Nothing of the player may change meanwhile.
class IslandsWriter {
 public:
  explicit IslandsWriter(const PlayerState& player);

  bool writeNext();  // false when there is nothing left
  JsonObject toJson() const;

 private:
  void begin();  // with the next island

  std::vector<std::shared_ptr<Island>> islands_;  // the one that is being written comes last
  std::vector<WorldEntityPtr> entities_;          // of that one, the next one last
  EntityArrays written_;
  JsonArrayBuilder done_;
};

}  // namespace quav
