#include "commands/inventory/tokens.h"

#include "model/catalogue/entities/token_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"

namespace quav {

// --- GameTokensCollect

ValidationCode GameTokensCollect::checkValidity(PlayerState& player) {
  return player.tokenBox && player.tokenBox->containsTokenWithID(collectTime.getLong())
             ? ValidationCode::SUCCESS
             : ValidationCode::UNKNOWN_FAILURE;
}

void GameTokensCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  InventoryEntityList gained;
  const auto rewards = player.tokenBox ? player.tokenBox->getTokenDictionary() : TokenBox::Tokens();
  for (const auto& [time, reward] : rewards) {
    if (!reward.timestamp.isAfterAUntilB(player.latestTokenCollected(), collectTime)) continue;
    gained.push_back(std::make_shared<InventoryEntity>(reward.entityId, reward.count));
    const TokenStatic* token = findDefinition<TokenStatic>(reward.entityId);
    if (token && token->timeStamp != 0) player.inventory.addTimeStamp({token->timeStamp, when});
    player.tokenBox->removeToken(time);
  }
  player.addItems(PlayerState::InventoryType::Default, gained);
  metrics.add("items", gained);
  player.setLatestTokenCollected(collectTime);
}

// --- ResponseTokensUpdate

void ResponseTokensUpdate::ownKeys(JsonKeys& json) {
  if (json.writing()) json.writing()->add("data", tokenBox.toJson());
  if (json.reading()) {
    tokenBox = TokenBox(GameServerStateBase::DATA_FORMAT_VERSION, json.reading()->getJsonObject("data"));
  }
}

void ResponseTokensUpdate::internalProcess(PlayerState& player, MetricsData&) {
  player.tokenBox = std::make_shared<TokenBox>(tokenBox);
}

}  // namespace quav
