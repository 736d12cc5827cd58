#include "base/log.h"
#include "client/game_server_state.h"
#include "foundation/json/json_reader.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"

// The input is a save. One that reads must be written, and read and be written the same again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  Log::setPrinted(false);
  static const auto catalogue = GameServerState::Instance().staticData = std::make_shared<GameStaticState>();
  const auto rewrite = [](const std::string& save) {
    return PlayerState(-1, JsonReader(save).readObject()).toJson().ToString();
  };
  std::string written;
  try {
    written = rewrite(std::string(reinterpret_cast<const char*>(data), size));
  } catch (const std::exception&) {
    return 0;
  }
  const std::string second = rewrite(written);
  if (second != rewrite(second)) std::abort();
  return 0;
}
