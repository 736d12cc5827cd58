#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "model/player/inventory.h"
#include "model/player/world_entity.h"

namespace quav {

// One player's game. So far it holds what the catalogue's prices and offers ask about.
class PlayerState {
 public:
  Inventory& getInventory() { return inventory_; }
  const Inventory& getInventory() const { return inventory_; }

  std::map<std::int32_t, std::vector<std::shared_ptr<WorldEntity>>> placed;  // by island

 private:
  Inventory inventory_;
};

}  // namespace quav
