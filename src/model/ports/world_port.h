#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "model/ports/port.h"

namespace quav {

// The island that the player sees.
class WorldPort : public Port<WorldPort> {
 public:
  virtual void SyncUI() {}           // shows the shown player's currencies and level
  virtual void SyncPlayerState() {}  // the player is another object now: reads everything again
  virtual void SetInputEnabled(bool /*enabled*/) {}
  // The island and its camera feel no touch while anybody keeps what this gives.
  virtual std::shared_ptr<void> holdTouches() { return nullptr; }
  virtual void LoadIsland(std::int32_t /*islandId*/, bool /*showContextAfter*/) {}
  // Calls `covered` once nothing can be seen, and `completed` when everything can be seen again.
  virtual void transition(const std::function<void()>& covered, const std::function<void()>& completed) {
    covered();
    completed();
  }
};

}  // namespace quav
