#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "menus/crafting/queue_slot_script.h"

namespace quav {

class Label;
class Layout;
class ProgressBar;
class SpriteWidget;
class Structure;
class Template;
class UIStructure;

// What a crafting structure is working on, with a slot for each place that it can ever have: the first one
// that the player has not bought yet can be bought, and those behind it are hidden. What is at work can be
// sped up, what is done collected, and what waits cancelled. It is read anew in every frame.
class ConstructorQueueScript final : public Component {
 public:
  static void describe(TypeBuilder<ConstructorQueueScript>& type);

  void Init(UIStructure& structure);

  // --- while the player holds a recipe
  QueueSlotScript* NextOpenQueueSlot() const;  // that takes it; none when all are taken
  void UpdateDropBounds() { nextOpenQueueSlot_ = NextOpenQueueSlot(); }
  void setHolding(bool isHolding) { isHolding_ = isHolding; }

  QueueSlotScript* LockedQueueSlot() const;  // that can be bought; none when all are

  void PopEventHandler() { object().destroy(); }  // for the menu's PopEvent

  void OnFrame() override;

 private:
  const Structure* structure() const;
  void Refresh();
  void showPlaces(const Structure& structure);
  void showMainTimer(const QueueSlotScript* atWork);
  void tapped(const QueueSlotScript& slot);
  Routine<> UnlockQueueSlot();
  Routine<> cancel(std::int32_t index);

  std::shared_ptr<Template> slotTemplate_;
  Ref<Layout> slots_;
  Ref<SceneObject> hint_;       // while a place is free and there is nothing to tell
  Ref<SceneObject> speedUp_;    // while there is something to speed up
  Ref<SceneObject> mainTimer_;  // none where everything has a timer of its own
  Ref<SpriteWidget> mainIcon_;
  Ref<Label> mainLabel_;
  Ref<ProgressBar> mainProgress_;

  Ref<UIStructure> targetStructure_;
  std::vector<Ref<QueueSlotScript>> queueSlots_;
  Ref<QueueSlotScript> nextOpenQueueSlot_;
  std::int32_t shownPlaces_ = -1;
  const EntityStatic* mainItem_ = nullptr;
  bool isHolding_ = false;
};

}  // namespace quav
