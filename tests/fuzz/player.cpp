#include "base/log.h"
#include "json/json_reader.h"
#include "model/content_game.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"

// The input is a save. One that reads must be written, and read and be written the same again; and the
// repairs of old saves may fail, but not leave anything half done. What the game writes for a new player is a
// good start.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  Log::setPrinted(false);
  static auto& game = *new ContentGame;
  const auto read = [](const std::string& save) {
    return std::make_shared<PlayerState>(-1, JsonReader(save).readObject());
  };
  const auto rewrite = [&](const std::string& save) { return read(save)->toJson().ToString(); };
  std::string written;
  try {
    written = rewrite(std::string(reinterpret_cast<const char*>(data), size));
  } catch (const Error&) {
    return 0;
  }
  const std::string second = rewrite(written);
  if (second != rewrite(second)) std::abort();

  const auto player = read(second);
  try {
    updateStaticDataVersion(player, game.game().getTime(), 17796, 17831);
  } catch (const Error&) {
    if (player->toJson().ToString() != second) std::abort();
  }
  rewrite(player->toJson().ToString());
  return 0;
}
