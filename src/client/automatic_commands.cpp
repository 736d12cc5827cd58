#include "client/automatic_commands.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/saves/save_files.h"
#include "commands/crafting/collecting.h"
#include "commands/entities/collecting.h"
#include "commands/entities/settings.h"
#include "commands/friends/leaderboards.h"
#include "commands/inventory/items.h"
#include "commands/inventory/tokens.h"
#include "commands/islands/land.h"
#include "commands/quests/collecting.h"
#include "commands/structures/slots.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/server_command_queue.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/ports/world_port.h"
#include "model/rules/coins.h"
#include "model/rules/entities.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {

void AutomaticCommands::update() {
  PlayerState& player = *game_.activePlayer;
  if (player.voterBox.checkCanReset(game_.getTime())) game_.tryCommand(game_.command<GameResetVoteBox>());
  collectEscrow();
  collectTokens();
  runServerLaunches();
  addUnlockedGrids();
  findLikes();
}

bool AutomaticCommands::isAutomatic(const ServerCommand& command) {
  constexpr std::array all = {GameResetVoteBox::commandCode,      GameEscrowCollect::commandCode,
                              GameTokensCollect::commandCode,     GameAddGrid::commandCode,
                              GameHatcherySyncSlots::commandCode, GameEntityUpdateLikedItem::commandCode};
  if (const auto* naming = dynamic_cast<const GameEntityRename*>(&command)) return !naming->name;
  if (const auto* work = dynamic_cast<const GameCraftQueueCollect*>(&command)) {
    const WorldEntityPtr place = findItemInstance(work->instanceId);
    return place && isBoat(*place);  // which comes and goes
  }
  return contains(all, command.commandType());
}

void AutomaticCommands::collectEscrow() {
  const auto waiting = game_.activePlayer->inventoryEscrow.getItemList();
  for (const auto& entry : waiting) {
    if (entry->count <= 0) continue;
    const std::int64_t atOnce =
        std::min<std::int64_t>(entry->count, std::numeric_limits<std::int32_t>::max());
    game_.tryCommand(game_.command<GameEscrowCollect>(entry->getDatabaseID(), cut32(atOnce)));
  }
}

void AutomaticCommands::collectTokens() {
  const auto box = game_.activePlayer->tokenBox;
  if (!box || box->getTokenDictionary().empty()) return;
  const ServerTime latest = box->getTokenDictionary().rbegin()->second.timestamp;
  if (!latest.isAfter(game_.activePlayer->latestTokenCollected())) return;
  const auto code = game_.tryCommand(game_.command<GameTokensCollect>(latest));
  if (code == ValidationCode::SUCCESS) game_.TokenDataUpdated();  // on a visit they wait
}

void AutomaticCommands::addUnlockedGrids() {
  PlayerState& player = *game_.activePlayer;
  // On a visit the player may have no new land. It comes at home, also when another player object has taken
  // this one's place meanwhile, which knows the level from the beginning.
  if (game_.isVisiting() || !player.hasIsland(coreIslandId())) return;
  const bool isNewLevel = player.info.level != player.mostRecentLevel;
  if (!std::exchange(player.mayLackLand, false) && !isNewLevel) return;
  bool isLate = false;
  // The land of other islands comes with them, but for what the catalogue has gained since.
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    const std::int32_t islandId = island->islandDatabaseId;
    for (const auto& [gridId, grid] : island->staticData->grids) {
      if (grid->UnlockAtLevel > player.info.level || player.hasGrid(islandId, gridId)) continue;
      const auto code = game_.tryCommand(game_.command<GameAddGrid>(islandId, std::int32_t{gridId}));
      isLate |= code == ValidationCode::SUCCESS && !isNewLevel;
    }
  }
  // Levels bring the hatchery its places, too.
  if (const auto hatchery = player.findHatchery())
    game_.tryCommand(game_.command<GameHatcherySyncSlots>(std::int32_t{hatchery->instanceId}));
  player.mostRecentLevel = player.info.level;
  if (isNewLevel) WorldPort::current().SyncUI();
  if (isLate) WorldPort::current().SyncPlayerState();  // nobody will celebrate the level that opened it
}

// A monster that likes nothing yet looks around itself whenever the player is read back, which client and
// server do at different times. As a command both hear of it, in the batch of what brought the liked thing:
// nothing is sent before this has run, also when the program has ended in between.
// The others find what is new to them here, too: what was just bought, what came while they slept at the inn,
// or what they have come to like since it stands there. That waits until the player has taken their coins,
// which would be put aside for another hour.
void AutomaticCommands::findLikes() {
  PlayerState& player = *game_.activePlayer;
  constexpr int enough = 2;
  if (game_.isVisiting() || refusedLikes_ >= enough || !std::exchange(player.mayLackLikes, false)) return;
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    if (island->staticData == limboIsland()) continue;
    const std::vector<WorldEntityPtr> all = island->getInstanceItems();
    for (const WorldEntityPtr& entity : all) {
      const auto monster = std::dynamic_pointer_cast<Monster>(entity);
      if (!monster || (monster->uniqueLikes() > 0 && hasSungAnHour(*monster, game_.getTime()))) continue;
      std::vector<std::int32_t> missed;  // all of a kind that is new, before the first one makes it known
      for (const WorldEntityPtr& other : all) {
        const std::int32_t kind = other->staticData.Id();
        if (other != entity && monster->likes(kind) && monster->likedItemCount(kind) == 0)
          missed.push_back(other->instanceId);
      }
      for (const std::int32_t id : missed)
        game_.tryCommand(
            game_.command<GameEntityUpdateLikedItem>(monster->instanceId, std::int32_t{id}, true));
    }
  }
}

void AutomaticCommands::noteRefusal(ServerCommandQueue& batch) {
  refusedLikes_ += std::ranges::any_of(batch.commands(), [](const std::shared_ptr<ServerCommand>& command) {
    const auto* like = dynamic_cast<const GameEntityUpdateLikedItem*>(command.get());
    return like && like->addItem;
  });
}

// --- quests

namespace {

// A quest that is collected can bring others that are done already.
template <class Collect>
void collectInvisible(GameServerState& game, const std::vector<QuestPtr>& active) {
  std::vector<QuestPtr> all = active;
  for (std::size_t i = 0; i < all.size(); ++i) {
    const QuestPtr quest = all[i];
    const QuestStatic* definition = quest->data.get();
    if (!quest->IsDone() || definition->hasProperty(QuestStatic::PROP_VISIBLE) ||
        definition == QuestManager::Instance().CurrentTutorial) {
      continue;
    }
    game.tryCommand(game.command<Collect>(quest->getDatabaseID()));
    for (const QuestPtr& next : active) {
      if (!contains(all, next)) all.push_back(next);
    }
  }
}

}  // namespace

void AutomaticCommands::checkInvisibleQuests() {
  collectInvisible<GameQuestCollect>(game_, game_.activePlayer->activeQuests);
  collectInvisible<GameAchievementCollect>(game_, game_.activePlayer->activeAchievements);
}

// --- what the server asks for

JsonArray AutomaticCommands::launchesToJson() const {
  JsonArrayBuilder json;
  for (const ResponseLaunchCommands& launch : launches_) json.add(launch.toJson());
  return json.build();
}

void AutomaticCommands::launchesFromJson(const JsonArray& json) {
  launches_.clear();
  for (const JsonObject& launch : json.objects()) launches_.emplace_back().fromJson(launch);
}

// On a visit the player may do next to nothing, so they wait until the player is home.
void AutomaticCommands::runServerLaunches() {
  while (!launches_.empty() && !game_.isVisiting()) {
    // Whenever the program ends, the next start finds the whole launch undone or done.
    game_.saves->recordTogether([this] {
      const ResponseLaunchCommands launch = std::move(launches_.front());
      launches_.pop_front();
      run(launch);
      game_.saves->recordState();
    });
  }
}

void AutomaticCommands::run(const ResponseLaunchCommands& launch) {
  if (!launch.commands) return;
  const auto commands = launch.commands->commands();
  for (const std::shared_ptr<ServerCommand>& command : commands) {
    if (!command) continue;
    try {
      if (!command->when.isValid()) command->when = game_.getTime();
      const bool isValid = game_.commandValidate(*command) == ValidationCode::SUCCESS;
      if (!isValid && launch.mode == ResponseLaunchCommands::MODE_CUT_SHORT) return;
      if (!isValid && launch.mode == ResponseLaunchCommands::MODE_SKIP_INVALIDS) continue;
      game_.enqueueCommand(command);
    } catch (const std::exception&) {
      Log::currentException("a command that the server asked for");
    }
  }
}

}  // namespace quav
