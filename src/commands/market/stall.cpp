#include "commands/market/stall.h"

#include <cmath>

#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/market/stall.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

bool wasJustModified(const PlayerMarket& market, ServerTime when) {
  return market.lastModified.elapsedSeconds(when) < tuning().marketModifyTimer;
}

}  // namespace

ValidationCode MarketSlotCommand::checkSlot(const PlayerState& player) const {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  if (!player.market) return ValidationCode::REQUIREMENTS_NOT_MET;
  return slot < 0 || slot >= player.market->size ? ValidationCode::INSUFFICIENT_CRAFTING_SLOTS
                                                 : ValidationCode::SUCCESS;
}

// --- GameMarketSell

double GameMarketSell::defaultPrice(std::int32_t item, std::int32_t count) {
  const EntityStatic* entry = findDefinition<EntityStatic>(item);
  return entry ? entry->getCalculatedCoinValue() * count * tuning().marketSellMultiplier() : 0;
}
std::int32_t GameMarketSell::minPrice(std::int32_t item, std::int32_t count) {
  return truncateInfinityToSmallest(std::ceil(defaultPrice(item, count) * tuning().marketMinPrice()));
}
std::int32_t GameMarketSell::maxPrice(std::int32_t item, std::int32_t count) {
  return truncateInfinityToSmallest(std::ceil(defaultPrice(item, count) * tuning().marketMaxPrice()));
}
std::int32_t GameMarketSell::minQuantity() { return tuning().marketMinStackSize; }
std::int32_t GameMarketSell::maxQuantity() { return tuning().marketMaxStackSize; }

ValidationCode GameMarketSell::checkValidity(PlayerState& player) {
  const ValidationCode code = checkSlot(player);
  if (code != ValidationCode::SUCCESS) return code;
  const EntityStatic* entry = findDefinition<EntityStatic>(item);
  if (!entry || (getStaticDataVersion() >= dataSince::marketVisible && !entry->marketVisible))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (findListing(player, slot)) return ValidationCode::REQUIREMENTS_NOT_MET;
  if (player.inventory.count(item) < count || price < minPrice(item, count) || price > maxPrice(item, count))
    return ValidationCode::INSUFFICIENT_CURRENCY;
  return count < minQuantity() || count > maxQuantity() ? ValidationCode::INV_SELL_INVALID_COUNT
                                                        : ValidationCode::SUCCESS;
}

void GameMarketSell::internalProcess(PlayerState& player, MetricsData& metrics) {
  const MarketListing listing{slot, item, count, price, advertise};
  if (!requireMarket(player).listings.emplace(slot, listing).second)
    throw ArgumentError(fmt::format("something is offered in slot {} already", slot));
  const InventoryEntity sold(item, count);
  player.removeItem(PlayerState::InventoryType::Default, sold);
  triggerEvent(player, {{QuestEventName::MARKET_AD_CREATE, 0}});
  metrics.add("item", &sold);
}

// --- GameMarketCollect

ValidationCode GameMarketCollect::checkValidity(PlayerState& player) {
  const ValidationCode code = checkSlot(player);
  if (code != ValidationCode::SUCCESS) return code;
  if (!findListing(player, slot)) return ValidationCode::QUEST_INACTIVE;
  return player.market->isSold(slot) ? ValidationCode::SUCCESS : ValidationCode::QUEST_INCOMPLETE;
}

InventoryEntityList GameMarketCollect::reward(PlayerState& player) {
  const MarketListing* listing = findListing(player, slot);
  if (!listing) return {};
  return {std::make_shared<InventoryEntity>(CoinsID(), listing->price)};
}

void GameMarketCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const MarketListing listing = requireListing(player, slot);
  const InventoryEntity payment(CoinsID(), listing.price);
  triggerEvent(player, {{QuestEventName::MARKET_AD_SELL, listing.itemId, listing.count}});
  player.market->listings.erase(slot);
  player.market->soldItems.erase(slot);
  player.addItem(PlayerState::InventoryType::Default, payment);
  metrics.add("item", &payment);
}

// --- GameMarketModifyListing

ValidationCode GameMarketModifyListing::checkValidity(PlayerState& player) {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  if (!player.market) return ValidationCode::REQUIREMENTS_NOT_MET;
  if (wasJustModified(*player.market, when)) return ValidationCode::TIMER_DELAYED;
  const MarketListing* listing = findListing(player, slot);
  if (!listing || player.market->isSold(slot)) return ValidationCode::NO_ITEMS_FOUND;
  const bool isAllowed = price <= listing->price &&
                         price <= GameMarketSell::maxPrice(listing->itemId, listing->count) &&
                         price >= GameMarketSell::minPrice(listing->itemId, listing->count);
  return isAllowed ? ValidationCode::SUCCESS : ValidationCode::INV_SELL_INVALID_PRICE;
}

void GameMarketModifyListing::internalProcess(PlayerState& player, MetricsData&) {
  MarketListing& listing = requireListing(player, slot);
  listing.price = price;
  listing.advertise = advertise;
  player.market->lastModified = when;
}

// --- GameMarketTrash

ValidationCode GameMarketTrash::checkValidity(PlayerState& player) {
  const ValidationCode code = checkSlot(player);
  if (code != ValidationCode::SUCCESS) return code;
  // What is sold has been paid for.
  return findListing(player, slot) && !player.market->isSold(slot) ? ValidationCode::SUCCESS
                                                                   : ValidationCode::REQUIREMENTS_NOT_MET;
}

void GameMarketTrash::internalProcess(PlayerState& player, MetricsData&) {
  PlayerMarket& market = requireMarket(player);
  market.listings.erase(slot);
  market.soldItems.erase(slot);
}

// --- GameMarketDelist

std::int64_t GameMarketDelist::buybackCoinCost(const MarketListing& listing) {
  return tuning().multiplyMarketDelistPercent(listing.price);
}

ValidationCode GameMarketDelist::checkValidity(PlayerState& player) {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  if (!player.market) return ValidationCode::REQUIREMENTS_NOT_MET;
  if (wasJustModified(*player.market, when)) return ValidationCode::TIMER_DELAYED;
  if (user != player.info.userId) return ValidationCode::UNKNOWN_FAILURE;
  const MarketListing* listing = findListing(player, slot);
  if (!listing) return ValidationCode::NO_ITEMS_FOUND;
  std::int64_t spaces = player.inventory.calcInventoryRequired(listing->itemId, listing->count);
  if (getStaticDataVersion() >= dataSince::delistingNeedsSpace) spaces += getPlayerInventoryUsed(player);
  if (getPlayerInventoryLimit(player) < spaces) return ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
  return canPay(player, CoinsID(), buybackCoinCost(*listing));
}

InventoryEntityList GameMarketDelist::reward(PlayerState& player) {
  const MarketListing* listing = findListing(player, slot);
  if (!listing) return {};
  return {std::make_shared<InventoryEntity>(listing->itemId, listing->count)};
}

InventoryEntityList GameMarketDelist::cost(PlayerState& player) {
  const MarketListing* listing = findListing(player, slot);
  if (!listing) return {};
  return {std::make_shared<InventoryEntity>(CoinsID(), buybackCoinCost(*listing))};
}

// --- GameMarketUnlockSlot

ValidationCode GameMarketUnlockSlot::checkValidity(PlayerState& player) {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  if (!player.market) return ValidationCode::REQUIREMENTS_NOT_MET;
  if (player.market->size >= tuning().marketMaxSlots) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  return canPay(player, cost(player));
}

InventoryEntityList GameMarketUnlockSlot::cost(PlayerState&) {
  return {std::make_shared<InventoryEntity>(DiamondsID(), tuning().marketSlotCost)};
}

void GameMarketUnlockSlot::internalProcess(PlayerState& player, MetricsData&) {
  PlayerMarket& market = requireMarket(player);
  const InventoryEntityList paid = cost(player);
  player.removeItems(PlayerState::InventoryType::Default, paid);
  player.addPiggybank(CommandXPEnum::MARKET_ADD_SLOT, cut32(sellValue(paid)));
  ++market.size;
}

}  // namespace quav
