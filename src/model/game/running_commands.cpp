#include <algorithm>

#include "base/containers.h"
#include "model/catalogue/command_xp_enum.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/game/player_scope.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/levels.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t purchaseCommand = 502;  // paid for with money, not with a token

}  // namespace

MetricsData& GameServerStateBase::processGameCommand(ServerCommand& command) {
  const bool isResponse = dynamic_cast<ServerCommandResponse*>(&command);
  // A command runs at its own time, which may be older than the frame: what runs again must end as it did the
  // first time, timers included.
  const FrameTimeScope time(*this);
  if (!isForFrontEnd) updateFrameTime(currentInternalTime);
  if (!isResponse) currentFrameTime = command.when;
  if (!isResponse) {
    PlayerInfo& info = activePlayer->info;
    if (info.lastBatch.isAfter(command.when)) {
      const std::int64_t late = command.when.elapsedTime(info.lastBatch);
      debugPrintWarningCommand(fmt::format("out of order commands: {}: {} seconds", command.commandName(),
                                           static_cast<float>(late) / 1000));
    } else {
      info.lastBatch = command.when;
    }
  }
  MetricsData& metrics = processGameCommandInternal(command);
  if (command.commandType() != purchaseCommand) consumeToken(command);
  checkPlayerLevel();
  metrics.setPlayerLevelAfter(activePlayer->info.level);
  return metrics;
}

void GameServerStateBase::consumeToken(const ServerCommand& command) {
  const EntityStatic* payment = command.offer().getRepresentativeEntity();
  if (!payment) return;
  const auto* token = dynamic_cast<const TokenStatic*>(payment);
  const bool isUsedUp = !token || token->maxCount > 0;
  activePlayer->removeItem(PlayerState::InventoryType::Default,
                           InventoryEntity(payment->getDatabaseID(), isUsedUp ? 1 : 0));
}

// A command that this client does not know keeps its place in the queue, and changes nothing.
void GameServerStateBase::processCommandQueue(ServerCommandQueue& queue) {
  const auto commands = queue.commands();
  for (const std::shared_ptr<ServerCommand>& command : commands) {
    if (command) processGameCommand(*command);
  }
}

std::int32_t GameServerStateBase::outstandingCommands() const {
  return (lastSavedQueue ? lastSavedQueue->commandCount() : 0) +
         (currentQueue ? currentQueue->commandCount() : 0);
}

bool GameServerStateBase::isCommandInFlight(const ServerCommand& command) const {
  const auto holds = [&](const std::shared_ptr<ServerCommandQueue>& queue) {
    return queue && contains(queue->commands(), &command, [](const auto& one) { return one.get(); });
  };
  return holds(lastSavedQueue) || holds(currentQueue);
}

// --- levels

void GameServerStateBase::checkPlayerLevel() {
  if (!staticData) return;
  PlayerState& player = *activePlayer;
  const InventoryEntityPtr xp = player.inventory.internalFindItem(XPID());
  while (player.info.level < tuning().maxPlayerLevel && xp->count >= xpToLevel(player)) {
    xp->internalAddCount(-std::int64_t{xpToLevel(player)});
    const std::int32_t level = player.info.level + 1;
    player.info.level = level;
    questManager->triggerEvent(player, getTime(), {{QuestEventName::PLAYER_LEVEL, level}});
    player.addPiggybank(CommandXPEnum::LEVEL_UP, level);
    if (isForFrontEnd) SendMetricEvent("level_up", {{"level", std::to_string(level)}});
  }
  if (player.info.level >= tuning().maxPlayerLevel) xp->count = 0;
}

}  // namespace quav
