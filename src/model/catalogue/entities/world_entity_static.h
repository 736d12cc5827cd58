#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

class AudioClip;

// An entry that is placed on an island's grid.
class WorldEntityStatic : public EntityStatic {
 public:
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<WorldEntityStatic>& type);

  // In tiles; a monster's differ from island to island.
  virtual std::int32_t getWidth(std::int32_t /*islandId*/) const { return width; }
  virtual std::int32_t getHeight(std::int32_t /*islandId*/) const { return height; }

  std::int32_t width = 1;
  std::int32_t height = 1;
  std::int32_t buildTime = 0;  // in seconds

  std::shared_ptr<AudioClip> SoundOnTap, SoundOnPlace;

 protected:
  using EntityStatic::EntityStatic;
};

}  // namespace quav
