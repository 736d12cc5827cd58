#include "island/island_greeting.h"

#include "client/game_server_state.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/rules/entities.h"
#include "model/rules/quests/tutorial_set.h"
#include "ui/core/tutorial_port.h"

namespace quav {

void IslandGreeting::describe(TypeBuilder<IslandGreeting>& type) {
  type.base<Component>();
  type.fields<&IslandGreeting::words_>();
}

void IslandGreeting::OnStarted() { startRoutine(greet()); }

Routine<> IslandGreeting::greet() {
  const GameStateManager& world = GameStateManager::Instance();
  co_await until(
      [&world] { return world.grid && world.grid->GridEntitiesLoaded && !world.isTransitingIslands(); });
  if (getPlayerMonsters(*GameServerState::Instance().activePlayer, world.GetCurrentIslandId()).empty())
    TutorialPort::current().LaunchTutorial(words_);
}

}  // namespace quav
