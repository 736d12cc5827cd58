#include "commands/market/buying_at_the_market.h"

#include "model/catalogue/entities/entity_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/market/stall.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"

namespace quav {

// --- buying

void MarketBuyCommand::kindKeys(JsonKeys& json) {
  json.key("user", user);
  json.key("slot", slot);
  json.key("item", item);
  json.key("count", count);
  json.key("cost", price);
}

ValidationCode MarketBuyCommand::checkValidity(PlayerState& player) {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  const EntityStatic* entry = findDefinition<EntityStatic>(item);
  if (!entry) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (player.info.level < entry->level) return ValidationCode::INSUFFICIENT_LEVEL;
  if (count < 1) return ValidationCode::INV_SELL_INVALID_COUNT;
  if (price < 0) return ValidationCode::INV_SELL_INVALID_PRICE;  // which would pay the buyer
  if (!hasSpace(player)) return ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
  return canPay(player, CoinsID(), price);
}

InventoryEntityList MarketBuyCommand::reward(PlayerState&) {
  return {std::make_shared<InventoryEntity>(item, count)};
}

InventoryEntityList MarketBuyCommand::cost(PlayerState&) {
  return {std::make_shared<InventoryEntity>(CoinsID(), price)};
}

bool GameMarketBuy::hasSpace(const PlayerState& player) const {
  return std::int64_t{getPlayerInventoryUsed(player)} + count <= getPlayerInventoryLimit(player);
}

bool GameMarketBuy_v2::hasSpace(const PlayerState& player) const {
  const std::int32_t left = player.inventory.calcRemainingTotalSpace(requireDefinition<EntityStatic>(item),
                                                                     getPlayerInventoryLimit(player));
  return left >= (getClientVersion() < clientSince::purchasesFitWhole ? 1 : count);
}

void GameMarketBuy_v2::internalProcess(PlayerState& player, MetricsData&) {
  player.removeItem(PlayerState::InventoryType::Default, {CoinsID(), price});
}

// --- the answers

void MarketGoodsResponse::kindKeys(JsonKeys& json) {
  json.key("item", item);
  json.key("count", count);
  json.key("cost", price);
}

void MarketGoodsResponse::internalProcess(PlayerState& player, MetricsData& metrics) {
  if (count < 1 || item < 1) return;
  const InventoryEntity coins(CoinsID(), price), goods(item, count);
  player.removeItem(PlayerState::InventoryType::Default, coins);
  player.addItem(PlayerState::InventoryType::Default, goods);
  metrics.add("cost", &coins);
  metrics.add("item", &goods);
}

// However late it comes.
void ResponseMarketDelist::internalProcess(PlayerState& player, MetricsData& metrics) {
  MarketGoodsResponse::internalProcess(player, metrics);
  if (count > 0 && GameServerStateBase::isForFrontEnd)
    InterfacePort::current().showRemoved({CoinsID(), price});
}

void ResponseMarketBuy_v2::ownKeys(JsonKeys& json) {
  json.key("item", item);
  json.key("count", count);
  json.key("creditValue", refund, false);
}

void ResponseMarketBuy_v2::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntity goods(item, count);
  if (count >= 1 && item >= 1) {
    deliver(player, goods);
    metrics.add("item", &goods);
    if (refund && GameServerStateBase::isForFrontEnd) InterfacePort::current().showGained(goods);
  }
  GameServerStateBase::Instance().MarketPurchaseResponseReceived(*this);  // in the replay too
}

void ResponseMarketBuy_v2::deliver(PlayerState& player, const InventoryEntity& goods) const {
  if (refund && getStaticDataVersion() >= dataSince::marketRefunds) {
    const bool isAtOnce = getClientVersion() >= clientSince::refundsAtOnce;
    player.refundItem(isAtOnce ? PlayerState::InventoryType::Default : PlayerState::InventoryType::Escrow,
                      goods);
    return;
  }
  player.addItem(PlayerState::InventoryType::Escrow, goods);
  if (getClientVersion() >= clientSince::countedPurchases) {
    triggerEvent(player, {{QuestEventName::CRAFT_ITEM, item, count}});
  }
}

}  // namespace quav
