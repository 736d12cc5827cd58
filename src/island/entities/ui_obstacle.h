#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

class RecipeStatic;

// Something in the way. The player pays to have it cleared, which takes its time; then it goes by itself and
// leaves something behind.
class UIObstacle final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIObstacle>& type);

  void DestroyObstacle() { startRoutine(clear()); }  // asks first, unless the player doesn't want that

  EntityType Type() const override { return EntityType::OBSTACLE; }
  bool CanSelect() const override { return !leaving_.running() && UIStructure::CanSelect(); }
  void CollectRewards() override;
  void Tick() override;

 protected:
  void UpdateActiveAnimation() override;
  void UpdateCraftingProgress() override { UpdateActiveAnimation(); }

 private:
  const RecipeStatic* GetDestroyRecipe() const;
  Routine<> clear();
  Routine<> leave();

  std::string destructionAnimation_;  // its end, beside its others; without one it only shrinks
  RoutineHandle leaving_;
};

}  // namespace quav
