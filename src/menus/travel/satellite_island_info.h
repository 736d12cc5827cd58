#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class SpriteWidget;

// The page that says what an island is.
class SatelliteIslandInfo final : public Component {
 public:
  static void describe(TypeBuilder<SatelliteIslandInfo>& type);
  void Init(std::int32_t islandId);

 private:
  Ref<SpriteWidget> islandSprite_;
  Ref<Label> islandName_, islandDesc_;
  Ref<SceneObject> satelliteInfo_;  // what holds for all satellite islands
};

}  // namespace quav
