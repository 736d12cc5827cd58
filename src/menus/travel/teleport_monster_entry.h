#pragma once

#include <memory>

#include "base/event.h"
#include "menus/monsters/monster_card.h"

namespace quav {

class ScrollDraggableElement;
struct GameTeleportPrep2;

// A monster that may go to an island: how long the trip takes, what it costs and what it brings. Its picture
// can be dragged onto the teleporter.
class TeleportMonsterEntry final : public MonsterCard {
 public:
  static void describe(TypeBuilder<TeleportMonsterEntry>& type);

  void Init(std::shared_ptr<Monster> shown, std::shared_ptr<GameTeleportPrep2> offered, bool available,
            bool isBusy);
  void OnDestroyed() override;

  Event<TeleportMonsterEntry&> EntryDropped;
  std::shared_ptr<Monster> monster;
  std::shared_ptr<GameTeleportPrep2> trip;  // at the price that is shown
  bool isAvailable = false;                 // may go, if the player pays
  Ref<ScrollDraggableElement> dropSprite;

 private:
  Ref<Label> teleportTime_, teleportCost_, rewardLabel_;
  Ref<SpriteWidget> currencySprite_, rewardSprite_;
  Ref<SceneObject> busyLabel_, details_;
};

}  // namespace quav
