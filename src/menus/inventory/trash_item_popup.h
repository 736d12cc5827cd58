#pragma once

#include "base/event.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class EntityStatic;
class ItemQuantitySelector;
class SpriteWidget;

// Asks how many of an item shall go, and says what they bring.
class TrashItemPopup final : public MenuScript {
 public:
  static void describe(TypeBuilder<TrashItemPopup>& type);

  using MenuScript::Init;
  void Init(const EntityStatic& entity);
  void TrashSelectedItem();
  void OnFrame() override { stayWhile(TrashItem.hasListeners()); }
  Event<const EntityStatic&, int> TrashItem;  // so many

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  void showReward(int quantity);

  Ref<ItemQuantitySelector> quantitySelector_;
  Ref<SceneObject> rewards_;
  Ref<SpriteWidget> rewardSprite_;
  Ref<Label> rewardQuantity_;
  Ref<Button> confirm_;
};

}  // namespace quav
