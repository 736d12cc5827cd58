#include <gtest/gtest.h>

#include "app/game_types.h"
#include "client/game_server_state.h"
#include "commands/framework/server_command.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/play/play.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/player/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "world/game_state_manager.h"
#include "world/grid.h"

namespace quav {
namespace {

// The home island of a player whose first two monsters, Pip and Bo, have grown to some level.
class BreedingTest : public testing::Test {
 public:
  BreedingTest() {
    GameServerState::Initialize();
    GameServerState::disableServer = true;
    registerGameTypes(engine.assets());
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("island/scene"));
    const auto isLoaded = [] {
      const auto& grid = GameStateManager::Instance().grid;
      return grid && grid->GridEntitiesLoaded;
    };
    for (int i = 0; i < 1000 && !isLoaded(); ++i) engine.frame(0.05);
    monsters = getPlayerMonsters(*game().activePlayer, coreIslandId());
    monsters.at(0)->name = "Pip";
    monsters.at(1)->name = "Bo";
    game().CommandExecuted.subscribe(&engine, [this](const ServerCommand& command) {
      bred += command.inner().commandName() == "breed_start";
    });
  }
  ~BreedingTest() override { GameServerState::Initialize(); }

  static GameServerState& game() { return GameServerState::Instance(); }
  void grow(int level) {
    for (const MonsterPtr& monster : monsters) monster->setLevel(level);
  }
  void open() {
    GameStateManager::Instance().grid->AttemptSelectEntity(
        GameStateManager::Instance().grid->view(groundId()));
    play(R"(
click "ContextButton_Breed"
wait "menu_breeding"
wait 1)");
  }
  static std::int32_t groundId() {
    const EntityStatic& ground = *tuning().breedingGround.Object();
    return findEntities(*game().activePlayer, ground, coreIslandId()).at(0)->instanceId;
  }
  void play(const char* script) { ASSERT_EQ(Play(engine, script, "breeding").finish(0.1), ""); }
  void shoot(const char* name) {
    if (const char* folder = std::getenv("SHOTS"))
      writePng(engine.graphics().screenshot(), std::string(folder) + "/" + name + ".png");
  }

  Engine engine{{.display = EngineOptions::Display::offscreen,
                 .sound = EngineOptions::Sound::mixed,
                 .size = {1280, 720},
                 .content = QUAV_CONTENT}};
  std::vector<MonsterPtr> monsters;
  int bred = 0;
};

TEST_F(BreedingTest, TwoMonstersOnTheNestGetAnEgg) {
  grow(2);
  open();
  shoot("breeding");
  play(R"(
drag "PIPFROND-Pip/Picture" to "Breeding slot[1]"
wait 0.5
click "Breed"
expect "menu_popup_notification/Text" "It takes two*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
drag "BOMBU-Bo/Picture" to "Breeding slot[2]"
wait 0.5)");
  shoot("breeding_pair");
  EXPECT_EQ(bred, 0);
  play(R"(
click "Breed"
wait no "menu_breeding"
click "ContextButton_Breed"
expect "menu_popup_notification/Text"
expect no "menu_breeding")");
  EXPECT_EQ(bred, 1);
}

TEST_F(BreedingTest, OnlyTwoKindsThatAreOldEnoughCanBePutTogether) {
  grow(1);
  open();
  shoot("breeding_young");
  play(R"(
drag 249 408 to 692 360
expect no "Breeding slot/Picture"
click "menu_breeding/Close"
wait no "menu_breeding")");

  grow(2);
  monsters[1]->staticData = monsters[0]->staticData;
  play(R"(
click "ContextButton_Breed"
wait 1
drag "PIPFROND-Pip/Picture" to "Breeding slot[1]"
wait 0.5
drag 249 520 to 788 360
expect 1 "Breeding slot/Picture"
drag "Breeding slot/Picture" to "menu_breeding/Title"
wait 0.5
drag "PIPFROND-Bo/Picture" to "Breeding slot[1]"
expect 1 "Breeding slot/Picture"
expect "PIPFROND-Pip/Picture")");
}

TEST_F(BreedingTest, TheLastPairCanBeBredAgain) {
  grow(2);
  game().activePlayer->info.setLastBreedingCombination(groundId(), monsters[0]->instanceId,
                                                       monsters[1]->instanceId);
  open();
  play(R"(
click "ContextButton_Retry_Breed"
expect "menu_popup_retry_breed/Second monster/Monster name" "Bo"
wait 0.5)");
  shoot("breeding_retry");
  play(R"(
click "menu_popup_retry_breed/Yes"
wait no "menu_breeding")");
  EXPECT_EQ(bred, 1);
}

}  // namespace
}  // namespace quav
