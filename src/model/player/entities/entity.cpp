#include "model/player/entities/entity.h"

#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/rules/roles.h"

namespace quav {

void Entity::jsonKeys(JsonKeys& json) {
  json.key("databasae_id", staticData);
  json.key("instance_id", instanceId);
}

bool Entity::inLimbo() const {
  const IslandStatic* limbo = limboIsland();
  return limbo && limbo->getDatabaseID() == islandDatabaseId;
}

EntityType Entity::getObjectType() const {
  const EntityStatic* definition = staticData;
  return definition ? definition->getType() : EntityType::INVALID;
}

}  // namespace quav
