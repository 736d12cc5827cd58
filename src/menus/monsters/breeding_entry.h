#pragma once

#include <memory>

#include "base/event.h"
#include "menus/monsters/monster_card.h"

namespace quav {

class ScrollDraggableElement;

// A monster in the list of the breeding menu. Its picture can be lifted out and dropped on the nest, where it
// is an egg.
class BreedingEntry final : public MonsterCard {
 public:
  static void describe(TypeBuilder<BreedingEntry>& type);

  void Init(std::shared_ptr<Monster> shown, bool isAvailable);
  // Otherwise it is grey, and cannot be lifted out of the list.
  void SetActive(bool active);
  bool canBeLifted() const { return active_; }

  Event<BreedingEntry&> EntryGrabbed, EntryDropped, EntryReturned;

  std::shared_ptr<Monster> monster;
  Ref<ScrollDraggableElement> dropSprite;

 private:
  std::shared_ptr<Template> smokeParticleTemplate_;  // where its picture was, when that is lifted

  void grabbed();
  void cameHome();

  bool active_ = true, isInList_ = true;
};

}  // namespace quav
