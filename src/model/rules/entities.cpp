#include "model/catalogue/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/game_server_state_base.h"

namespace quav {

std::vector<std::shared_ptr<WorldEntity>> GameServerStateBase::findEntities(const EntityStatic& entry,
                                                                            std::int32_t islandId) const {
  std::vector<std::shared_ptr<WorldEntity>> found;
  if (!activePlayer) return found;
  const auto island = activePlayer->placed.find(islandId);
  if (island == activePlayer->placed.end()) return found;
  for (const auto& entity : island->second) {
    if (entity->getEntityDatabaseID() == entry.getDatabaseID()) found.push_back(entity);
  }
  return found;
}

std::int32_t GameServerStateBase::countEntities(const EntityStatic& entry, std::int32_t islandId) const {
  return static_cast<std::int32_t>(findEntities(entry, islandId).size());
}

}  // namespace quav
