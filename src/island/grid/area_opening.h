#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Grid;
class GridChunk;

// What an island does when the player's level opens something.

// Held by whoever leads the camera to it, so that one thing is shown after the other.
class CameraLead {
 public:
  CameraLead();
  CameraLead(const CameraLead&) = delete;
  ~CameraLead();
  static bool isTaken();
  static bool isFree();  // and would leave nothing behind that the player is placing
};

// The camera visits the hatchery, which grows along. False when the island has none: then the land waits for
// the next full sync.
Routine<bool> visitHatchery(Ref<Grid> grid);
// The camera swings to the new land.
void showNewLand(const GridChunk& chunk);
// Until it has arrived, wherever it is going.
Routine<> arrivalOfCamera(Scene& scene);

}  // namespace quav
