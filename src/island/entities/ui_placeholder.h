#pragma once

#include "island/entities/ui_game_entity.h"

namespace quav {

// Stands in a view's place on the grid until it is dismissed.
class UIPlaceholder : public UIGameEntity {
 public:
  static void describe(TypeBuilder<UIPlaceholder>& type) { type.base<UIGameEntity>(); }

  using UIGameEntity::Init;
  void Init(UIGameEntity& replacing);

  virtual void Dismiss();
  Event<UIPlaceholder&> OnPlaceholderDestroyed;  // once, however it goes

  // Who asks what it is means the one that is away.
  UIGameEntity* replacingEntity() const { return replacingEntity_.get(); }
  std::shared_ptr<AnimData2D> GetDefaultAnim() const override;

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  Ref<UIGameEntity> replacingEntity_;
};

}  // namespace quav
