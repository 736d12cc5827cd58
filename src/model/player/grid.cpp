#include "model/player/grid.h"

#include "model/catalogue/islands/grid_static.h"

namespace quav::Game {
namespace {

// The parts of a tile's word. Its highest bit belongs to nobody.
struct Bits {
  int shift;
  std::uint32_t mask;

  std::uint32_t get(std::uint32_t word) const { return word >> shift & mask; }
  void set(std::uint32_t& word, std::int32_t value) const {
    word = (word & ~(mask << shift)) | (static_cast<std::uint32_t>(value) & mask) << shift;
  }
};
constexpr Bits isClosed{0, 1}, objectId{1, 0x3FFFFF}, pathId{23, 0xFF};

}  // namespace

Grid::Grid(const GridStatic& staticData)
    : staticData(&staticData), tiles(std::size_t{staticData.width} * staticData.height) {
  const std::size_t known = std::min(tiles.size(), staticData.placeableTiles.size());
  for (std::size_t i = 0; i < known; ++i) isClosed.set(tiles[i], staticData.placeableTiles[i]);
}

std::int32_t Grid::getGridId() const { return staticData->gridId; }
std::int32_t Grid::getWidth() const { return staticData->width; }
std::int32_t Grid::getHeight() const { return staticData->height; }

// --- single tiles

std::int32_t Grid::GetObjID(std::int32_t index) const {
  return static_cast<std::int32_t>(objectId.get(tiles.at(index)));
}
void Grid::SetObjID(std::int32_t index, std::int32_t objId) { objectId.set(tiles.at(index), objId); }
std::int32_t Grid::GetPathID(std::int32_t index) const {
  return static_cast<std::int32_t>(pathId.get(tiles.at(index)));
}
void Grid::SetPathID(std::int32_t index, std::int32_t id) { pathId.set(tiles.at(index), id); }
bool Grid::GetIsClosed(std::int32_t index) const { return isClosed.get(tiles.at(index)); }
void Grid::SetIsClosed(std::int32_t index, bool closed) { isClosed.set(tiles.at(index), closed); }

void Grid::SetObjID(std::int32_t objId, std::int32_t originX, std::int32_t originY, std::int32_t width,
                    std::int32_t height) {
  const std::int64_t endX = std::int64_t{originX} + width, endY = std::int64_t{originY} + height;
  if (endX > getWidth() || endY > getHeight()) return;
  for (std::int32_t y = std::max(originY, 0); y < endY; ++y) {
    for (std::int32_t x = std::max(originX, 0); x < endX; ++x) SetObjID(to1D(x, y), objId);
  }
}

// --- free ground

Grid::TileStatus Grid::getStatus(std::int32_t x, std::int32_t y) const {
  if (x < 0 || y < 0 || x >= getWidth() || y >= getHeight() || GetIsClosed(to1D(x, y)))
    return TileStatus::Disabled;
  return GetObjID(to1D(x, y)) == OBJID_INVALID ? TileStatus::Open : TileStatus::Occupied;
}

bool Grid::checkStatus(TileStatus status, std::int32_t originX, std::int32_t originY, std::int32_t width,
                       std::int32_t height, bool flip, std::int32_t ignoreObjID) const {
  if (flip) std::swap(width, height);
  const std::int64_t endX = std::int64_t{originX} + width, endY = std::int64_t{originY} + height;
  if (originX < 0 || originY < 0 || endX > getWidth() || endY > getHeight()) return false;
  for (std::int32_t y = originY; y < endY; ++y) {
    for (std::int32_t x = originX; x < endX; ++x) {
      const TileStatus tile = getStatus(x, y);
      if (tile == TileStatus::Disabled) {
        if (status != TileStatus::Disabled) return false;
      } else if (GetObjID(to1D(x, y)) != ignoreObjID &&
                 (tile == TileStatus::Occupied || status == TileStatus::Occupied)) {
        return false;
      }
    }
  }
  return true;
}

std::optional<std::pair<std::int32_t, std::int32_t>> Grid::findOpen(std::int32_t width, std::int32_t height,
                                                                    bool flip) const {
  for (std::int32_t y = 0; y < getHeight(); ++y) {
    for (std::int32_t x = 0; x < getWidth(); ++x) {
      if (isOpen(x, y, width, height, flip, OBJID_INVALID)) return std::pair(x, y);
    }
  }
  return std::nullopt;
}

// --- entities

WorldEntityPtr Grid::findInstanceItem(std::int32_t instanceId) const {
  const auto found = entityMap.find(instanceId);
  return found == entityMap.end() ? nullptr : found->second;
}

void Grid::addEntity(const WorldEntityPtr& entity) {
  if (!entityMap.try_emplace(entity->instanceId, entity).second) return;
  cover(*entity, entity->instanceId);
}

void Grid::removeEntity(const WorldEntity& entity) {
  const auto removed = entityMap.extract(entity.instanceId);  // which may have been the last to hold it
  if (removed) cover(entity, OBJID_INVALID);
}

void Grid::cover(const WorldEntity& entity, std::int32_t objId) {
  SetObjID(objId, entity.x, entity.y, entity.getFlippedWidth(), entity.getFlippedHeight());
}

}  // namespace quav::Game
