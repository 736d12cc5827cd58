#include "island/popups/item_quantity_selection_popup.h"

#include "commands/entities/gifts.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "island/overlay/monster_level_bar.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/choosing/item_quantity_selector.h"

namespace quav {

void ItemQuantitySelectionPopup::describe(TypeBuilder<ItemQuantitySelectionPopup>& type) {
  type.base<MenuScript>();
  type.needs<&ItemQuantitySelectionPopup::quantitySelector_, &ItemQuantitySelectionPopup::confirm_>();
  type.fields<&ItemQuantitySelectionPopup::probabilityLabel_, &ItemQuantitySelectionPopup::levelBar_>();
  type.operation("ItemQuantitySelectionConfirm", &ItemQuantitySelectionPopup::ItemQuantitySelectionConfirm);
}

void ItemQuantitySelectionPopup::Init(const EntityStatic& entity, int min, int max, int warning) {
  quantitySelector_->Init(entity);
  quantitySelector_->QuantityChanged.subscribe(this, [this](int quantity) { QuantityChangeDel(quantity); });
  quantitySelector_->SetRange(min, max, warning);
}

void ItemQuantitySelectionPopup::InitLevelBar(UIGameEntity& monster) {
  if (!levelBar_) return;
  levelBar_->Init(monster, false, false);
  const auto show = [this](int quantity) {
    confirm_->setUsable(quantity > 0, Change::atOnce);  // none is no gift
    const std::int32_t item = quantitySelector_->Entity()->getDatabaseID();
    levelBar_->UpdateLeadingProgress(GameMonsterGift::maxXPReward(item, quantity));
  };
  QuantityChangeDel.subscribe(this, show);
  show(quantitySelector_->Count());
}

void ItemQuantitySelectionPopup::InitProbability(std::int32_t initial, std::int32_t increment) {
  if (!probabilityLabel_) return;
  const auto show = [=, this](int quantity) {
    const std::int64_t chance = std::int64_t{increment} * quantity + initial;
    probabilityLabel_->setText(std::to_string(chance * 100 / 1'000'000'000) + "%");
  };
  QuantityChangeDel.subscribe(this, show);
  show(quantitySelector_->Count());
}

void ItemQuantitySelectionPopup::ItemQuantitySelectionConfirm() {
  if (isClosing()) return;
  OnQuantitySelectionConfirm(*quantitySelector_->Entity(), quantitySelector_->Count());
  CloseMenu();
}

void ItemQuantitySelectionPopup::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

}  // namespace quav
