#include "commands/buying_missing.h"

#include "base/error.h"
#include "base/numbers.h"
#include "model/catalogue/offer.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

void GameDiamondsBuyMissing::ownKeys(JsonKeys& json) {
  if (json.reading()) {
    childCommand =
        GameServerStateBase::Instance().internalCreateCommand(json.reading()->getJsonObject("child"));
  } else if (childCommand) {
    childCommand->playerLevelAfter = playerLevelAfter;
    childCommand->playerXpAfter = playerXpAfter;
    if (rngAfter) childCommand->rngAfter = rngAfter;
    json.writing()->add("child", childCommand->toJson());
  }
  json.key("item", databaseId);
  json.key("cost", price);
  json.keyUnless("purchaseItems", purchasedItems, std::nullopt);
}

std::string GameDiamondsBuyMissing::commandName() const {
  return childCommand ? childCommand->commandName() : Command::commandName();
}

ServerCommand& GameDiamondsBuyMissing::child() const {
  if (!childCommand) throw NotFoundError("there is nothing to buy anything for");
  return *childCommand;
}

// --- what it costs

std::int32_t GameDiamondsBuyMissing::offerDiamondCost(PlayerState& player) {
  return childCommand ? offer().applyModDiamondDown(childCommand->diamondCost(player)) : 0;
}

InventoryEntityList GameDiamondsBuyMissing::reward(PlayerState& player) { return child().reward(player); }

InventoryEntityList GameDiamondsBuyMissing::cost(PlayerState& player) {
  return {std::make_shared<InventoryEntity>(DiamondsID(), offerDiamondCost(player))};
}

InventoryEntityList GameDiamondsBuyMissing::combinedCost(PlayerState& player) {
  InventoryEntityList costs = cost(player);
  for (const InventoryEntityPtr& item : child().cost(player))
    costs.push_back(std::make_shared<InventoryEntity>(*item));
  for (const InventoryEntityPtr& bought : purchasedItems ? *purchasedItems : child().missingItems(player)) {
    const auto same = std::ranges::find(costs, bought->getDatabaseID(),
                                        [](const InventoryEntityPtr& item) { return item->getDatabaseID(); });
    if (same != costs.end()) (*same)->internalAddCount(-bought->count);
  }
  return costs;
}

// --- buying

ValidationCode GameDiamondsBuyMissing::checkValidity(PlayerState& player) {
  const std::int32_t diamonds = offerDiamondCost(player);
  if (diamonds == 0) return ValidationCode::INVALID_COST_LIST;
  if (player.inventory.count(DiamondsID()) < diamonds) return ValidationCode::INSUFFICIENT_CURRENCY;
  const InventoryEntityList missing = child().missingItems(player);
  if (missing.empty()) return ValidationCode::INVALID_COST_LIST;

  switch (const ValidationCode code = child().valid(player)) {
    case ValidationCode::SUCCESS:
      return ValidationCode::INVALID_COST_LIST;
    case ValidationCode::INSUFFICIENT_CURRENCY:
    case ValidationCode::REQUIREMENTS_NOT_MET:
      break;
    case ValidationCode::INSUFFICIENT_ITEM:
      if (GameServerStateBase::Instance().getStaticDataVersion() >= dataSince::missingItems) break;
      [[fallthrough]];
    default:
      return code;
  }

  // The player pays what was shown, or nothing.
  const bool isSame =
      (price == 0 || price == diamonds) && (!purchasedItems || sameContents(&*purchasedItems, &missing));
  if (!isSame) return ValidationCode::COST_MISMATCH;
  price = diamonds;
  purchasedItems = missing;
  return ValidationCode::SUCCESS;
}

void GameDiamondsBuyMissing::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntityList items = purchasedItems ? *purchasedItems : child().missingItems(player);
  const std::int32_t diamonds = price != 0 ? price : offerDiamondCost(player);
  player.addItems(PlayerState::InventoryType::Default, items);
  player.removeItem(PlayerState::InventoryType::Default, {DiamondsID(), diamonds});
  player.addPiggybank(CommandXPEnum::DIAMOND_BUY_MISSING, diamonds);
  child().executed = true;
  child().internalProcess(player, metrics);
  placed = childCommand->placed;
  metrics.add("missing_items_diamond_cost", std::int64_t{diamonds});
  metrics.add("missing_items", items);
}

}  // namespace quav
