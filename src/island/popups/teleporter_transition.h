#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "ui/core/input_lock.h"

namespace quav {

class Animator;
class Button;
class FittedAnimation;
class Label;
class Monster;
class SpriteWidget;

// Covers the screen while a monster hops to its new island: shows it as it was and as it will be, loads the
// island behind, and goes when the player has seen enough. Its animator decides when each of that happens.
class TeleporterTransition final : public Component {
 public:
  static void describe(TypeBuilder<TeleporterTransition>& type);
  void OnCreated() override;

  void TransitionToIsland(std::int32_t teleporterId, const Monster& monster, std::int32_t islandId);

  // --- for the template
  void BeginLoad() { startRoutine(load()); }
  void StepForward();
  void TransitionDone();

 private:
  Routine<> showLooks();
  Routine<> load();

  std::int32_t teleporterId_ = 0, monsterId_ = 0, islandId_ = 0;
  std::optional<InputLock> lock_;  // fingers are only of use for the button
  Ref<Animator> animator_;
  Ref<FittedAnimation> babyAnim_, adultAnim_;
  Ref<Label> monsterTransitionInfo_;
  Ref<SpriteWidget> islandSprite_;
  Ref<Button> nextButton_;
};

}  // namespace quav
