#pragma once

#include <cstdint>
#include <memory>

#include "base/ordered_map.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"

namespace quav {

class AudioClip;
class Grid;
class GridChunk;
class TweenPosition;

// The sea of an island whose land comes up as the water falls. It stands as low as the land that is open
// needs, and each level of it has a shore of its own. With a new level the sea goes down while the camera
// looks on.
class OceanHandler : public Component {
 public:
  struct OceanData {
    static void describe(TypeBuilder<OceanData>& type) {
      type.fields<&OceanData::height, &OceanData::waterEdge>();
    }
    float height = 0;            // of the sea
    Ref<SceneObject> waterEdge;  // the shore, with a TweenAlpha
  };

  static void describe(TypeBuilder<OceanHandler>& type);
  void OnStarted() override;

 private:
  Routine<> listenToLevels();
  void showAsItIs();
  const OceanData* TargetOceanData() const;  // that of the lowest open land
  void UIManager_PlayerLevelUp(std::int32_t level);
  void UnlockGridChunk(GridChunk& chunk);
  Routine<> lower(Ref<GridChunk> chunk);
  std::vector<GridChunk*> floodedLand() const;  // all that the sea has to do with, in the island's order
  static bool isUnlocked(const GridChunk& chunk);

  Ref<Grid> grid_;
  Ref<TweenPosition> positionTween_;                       // moves the sea
  Ref<GridChunk> startingChunk_;                           // open from the start
  OrderedMap<std::int32_t, OceanData> oceanHeightLookup_;  // by the id of the land's grid
  std::shared_ptr<AudioClip> sfx_;
  RoutineHandle falling_;
};

}  // namespace quav
