#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class AudioClip;
class Template;
class UIStructure;

// Sits on the view of a structure, which looks locked until the player's level opens it. Then the camera goes
// there, it sparkles, and works. Nothing is left of it afterwards, nor where the level was reached before.
class HighlightOnUnlock : public Component {
 public:
  static void describe(TypeBuilder<HighlightOnUnlock>& type);
  void OnStarted() override;

 private:
  Routine<> waitForLevel();
  Routine<> highlight();

  Ref<UIStructure> target_;
  std::shared_ptr<Template> particleEffect_;
  std::shared_ptr<AudioClip> sfx_;
  float time_ = 1.5f;  // seconds before the camera goes on
  RoutineHandle showing_;
};

}  // namespace quav
