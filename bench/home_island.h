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
#include "model/rules/entities.h"
#include "model/rules/roles.h"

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

  // Adds things until so many stand there, every fifth of them a monster that sings.
  void crowd(int count) {
    constexpr std::int32_t singers[] = {200, 201, 202, 203, 204, 205, 206, 207, 208, 209},
                           structures[] = {320, 321, 330}, decorations[] = {400, 401, 402, 403, 404};
    const auto placed = player().getIslandItems(coreIslandId());
    for (int i = static_cast<int>(placed.size()); i < count; ++i) {
      const int turn = i / 5;
      const std::int32_t kind = i % 5 == 0   ? singers[turn % std::size(singers)]
                                : i % 5 == 1 ? structures[turn % std::size(structures)]
                                             : decorations[i % std::size(decorations)];
      const auto made =
          improvedCreateEntityInstanceFromStatic(player(), requireDefinition<EntityStatic>(kind), 0, 1, 1);
      made->internalSetPosition(coreIslandId(), 0, i % 15, i / 15 % 15, false);  // they may overlap
      player().addInstanceItem(made);
    }
    grid().SyncGridToData();
    for (int i = 0; i < 300; ++i) engine.frame(1.0 / 60);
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
