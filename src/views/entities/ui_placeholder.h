#pragma once

#include <functional>
#include <vector>

#include "views/entities/ui_game_entity.h"

namespace quav {

// Stands in a view's place on the grid until all of its conditions allow it to go.
class UIPlaceholder : public UIGameEntity {
 public:
  using Condition = std::function<bool(const UIPlaceholder&)>;

  static void describe(TypeBuilder<UIPlaceholder>& type) { type.base<UIGameEntity>(); }

  using UIGameEntity::Init;
  void Init(UIGameEntity& replacing);
  UIGameEntity* ReplacingEntity() const { return replacingEntity_.get(); }

  void AddDismissCondition(Condition condition) { dismissConditions_.push_back(std::move(condition)); }
  void CheckDismissal();
  virtual void Dismiss();
  Event<UIPlaceholder&> OnPlaceholderDestroyed;  // once, however it goes

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  Ref<UIGameEntity> replacingEntity_;
  std::vector<Condition> dismissConditions_;
};

}  // namespace quav
