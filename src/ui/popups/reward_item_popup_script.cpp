#include "ui/popups/reward_item_popup_script.h"

#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_surroundings.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {

void RewardItemPopupScript::describe(TypeBuilder<RewardItemPopupScript>& type) {
  type.base<MenuScript>();
  type.needs<&RewardItemPopupScript::scrollView_, &RewardItemPopupScript::rewardGrid_,
             &RewardItemPopupScript::RewardItemTemplate_>();
  type.fields<&RewardItemPopupScript::hint_>();
  type.operation("CollectRewards", &RewardItemPopupScript::CollectRewards);
}

void RewardItemPopupScript::Init(const InventoryEntityList& rewards) {
  for (const InventoryEntityPtr& reward : rewards) {
    const EntityStatic* item = reward->entity.Object();
    if (!item || isXP(*reward)) continue;
    auto& row = RewardItemTemplate_->copy(scene(), &rewardGrid_->object()).require<UIEntityEntry>();
    row.SetScrollView(scrollView_.get());
    row.Init(item, {.showCount = true, .showSprite = true, .showName = true});
    row.SetSprite(item->IconRef);
    row.SetName(nameOf(*item));
    row.SetQuantity(reward->count);
  }
  rewardGrid_->reposition();
  // A long row begins with its first item, a short one stands in the middle.
  if (scrollView_->needsScrolling()) scrollView_->contentPivot.x = 0;
  scrollView_->resetPosition();
}

void RewardItemPopupScript::OnFrame() {
  if (hint_) hint_->setActive(rewardGrid_->object().getInChildren<Button>() != nullptr);
}

void RewardItemPopupScript::CollectRewards() {
  if (isClosing()) return;
  OnConfirmed();
  if (closePopup) CloseMenu();
  HudPort::current().Enable();
}

void RewardItemPopupScript::Pop() {
  MenuScript::Pop();
  if (target) MenuSurroundings::current().deselect(*target.get());
}

}  // namespace quav
