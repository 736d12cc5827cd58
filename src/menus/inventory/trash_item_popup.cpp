#include "menus/inventory/trash_item_popup.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/inventory/items.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "ui/choosing/item_quantity_selector.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void TrashItemPopup::describe(TypeBuilder<TrashItemPopup>& type) {
  type.base<MenuScript>();
  type.needs<&TrashItemPopup::quantitySelector_, &TrashItemPopup::rewards_, &TrashItemPopup::rewardSprite_,
             &TrashItemPopup::rewardQuantity_, &TrashItemPopup::confirm_>();
  type.operation("TrashSelectedItem", &TrashItemPopup::TrashSelectedItem);
}

void TrashItemPopup::Init(const EntityStatic& entity) {
  MenuScript::Init();
  quantitySelector_->QuantityChanged.subscribe(this, &TrashItemPopup::showReward);
  quantitySelector_->Init(entity);
  const std::int64_t owned = GameServerState::Instance().activePlayer->inventory.count(entity.databaseId);
  quantitySelector_->SetRange(0, static_cast<int>(std::min<std::int64_t>(owned, 999'999)));
}

void TrashItemPopup::showReward(int quantity) {
  confirm_->setUsable(quantity > 0, Change::atOnce);
  GameServerState& game = GameServerState::Instance();
  const std::int32_t item = quantitySelector_->Entity()->databaseId;
  const auto sale =
      game.command<GameInventorySell>(item, quantity, GameInventorySell::maxSellPrice(item, quantity));
  game.applyBestOffer(*sale);
  const bool isValid = game.commandValidate(*sale) == ValidationCode::SUCCESS;
  const InventoryEntityList rewards = isValid ? sale->reward(*game.activePlayer) : InventoryEntityList();
  rewards_->setActive(rewards.size() == 1);
  if (rewards.size() != 1) return;
  const EntityStatic& reward = *rewards.front()->entity.Object();
  showPicture(*rewardSprite_, reward.IconRef);
  rewardQuantity_->setText(groupedNumber(rewards.front()->count));
  ApplyProperties(reward.fontProperties, *rewardQuantity_);
}

void TrashItemPopup::TrashSelectedItem() {
  if (isClosing()) return;
  CloseMenu();
  TrashItem(*quantitySelector_->Entity(), quantitySelector_->Count());
}

void TrashItemPopup::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

}  // namespace quav
