#pragma once

#include <cstdint>

#include "ui/core/menu_script.h"

namespace quav {

class Button;
class EntityStatic;
class ItemQuantitySelector;
class MonsterLevelBar;
class UIGameEntity;

// Asks how many of an item. A touch beside it closes it: see its blocker.
class ItemQuantitySelectionPopup final : public MenuScript {
 public:
  static void describe(TypeBuilder<ItemQuantitySelectionPopup>& type);

  using MenuScript::Init;
  void Init(const EntityStatic& entity, int min, int max, int warning);
  // For a gift: shows how far the items would bring the monster.
  void InitLevelBar(UIGameEntity& monster);
  // Shows a chance that grows with the quantity; both in parts of a billion.
  void InitProbability(std::int32_t initial, std::int32_t increment);
  void ItemQuantitySelectionConfirm();
  void OnFrame() override { stayWhile(OnQuantitySelectionConfirm.hasListeners()); }

  Event<int> QuantityChangeDel;  // the chosen quantity, for previews
  Event<const EntityStatic&, int> OnQuantitySelectionConfirm;

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  Ref<ItemQuantitySelector> quantitySelector_;
  Ref<Button> confirm_;
  Ref<Label> probabilityLabel_;
  Ref<MonsterLevelBar> levelBar_;
};

}  // namespace quav
