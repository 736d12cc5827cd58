#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class AudioClip;
class GridChunk;

// Hides the chunk on its object under fog until the player's level opens it. Then the camera visits the
// hatchery, the fog disperses while the camera goes there, and what stands in the area appears.
class FogHandler : public Component {
 public:
  static void describe(TypeBuilder<FogHandler>& type);
  void OnStarted() override;

 private:
  Routine<> listenToLevels();
  void UIManager_PlayerLevelUp(std::int32_t level);
  bool isUnlocked() const;
  void showAsItIs();
  Routine<> disperse();
  void UnlockIsland();
  std::vector<Ref<GridChunk>> land() const;  // the chunk, and those that open with it

  Ref<GridChunk> chunk_;
  // The fog; its animator knows DisperseFog, or it goes when the camera is there.
  Ref<SceneObject> targetRoot_;
  std::shared_ptr<AudioClip> sfx_;
  std::vector<std::int32_t> auxilaryGrids_;  // by id
  RoutineHandle opening_;
};

}  // namespace quav
