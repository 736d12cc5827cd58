#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class AudioClip;
class GridChunk;

// Hides the chunk on its object under fog until the player's level opens it. Then the fog disperses while the
// camera goes there, and what stands in the area appears.
class FogHandler : public Component {
 public:
  static void describe(TypeBuilder<FogHandler>& type);
  void OnStarted() override;

 private:
  Routine<> listenToLevels();
  bool isUnlocked() const;
  void showAsItIs();
  void UnlockIsland();

  Ref<GridChunk> chunk_;
  Ref<SceneObject> targetRoot_;  // the fog; its animator knows DisperseFog
  std::shared_ptr<AudioClip> sfx_;
};

}  // namespace quav
