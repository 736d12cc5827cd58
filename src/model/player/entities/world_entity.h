#pragma once

#include <map>
#include <vector>

#include "model/player/entities/entity.h"
#include "model/player/entities/entity_scale.h"
#include "model/player/server_time.h"

namespace quav {

class PlayerState;
class WorldEntityStatic;

// An entity that stands on a grid: a monster, a structure or a decoration. Its footprint starts at the tile
// (x, y) and grows towards higher coordinates.
class WorldEntity : public Entity {
 public:
  enum Flag : std::int32_t {
    FLIPPED_FLAG = 1,  // mirrored, with width and height swapped
    MUTED_FLAG = 2,
    FAVORITE_FLAG = 4,
    SPECIAL_ACQUISITION_FLAG = 8,  // a gift: it does not raise the price of the next one
    BUSY_FLAG = 16,                // a monster that is out exploring
  };

  WorldEntity() = default;
  WorldEntity(std::int32_t databaseId, std::int32_t instanceId) : Entity(databaseId, instanceId) {}
  void jsonKeys(JsonKeys& json) override;

  // --- where it stands
  void internalSetPosition(std::int32_t islandId, std::int32_t newGridId, std::int32_t newX,
                           std::int32_t newY, bool flip);
  std::int32_t getStaticWidth() const;  // on its island; 0 without a definition
  std::int32_t getStaticHeight() const;
  std::int32_t getFlippedWidth() const { return getFlip() ? getStaticHeight() : getStaticWidth(); }
  std::int32_t getFlippedHeight() const { return getFlip() ? getStaticWidth() : getStaticHeight(); }

  // --- flags
  bool getFlip() const { return internalFlags & FLIPPED_FLAG; }
  bool getMuted() const { return internalFlags & MUTED_FLAG; }
  bool getFavorite() const { return internalFlags & FAVORITE_FLAG; }
  bool isSpecialAcquisition() const { return internalFlags & SPECIAL_ACQUISITION_FLAG; }
  bool isBusy() const { return internalFlags & BUSY_FLAG; }
  void setFlip(bool value) { setFlag(FLIPPED_FLAG, value); }
  void setMuted(bool value) { setFlag(MUTED_FLAG, value); }
  void setFavorite(bool value) { setFlag(FAVORITE_FLAG, value); }
  void setSpecialAcquisition(bool value) { setFlag(SPECIAL_ACQUISITION_FLAG, value); }
  void setBusy(bool value) { setFlag(BUSY_FLAG, value); }
  void setFlag(std::int32_t flag, bool value) {
    internalFlags = value ? internalFlags | flag : internalFlags & ~flag;
  }

  // --- how it sounds and how big it is drawn
  float getFloatScaleX() const { return ScaleToFloat(scaleX); }
  float getFloatScaleY() const { return ScaleToFloat(scaleY); }
  void setFloatScaleX(float scale) { scaleX = FloatToScale(scale); }
  void setFloatScaleY(float scale) { scaleY = FloatToScale(scale); }

  // Starts whatever it makes for the player anew.
  virtual void reset(PlayerState& /*player*/, ServerTime /*time*/) {}

  std::uint8_t gridId = 0;  // moved through the player state, which keeps the grids in step
  std::int32_t x = 0;
  std::int32_t y = 0;
  std::int32_t internalFlags = 0;
  std::int32_t volume = 100;
  std::uint8_t scaleX = 64;
  std::uint8_t scaleY = 64;

 protected:
  // Reads and writes one flag as a boolean of its own.
  void flagKey(JsonKeys& json, NameView name, Flag flag);
  void optionalFlagKey(JsonKeys& json, NameView name, Flag flag);  // clear when absent

 private:
  const WorldEntityStatic* footprint() const;
};

using WorldEntityPtr = std::shared_ptr<WorldEntity>;
using WorldEntityMap = std::map<std::int32_t, WorldEntityPtr>;  // by instance id

// Those of some entities that are of one class, such as monsters.
template <class T>
std::vector<std::shared_ptr<T>> only(const std::vector<WorldEntityPtr>& entities) {
  std::vector<std::shared_ptr<T>> found;
  for (const WorldEntityPtr& entity : entities) {
    if (auto one = std::dynamic_pointer_cast<T>(entity)) found.push_back(std::move(one));
  }
  return found;
}

// An entity as it stands in a save, on the island that holds it.
template <class T>
std::shared_ptr<T> createEntity(int dataFormat, const JsonObject& json, std::int32_t islandId) {
  auto entity = std::make_shared<T>();
  entity->islandDatabaseId = islandId;
  readRecord(*entity, dataFormat, json);
  return entity;
}

}  // namespace quav
