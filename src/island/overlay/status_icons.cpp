#include "island/overlay/status_icons.h"

#include <algorithm>
#include <ranges>

#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/orders/ordering.h"
#include "engine/scene/template.h"
#include "island/entities/ui_monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Whether the player could do it now; nothing is done.
template <class Command, class... Fields>
ValidationCode test(const Fields&... fields) {
  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<Command>(fields...);
  game.applyBestOffer(*command);
  return game.commandValidate(*command);
}

bool isOrderReady(const UIGameEntity& view) {
  return test<GameOrderComplete>(view.InstanceId()) == ValidationCode::SUCCESS;
}

}  // namespace

void StatusIcon::Init(UIGameEntity& view) {
  NotificationIcon::Init(view);
  SetSprite(alphaSprite_);
  view.onTickEvent.subscribe(this, [this] { UpdateStatus(); });
  UpdateStatus();
}

void CraftingNotificationIcon::describe(TypeBuilder<CraftingNotificationIcon>& type) {
  type.base<StatusIcon>();
  type.fields<&CraftingNotificationIcon::hideOnInventoryFull_>();
}

void CraftingNotificationIcon::UpdateStatus() {
  GameServerState& game = GameServerState::Instance();
  const auto structure = entity_ ? std::dynamic_pointer_cast<Structure>(entity_->InstanceItem()) : nullptr;
  if (!structure || game.isVisiting()) return setVisible(false);
  // Eggs and travellers have commands of their own, but are done like all others.
  const auto command = game.command<GameCraftQueueCollect>(structure->instanceId, 0);
  game.applyBestOffer(*command);
  const auto isDone = [&](std::int32_t index) {
    const ValidationCode code = canCollect(*command, *structure, *game.activePlayer, index);
    if (isHatchery(*structure))
      return queuedRecipe(*structure, index) &&
             (code == ValidationCode::SUCCESS || code == ValidationCode::INSUFFICIENT_BEDS);
    return code == ValidationCode::SUCCESS ||
           (code == ValidationCode::INSUFFICIENT_INVENTORY_SPACE && !hideOnInventoryFull_);
  };
  const auto queue = std::views::iota(0, structure->craftingQueue.internalQueueCount());
  setVisible(ToggleEnabled() && std::ranges::any_of(queue, isDone));
}

void MonsterCoinCollectIcon::UpdateStatus() {
  const auto* monster = dynamic_cast<const UIMonster*>(entity_.get());
  setVisible(monster && monster->isCollectableHourly() && ToggleEnabled());
}

void OrderReadyNotificationIcon::UpdateStatus() {
  const auto* monster = dynamic_cast<const UIMonster*>(entity_.get());
  const bool isNapping = monster && monster->isNapping();  // and wishes for nothing
  setVisible(entity_ && !isNapping && ToggleEnabled() && isOrderReady(*entity_));
}

void MonsterBonusIcon::describe(TypeBuilder<MonsterBonusIcon>& type) {
  type.base<StatusIcon>();
  type.fields<&MonsterBonusIcon::requirementsMetIcon_>();
}

void MonsterBonusIcon::UpdateStatus() {
  SetSprite(entity_ && isOrderReady(*entity_) ? requirementsMetIcon_ : alphaSprite_);
}

}  // namespace quav
