// Reads and writes the save of a player with 2,000 placed entities and 500 quests; the other side only parses
// the same text, or only writes the finished JSON. Then runs commands of this player again, beside running
// them first.

#include <malloc.h>

#include "compare.h"
#include "json/json_serializer.h"
#include "large_player.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"

namespace quav {
namespace {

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
  const std::string save = makeSave(2000);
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
