#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

// Opens the player's home island at once, for whoever wants to try something there: --scene island.
// Nobody shows them around.
class IslandScene : public Component {
 public:
  static void describe(TypeBuilder<IslandScene>& type);

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  Routine<> signIn();
  Routine<> begin();
};

}  // namespace quav
