#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "model/player/entities/world_entity.h"

namespace quav {

class GridStatic;

namespace Game {  // the island's picture has a grid of its own

// One rectangle of ground of a player's island, and what stands on it. Each tile knows whether it is closed,
// which entity covers it, and a path id.
class Grid {
 public:
  enum class TileStatus { Open = 0, Occupied = 1, Disabled = 2 };
  static constexpr std::int32_t OBJID_INVALID = 0;

  explicit Grid(const GridStatic& staticData);

  const GridStatic& getStaticData() const { return *staticData; }
  std::int32_t getGridId() const;
  std::int32_t getWidth() const;
  std::int32_t getHeight() const;

  // --- entities
  const WorldEntityMap& getEntities() const { return entityMap; }
  WorldEntityPtr findInstanceItem(std::int32_t instanceId) const;  // none when it is not here
  void addEntity(const WorldEntityPtr& entity);                    // where it wants to stand, free or not
  void removeEntity(const WorldEntity& entity);

  // --- free ground. `width` and `height` swap when flipped; tiles under `ignoreObjID` count as free.
  TileStatus getStatus(std::int32_t x, std::int32_t y) const;
  bool isOpen(std::int32_t originX, std::int32_t originY, std::int32_t width, std::int32_t height, bool flip,
              std::int32_t ignoreObjID) const {
    return checkStatus(TileStatus::Open, originX, originY, width, height, flip, ignoreObjID);
  }
  // The first place, as x and y, where so much is free.
  std::optional<std::pair<std::int32_t, std::int32_t>> findOpen(std::int32_t width, std::int32_t height,
                                                                bool flip) const;
  bool checkStatus(TileStatus status, std::int32_t originX, std::int32_t originY, std::int32_t width,
                   std::int32_t height, bool flip, std::int32_t ignoreObjID) const;

  // --- single tiles, row after row
  std::int32_t to1D(std::int32_t x, std::int32_t y) const { return x + y * getWidth(); }
  std::int32_t GetObjID(std::int32_t index) const;
  void SetObjID(std::int32_t index, std::int32_t objId);
  std::int32_t GetPathID(std::int32_t index) const;
  void SetPathID(std::int32_t index, std::int32_t pathId);
  bool GetIsClosed(std::int32_t index) const;
  void SetIsClosed(std::int32_t index, bool closed);
  // A whole rectangle; nothing when it passes the right or the upper edge.
  void SetObjID(std::int32_t objId, std::int32_t originX, std::int32_t originY, std::int32_t width,
                std::int32_t height);

 private:
  void cover(const WorldEntity& entity, std::int32_t objId);

  const GridStatic* staticData;
  WorldEntityMap entityMap;
  std::vector<std::uint32_t> tiles;
};

}  // namespace Game
}  // namespace quav
