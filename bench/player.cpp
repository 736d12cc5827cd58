// A player with 2,000 placed entities and 500 quests, read and written; the other side only parses and writes
// the same text. Then 1,000 commands, replayed onto the confirmed player; the other side is their first run.

#include "commands/framework/server_command.h"
#include "commands/framework/server_command_queue.h"
#include "compare.h"
#include "foundation/json/json_reader.h"
#include "model/content_game.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

constexpr std::int32_t coreIsland = 1, coins = 4, decoration = 400, monster = 200;

struct Gain : ServerCommand {
  static constexpr std::int32_t commandCode = 90001;
  std::int32_t commandType() const override { return commandCode; }
  std::string commandName() const override { return "gain"; }
  void internalProcess(PlayerState& player, MetricsData&) override {
    player.addItem(PlayerState::InventoryType::Default, coins, 1);
  }
};

void fill(PlayerState& player) {
  const GameStaticState& catalogue = ContentGame::catalogue();
  for (std::int32_t i = 0; i < 2000; ++i) {
    const auto entity =
        GameServerState::createEntityInstanceFromStatic(*catalogue.getItemByID(i % 10 ? decoration : monster),
                                                        player.myGlobalRNG, player.generateInstanceId());
    entity->internalSetPosition(coreIsland, 0, i % 20, i / 20 % 20, false);
    player.addInstanceItem(entity);
  }
  for (std::int32_t i = 0; i < 500; ++i) {
    player.getActiveQuests().push_back(
        Quest::Create(*catalogue.questList()[i % catalogue.questList().size()]));
  }
}

std::shared_ptr<ServerCommandQueue> commands(int count) {
  auto queue = std::make_shared<ServerCommandQueue>();
  for (int i = 0; i < count; ++i) {
    auto command = std::make_shared<Gain>();
    command->when = GameServerState::Instance().getTime();
    queue->Add(std::move(command));
  }
  return queue;
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  ContentGame content;
  GameServerState& game = content.game();
  game.commandClasses.add<Gain>();
  game.fromJson(0, JsonObject());
  fill(*game.lastSaveSnapshot);
  game.resetPlayerState(game.lastSaveSnapshot);

  const std::string text = game.activePlayer->toJson().ToString();
  const JsonObject parsed = JsonReader(text).readObject();
  fmt::print("a save of {} kB\n", text.size() / 1024);
  compare(
      "read a player", 15, [&] { PlayerState(0, JsonReader(text).readObject()); },
      [&] { JsonReader(text).readObject(); });
  compare(
      "write a player", 15, [&] { game.activePlayer->toJson().ToString(); }, [&] { parsed.ToString(); });
  for (const int count : {1000, 4000}) {
    const JsonObject batch = commands(count)->toJson();
    compare(
        fmt::format("replay {} commands", count), 7, [&] { game.replayOntoSnapshot({batch}); },
        [&] {
          ServerCommandQueue queue(batch);
          game.processCommandQueue(queue);
        });
  }
}
