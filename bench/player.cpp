// Reads and writes the save of a player with 2,000 placed entities and 500 quests; the other side only parses
// the same text, or only writes the finished JSON. Then runs commands of this player again, beside running
// them first.

#include <malloc.h>

#include "client/game_server_state.h"
#include "commands/framework/server_command.h"
#include "commands/framework/server_command_queue.h"
#include "compare.h"
#include "foundation/json/json_reader.h"
#include "foundation/json/json_serializer.h"
#include "model/catalogue/decoration_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/player/decoration.h"
#include "model/player/monster.h"
#include "model/player/player_state.h"
#include "model/player/structure.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

constexpr std::int32_t monsterKind = 200, structureKind = 300, decorationKind = 400;

template <class T>
void addKind(GameStaticState& catalogue, std::int32_t id) {
  auto kind = std::make_shared<T>();
  kind->databaseId = id;
  catalogue.addEntity(kind);
}

void makeCatalogue() {
  auto catalogue = std::make_shared<GameStaticState>();
  GameServerState::Instance().staticData = catalogue;
  addKind<MonsterStatic>(*catalogue, monsterKind);
  addKind<StructureStatic>(*catalogue, structureKind);
  addKind<DecorationStatic>(*catalogue, decorationKind);
  auto island = std::make_shared<IslandStatic>();
  island->databaseId = 1;
  auto grid = std::make_shared<GridStatic>();
  grid->width = grid->height = 50;
  island->addGrid(grid);
  catalogue->addIsland(island);
  for (std::int32_t id = 1; id <= 500; ++id) {
    auto quest = std::make_shared<QuestStatic>();
    quest->databaseId = id;
    catalogue->quests.Add(quest);
  }
  catalogue->playerStaticState = std::make_shared<PlayerStateStatic>();
  catalogue->playerStaticState->StartingIslands = {IslandStaticDbRef(1)};
}

std::string makeSave() {
  PlayerState player;
  player.addGridPopulated(1, 0, ServerTime());
  for (int i = 0; i < 2000; ++i) {
    const std::int32_t id = player.generateInstanceId();
    WorldEntityPtr entity;
    if (i % 4 == 0) {
      entity = std::make_shared<Monster>(monsterKind, id);
    } else if (i % 4 == 1) {
      auto structure = std::make_shared<Structure>(structureKind, id, id);
      for (int n = 0; n < 3; ++n) structure->craftingQueue.addQueue(n, 60, ServerTime(1000));
      entity = structure;
    } else {
      entity = std::make_shared<Decoration>(decorationKind, id);
    }
    entity->internalSetPosition(1, 0, i % 50, i / 50, false);
    player.addInstanceItem(entity);
  }
  for (const auto& quest : GameServerState::Instance().getStaticData()->quests.GetList()) {
    player.activeQuests.push_back(Quest::Create(*quest));
  }
  return player.toJson().ToString();
}

// Gives an item, of which all quests hear.
struct Gain : ServerCommand {
  static constexpr std::int32_t commandCode = 1;
  std::int32_t commandType() const override { return commandCode; }
  std::string commandName() const override { return "gain"; }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData&) override {
    player.addItem(PlayerState::InventoryType::Default, decorationKind, 1);
  }
};

JsonObject execute(int commands) {
  GameServerState& game = GameServerState::Instance();
  game.currentQueue = std::make_shared<ServerCommandQueue>();
  for (int i = 0; i < commands; ++i) {
    const auto command = std::make_shared<Gain>();
    command->when = game.getTime();
    game.processGameCommand(*command);
    game.currentQueue->Add(command);
  }
  return game.currentQueue->toJson();
}

void compareReplays(const std::string& save) {
  GameServerState& game = GameServerState::Instance();
  game.commandClasses.add<Gain>();
  game.resetPlayerState(-1, JsonReader(save).readObject());
  const JsonObject thousand = execute(1000), fiveThousand = execute(5000);
  compare("replay 1,000 commands", 15, [&] { game.replayOntoSnapshot({thousand}); }, [] { execute(1000); });
  compare(
      "5,000 beside 5 times 1,000", 9, [&] { game.replayOntoSnapshot({fiveThousand}); },
      [&] {
        for (int i = 0; i < 5; ++i) game.replayOntoSnapshot({thousand});
      });
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  // A game that runs on has this memory already; here each round would ask the system for it again.
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  makeCatalogue();
  const std::string save = makeSave();
  const PlayerState player(-1, JsonReader(save).readObject());
  const JsonObject finished = player.toJson();
  std::size_t sum = 0;  // so that nothing is optimised away
  compare(
      "read a player", 25,
      [&] { sum += PlayerState(-1, JsonReader(save).readObject()).getInstanceItems().size(); },
      [&] { sum += JsonSerializer::Decode(save).table().size(); });
  compare(
      "write a player", 25, [&] { sum += player.toJson().ToString().size(); },
      [&] { sum += finished.ToString().size(); });
  compareReplays(save);
  return sum == 0;
}
