#pragma once

#include <cstdint>
#include <optional>

#include "engine/math.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Button;
class EntityStatic;
class Label;
class SpriteWidget;
class Widget;

// One place in the queue of a crafting structure.
class QueueSlotScript final : public Component {
 public:
  // The seconds count from when the structure begins with it; until then they are below 0.
  struct Work {
    const EntityStatic* product = nullptr;
    std::int64_t count = 1;
    std::int64_t elapsed = 0, required = 0;
    bool isDone() const { return elapsed >= required; }
    bool hasBegun() const { return elapsed >= 0; }
    float completion() const;  // 0 to 1
  };
  enum class Highlight { none, target, others };  // while the player holds a recipe

  static void describe(TypeBuilder<QueueSlotScript>& type);

  int SlotIndex = 0;
  const std::optional<Work>& work() const { return work_; }
  void show(const std::optional<Work>& work, bool canCancel);
  void SetHighlight(Highlight highlight);

  // --- a place that the player can buy
  void Lock(std::int64_t price);  // in diamonds
  void Unlock();
  bool isLocked() const { return locked_; }

  void slideFrom(const QueueSlotScript& other);  // its picture, which was there until now

  Ref<Button> slot, cancelButton, purchaseButton;

  void OnCreated() override;

 private:
  void SetItem(const EntityStatic* product, std::int64_t count);

  Ref<SceneObject> frame_, highlight_;
  Ref<SpriteWidget> itemSprite_, fill_;
  Ref<Label> quantity_, timerLabel_, costLabel_;
  Ref<Widget> looks_;
  Vec3 iconPlace_{0};

  std::optional<Work> work_;
  bool locked_ = false, offersCancel_ = false;
};

}  // namespace quav
