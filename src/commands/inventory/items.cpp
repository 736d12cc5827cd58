#include "commands/inventory/items.h"

#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/roles.h"

namespace quav {

ValidationCode ItemCommand::checkHeld(const Inventory& inventory) const {
  if (count < 1) return ValidationCode::INV_SELL_INVALID_COUNT;
  return inventory.count(databaseId) < count ? ValidationCode::NO_ITEMS_FOUND : ValidationCode::SUCCESS;
}

// --- GameEscrowCollect

ValidationCode GameEscrowCollect::checkValidity(PlayerState& player) {
  return checkHeld(player.inventoryEscrow);
}

void GameEscrowCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntity item(databaseId, count);
  metrics.add("item", &item);
  player.removeItem(PlayerState::InventoryType::Escrow, item);
  player.addItem(PlayerState::InventoryType::Default, item);
  if (!GameServerStateBase::isForFrontEnd) return;
  if (count > 0) InterfacePort::current().showGained(item);
  if (count < 0) InterfacePort::current().showRemoved(item);
}

// --- GameInventorySell

std::int32_t GameInventorySell::maxSellPrice(std::int32_t databaseId, std::int32_t count) {
  const EntityStatic* entry = findDefinition<EntityStatic>(databaseId);
  if (!entry) return 0;
  return truncateTo<std::int32_t>(static_cast<float>(entry->sellPrice(count)) * tuning().inventorySell());
}

ValidationCode GameInventorySell::checkValidity(PlayerState& player) {
  if (price < 0 || price > maxSellPrice(databaseId, count)) return ValidationCode::INV_SELL_INVALID_PRICE;
  return checkHeld(player.inventory);
}

InventoryEntityList GameInventorySell::reward(PlayerState&) {
  if (price == 0) return {};
  return {std::make_shared<InventoryEntity>(CoinsID(), price)};
}

void GameInventorySell::internalProcess(PlayerState& player, MetricsData& metrics) {
  if (const InventoryEntityList rewards = reward(player); !rewards.empty()) {
    player.addItems(PlayerState::InventoryType::Default, rewards);
    metrics.add("rewards", rewards);
    player.addPiggybank(CommandXPEnum::INVENTORY_SELL, price);
  }
  const InventoryEntity item(databaseId, count);
  metrics.add("item", &item);
  player.addItem(PlayerState::InventoryType::Default, databaseId, -std::int64_t{count});
}

// --- GameInventoryLotto

ValidationCode GameInventoryLotto::checkValidity(PlayerState& player) { return checkHeld(player.inventory); }

void GameInventoryLotto::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntity item(databaseId, count);
  metrics.add("item", &item);
  player.removeItem(PlayerState::InventoryType::Default, item);
}

// --- ResponseInventoryAdd

void ResponseInventoryAdd::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntity item(databaseId, count);
  metrics.add("item", &item);
  player.addItem(PlayerState::InventoryType::Default, item);
}

}  // namespace quav
