#pragma once

#include "views/entities/ui_game_entity.h"

namespace quav {

class SpriteRenderer;

// The view of whatever has no other: a monster stands there, anything else shows its icon.
class PlainView : public UIGameEntity {
 public:
  static void describe(TypeBuilder<PlainView>& type);

  void Init(const EntityStatic& entry) override;
  void SetAnimSortingLayer(SortingLayer layer) override;
  void UpdateAnimSortOrder() override;
  void UpdateAnimFlip() override;

 private:
  Routine<> loadMonster();
  Routine<> loadIcon();

  Ref<SpriteRenderer> picture_;  // shows something before there is an icon
  PickId pickId_;
};

}  // namespace quav
