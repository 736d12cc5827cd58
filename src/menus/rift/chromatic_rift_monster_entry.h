#pragma once

#include <cstdint>

#include "base/event.h"
#include "menus/monsters/monster_card.h"

namespace quav {

class ScrollDraggableElement;

// A monster that the rift takes now, and what that costs. Its picture can be dragged onto the rift.
class ChromaticRiftMonsterEntry final : public MonsterCard {
 public:
  static void describe(TypeBuilder<ChromaticRiftMonsterEntry>& type);

  void Init(std::shared_ptr<Monster> monster, std::int64_t coinCost);

  Event<ChromaticRiftMonsterEntry&> EntryGrabbed, EntryDropped;

  std::shared_ptr<Monster> ReferenceMonster;
  Ref<ScrollDraggableElement> dropSprite;

 private:
  Ref<Label> coinCostLabel_;
};

}  // namespace quav
