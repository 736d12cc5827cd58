#pragma once

#include "island/entities/ui_game_entity.h"

namespace quav {

class SpriteRenderer;

// The view of whatever has no other: it stands there.
class PlainView : public UIGameEntity {
 public:
  static void describe(TypeBuilder<PlainView>& type);

  void Init(const EntityStatic& entry) override;
  void SetAnimSortingLayer(SortingLayer layer) override;
  void UpdateAnimSortOrder() override;
  void UpdateAnimFlip() override;

 private:
  Routine<> loadLook();
  void takePlace();

  std::shared_ptr<ContextStatic> structureContext_, decorationContext_;  // in place of a monster's
  Ref<SpriteRenderer> picture_;                                          // for what has no look at all
  PickId pickId_;
};

}  // namespace quav
