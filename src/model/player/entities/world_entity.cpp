#include "model/player/entities/world_entity.h"

#include "model/catalogue/entities/world_entity_static.h"

namespace quav {

void WorldEntity::jsonKeys(JsonKeys& json) {
  Entity::jsonKeys(json);
  json.key("grid_id", gridId);
  json.key("x", x);
  json.key("y", y);
  flagKey(json, "muted", MUTED_FLAG);
  json.key("volume", volume, 100);
  flagKey(json, "flip", FLIPPED_FLAG);
  json.key("scaleX", scaleX);
  json.key("scaleY", scaleY);
  optionalFlagKey(json, "specialAcquisition", SPECIAL_ACQUISITION_FLAG);
  optionalFlagKey(json, "busy", BUSY_FLAG);
}

void WorldEntity::flagKey(JsonKeys& json, NameView name, Flag flag) {
  bool value = internalFlags & flag;
  json.key(name, value);
  setFlag(flag, value);
}

void WorldEntity::optionalFlagKey(JsonKeys& json, NameView name, Flag flag) {
  bool value = internalFlags & flag;
  json.key(name, value, false);
  setFlag(flag, value);
}

void WorldEntity::internalSetPosition(std::int32_t islandId, std::int32_t newGridId, std::int32_t newX,
                                      std::int32_t newY, bool flip) {
  islandDatabaseId = islandId;
  gridId = static_cast<std::uint8_t>(newGridId);
  x = newX;
  y = newY;
  setFlip(flip);
}

const WorldEntityStatic* WorldEntity::footprint() const {
  return dynamic_cast<const WorldEntityStatic*>(staticData.Object());
}

std::int32_t WorldEntity::getStaticWidth() const {
  const WorldEntityStatic* definition = footprint();
  return definition ? definition->getWidth(islandDatabaseId) : 0;
}

std::int32_t WorldEntity::getStaticHeight() const {
  const WorldEntityStatic* definition = footprint();
  return definition ? definition->getHeight(islandDatabaseId) : 0;
}

}  // namespace quav
