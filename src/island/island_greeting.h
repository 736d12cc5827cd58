#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class TutorialSet;

// Stands on an island's template, and greets whoever comes to an island of theirs on which nobody sings yet.
class IslandGreeting final : public Component {
 public:
  static void describe(TypeBuilder<IslandGreeting>& type);
  void OnStarted() override;

 private:
  Routine<> greet();

  std::shared_ptr<TutorialSet> words_;
};

}  // namespace quav
