#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class AnimData2D;
class AnimRenderer2D;
class EntityStatic;
class MonsterStatic;

// Plays an animation among the widgets of a menu, no larger than the widget beside it.
class FittedAnimation final : public Component {
 public:
  static void describe(TypeBuilder<FittedAnimation>& type);

  // With what that entry wears, if one is given.
  void SetAnimData(const std::shared_ptr<AnimData2D>& animation, const EntityStatic* wearer = nullptr);
  // As it looks on that island, or on the one that is shown; until that is loaded, there is something to wait
  // by.
  void ShowMonster(const MonsterStatic& kind, bool inCostume = false, std::int32_t islandId = -1);
  bool isLoading() const { return loading_.running(); }
  SceneObject& picture() const;  // which draws it

 private:
  void show(const std::shared_ptr<AnimData2D>& animation, const EntityStatic* wearer);
  Routine<> load(const MonsterStatic& kind, bool inCostume, std::int32_t islandId);

  Ref<AnimRenderer2D> picture_;
  Ref<SceneObject> spinner_;
  RoutineHandle loading_;
};

}  // namespace quav
