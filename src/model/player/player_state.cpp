#include "model/player/player_state.h"

namespace quav {

PlayerState::PlayerState() = default;
PlayerState::~PlayerState() = default;

std::vector<WorldEntityPtr> PlayerState::getIslandItems(std::int32_t islandId) const {
  std::vector<WorldEntityPtr> items;
  for (const auto& [instanceId, entity] : worldEntityMap) {
    if (entity->getIslandDatabaseID() == islandId) items.push_back(entity);
  }
  return items;
}

}  // namespace quav
