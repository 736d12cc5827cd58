#pragma once

#include "base/clock.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "model/catalogue/game_static_state.h"
#include "model/source_content.h"

namespace quav {

// The game as it starts with the content in this folder, at a time that only a test moves. Island 0 is limbo,
// 1 the core island and 2 another one.
struct ContentGame {
  static constexpr std::int64_t start = 1704121200000;  // the first of January 2024, when a day begins

  explicit ContentGame(EngineOptions options = {}, const std::filesystem::path& ownData = {},
                       int version = 17831)
      : engine(std::move(options)), data(SourceContent(ownData).allData()) {
    GameServerState::Initialize();
    AllData::SetInstance(data);
    clock.calendar = start;
    game().setClock(clock);
    game().couponList = data->Coupons;
    game().gatherStaticData(version);
  }
  ~ContentGame() {
    GameServerState::Initialize();
    AllData::SetInstance(nullptr);
  }

  static GameServerState& game() { return GameServerState::Instance(); }
  static const GameStaticState& catalogue() { return *game().getStaticData(); }
  void pass(std::int64_t millis) {
    clock.advance(millis);
    game().updateFrameTime(game().internalNowServerTime());
  }

  Engine engine;
  ManualClock clock;
  std::shared_ptr<AllData> data;
};

}  // namespace quav
