#pragma once

#include <malloc.h>

#include <algorithm>
#include <memory>

#include "app/game_types.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/all_data.h"
#include "model/player/player_state.h"

namespace quav {

// The whole game without window and server, on the home island of a new player. Its clocks go with its
// frames.
class HomeIsland {
 public:
  explicit HomeIsland(EngineOptions::Display display)
      : engine({.display = display, .content = QUAV_CONTENT, .clock = &clock_}) {
    // Memory that has been used stays, as in the game.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_ARENA_MAX, 1);
    Log::setPrinted(false);
    registerGameTypes(engine.assets());
    GameServerState::disableServer = true;
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("island/scene"));
    while (!isShown()) engine.frame(1.0 / 60);
  }
  ~HomeIsland() {
    GameServerState::Initialize();
    AllData::SetInstance(nullptr);
  }

  static Grid& grid() { return *GameStateManager::Instance().grid; }
  static PlayerState& player() { return *GameServerState::Instance().activePlayer; }
  static bool isShown() {
    const GameStateManager& world = GameStateManager::Instance();
    return world.grid && world.grid->GridEntitiesLoaded && !world.isLoading();
  }

 private:
  struct FrameClock final : Clock {
    std::int64_t calendarMillis() const override { return 1'751'371'200'000 + bootMillis(); }
    std::int64_t bootMillis() const override {
      return Engine::exists() ? static_cast<std::int64_t>(Engine::current().time() * 1000) : 0;
    }
  } clock_;

 public:
  Engine engine;
};

}  // namespace quav
