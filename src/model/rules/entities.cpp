#include "model/catalogue/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/game_server_state_base.h"

namespace quav {

std::vector<std::shared_ptr<WorldEntity>> GameServerStateBase::findEntities(const EntityStatic& entry,
                                                                            std::int32_t islandId) const {
  if (!activePlayer) return {};
  std::vector<std::shared_ptr<WorldEntity>> found = activePlayer->getIslandItems(islandId);
  std::erase_if(found,
                [&](const auto& entity) { return entity->getEntityDatabaseID() != entry.getDatabaseID(); });
  return found;
}

std::int32_t GameServerStateBase::countEntities(const EntityStatic& entry, std::int32_t islandId) const {
  return static_cast<std::int32_t>(findEntities(entry, islandId).size());
}

}  // namespace quav
