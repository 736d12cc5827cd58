#include "tools/developer/cheats.h"

#include <fmt/format.h>

#include "base/enum_names.h"
#include "base/numbers.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/server/player_sync.h"
#include "commands/inventory/items.h"
#include "commands/mail/mail.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/placing.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/ports/world_port.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/placement.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

GameServerState& changeableGame() {
  GameServerState& game = GameServerState::Instance();
  if (!GameServerState::disableServer) throw Error("a server keeps this player, and would take it back");
  if (!game.staticData || !game.activePlayer) throw Error("there is no player yet");
  if (game.isVisiting()) throw Error("this is the island of somebody else");
  return game;
}

// As the server gives it, so that it is kept like everything else.
void receive(GameServerState& game, std::int32_t item, std::int32_t count) {
  game.enqueueCommand(game.command<ResponseInventoryAdd>(item, count));
  WorldPort::current().SyncUI();
}

WorldEntityPtr makeEntity(PlayerState& player, const EntityStatic& entry, std::int32_t island) {
  if (entry.getType() != EntityType::MONSTER)
    return createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId());
  player.updateRecipeList(entry.getDatabaseID());
  return createMonster(player, entry, tuning().minBreedLevel, island);  // old enough for a pair
}

void place(GameServerState& game, const WorldEntityStatic& entry, std::int32_t count) {
  const GameStateManager& world = GameStateManager::Instance();
  const Ref<Grid>& grid = world.grid;
  if (!grid || !grid->GridEntitiesLoaded || !grid->SyncToGridComplete)
    throw Error("there is no island yet to put it on");
  const GridSpot wanted = spotInSight(*grid);
  if (!wanted.chunk) throw Error("there is no open land");

  PlayerState& player = *game.activePlayer;
  const std::shared_ptr<PlayerState> before = player.deepCopy();
  const std::int32_t island = world.GetCurrentIslandId();
  for (std::int32_t i = 0; i < count; ++i) {
    const GridSpot spot = grid->freeCellNear(entry, *wanted.chunk, wanted.cell);
    const std::int32_t land = spot.chunk->chunkId();
    const auto code = canPlaceItem(player, &entry, island, land, spot.cell.x, spot.cell.y, false);
    if (code != ValidationCode::SUCCESS) {
      // With the next id to give out: the save must call what comes later by the same.
      if (i > 0) game.playerSync->internalHandleSyncState(before);
      throw Error(fmt::format("the island does not take {} of them: {}", count, nameOf(code)));
    }
    const WorldEntityPtr made = makeEntity(player, entry, island);
    made->internalSetPosition(island, land, spot.cell.x, spot.cell.y, false);
    player.addInstanceItem(made);
  }
  // No command does this, so it becomes part of the confirmed player, and the island shows that one.
  game.playerSync->internalHandleSyncState(player.deepCopy());
}

}  // namespace

bool canBeGiven(const EntityStatic& entry) {
  return entry.getType() == EntityType::GENERIC || isPlaceable(&entry);
}

const EntityStatic& findThing(std::string_view name) {
  if (const auto& catalogue = GameServerState::Instance().staticData) {
    const auto id = readNumber<std::int32_t>(name, NumberStyle::integer);
    const std::string wanted = toLower(name);
    for (const auto& [entryId, entry] : catalogue->itemList()) {
      const bool isIt = id == entryId || toLower(entry->entityName) == wanted ||
                        toLower(VykLocalization::getString(entry->entityName)) == wanted;
      if (isIt && canBeGiven(*entry)) return *entry;
    }
  }
  throw NotFoundError(
      fmt::format("nothing is called \"{}\" in version {} of the data", name, getStaticDataVersion()));
}

void give(const EntityStatic& entry, std::int32_t count) {
  if (count < 1) throw Error("that would be nothing");
  GameServerState& game = changeableGame();
  const auto* thing = isPlaceable(&entry) ? dynamic_cast<const WorldEntityStatic*>(&entry) : nullptr;
  thing ? place(game, *thing, count) : receive(game, entry.getDatabaseID(), count);
}

void giveLevel() {
  GameServerState& game = changeableGame();
  const PlayerState& player = *game.activePlayer;
  if (player.info.level >= tuning().maxPlayerLevel) throw Error("there is no higher level");
  receive(game, XPID(), xpToLevel(player) - static_cast<std::int32_t>(player.inventory.count(XPID())));
}

void giveLetters(std::int32_t count) {
  GameServerState& game = changeableGame();
  const auto mailbox = std::make_shared<Mailbox>(*game.activePlayer->mailbox);
  for (std::int32_t i = 0; i < count; ++i) {
    Mail letter;
    letter.id = letter.senderId = std::to_string(i);
    letter.subject = fmt::format("Subject: {}", i);
    letter.message = fmt::format("Message{}", i);
    mailbox->addMail(std::move(letter));
  }
  game.enqueueCommand(game.command<ResponseMailRefresh>(mailbox));
}

}  // namespace quav
