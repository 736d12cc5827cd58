#include <utility>

#include "app/game_fixture.h"
#include "engine/input/input.h"
#include "engine/input/input_script.h"
#include "engine/ui/widget_collider.h"
#include "menus/monsters/breeding_entry.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/rules/entities.h"

namespace quav {
namespace {

// The home island of a player whose first two monsters, Pip and Bo, have grown to some level.
class BreedingTest : public IslandFixture {
 public:
  BreedingTest() {
    monsters = getPlayerMonsters(*game().activePlayer, coreIslandId());
    monsters.at(0)->name = "Pip";
    monsters.at(1)->name = "Bo";
  }
  void grow(int level) {
    for (const MonsterPtr& monster : monsters) monster->setLevel(level);
  }
  void open() {
    grid().AttemptSelectEntity(grid().view(groundId()));
    play(R"(
wait "menu_breeding"
wait 1)");
  }
  static std::int32_t groundId() {
    const EntityStatic& ground = *tuning().breedingGround.Object();
    return findEntities(*game().activePlayer, ground, coreIslandId()).at(0)->instanceId;
  }

  std::vector<MonsterPtr> monsters;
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
click "BOMBU-Bo/Picture"
wait 0.5)");
  shoot("breeding_pair");
  EXPECT_EQ(timesDone("breed_start"), 0);
  play(R"(
click "Breed"
wait no "menu_breeding"
expect "ContextButton_SpeedUp"
expect no "ContextButton_Breed")");
  EXPECT_EQ(timesDone("breed_start"), 1);
}

TEST_F(BreedingTest, OnlyTwoKindsThatAreOldEnoughCanBePutTogether) {
  grow(1);
  open();
  shoot("breeding_young");
  play(R"(
drag 88 378 to 692 360
expect no "Breeding slot/Picture"
click "PIPFROND-Pip"
expect "Level notification label" "*level 2*"
wait 1)");
  const auto expectsNoTouch = [this] {
    const SceneObject* picture = find("PIPFROND-Pip")->find("Picture");
    EXPECT_TRUE(picture && !picture->require<WidgetCollider>().enabled()) << "a tap has woken it";
  };
  expectsNoTouch();
  play(R"(
click "menu_breeding/Close"
wait no "menu_breeding")");

  grow(2);
  monsters[0]->setBusy(true);
  play(R"(
click "ContextButton_Breed"
wait 1
click "PIPFROND-Pip"
wait 1)");
  expectsNoTouch();
  play(R"(
click "menu_breeding/Close"
wait no "menu_breeding")");

  monsters[0]->setBusy(false);
  play(R"(
click "ContextButton_Breed"
wait 1)");
  find("PIPFROND-Pip")->require<BreedingEntry>().SetActive(false);  // as lessons do
  play(R"(
click "PIPFROND-Pip"
wait 0.5
expect no "Breeding slot/Picture"
click "menu_breeding/Close"
wait no "menu_breeding")");

  monsters[1]->staticData = monsters[0]->staticData;
  play(R"(
click "ContextButton_Breed"
wait 1)");
  engine.input().play(InputScript::parse(R"(
at 0 press 88 378
at 0 finger 1 press 88 490
at 0.2 move 300 378
at 0.2 finger 1 move 300 490
at 0.4 move 692 360
at 0.4 finger 1 move 788 360
at 0.6 release
at 0.6 finger 1 release)",
                                         "two fingers"));
  run(0.5);
  shoot("breeding_two_fingers");
  run(1.5);
  play(R"(
expect 1 "Breeding slot/Picture"
drag "Breeding slot/Picture" to "menu_breeding/Title"
wait 0.5
drag "PIPFROND-Pip/Picture" to "Breeding slot[1]"
wait 0.5
drag 88 490 to 788 360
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
  const auto expectNoRepeat = [this] {
    open();
    play(R"(
expect disabled "ContextButton_Retry_Breed"
click "menu_breeding/Close"
wait no "menu_breeding")");
  };
  monsters[1]->setBusy(true);  // in the cave
  expectNoRepeat();
  monsters[1]->setBusy(false);
  constexpr std::int32_t greenBombu = 222;  // who sang duets once
  const auto kind = std::exchange(monsters[1]->staticData, EntityStaticDbRef(greenBombu));
  expectNoRepeat();
  monsters[1]->staticData = kind;
  open();
  play(R"(
click "ContextButton_Retry_Breed"
expect "menu_popup_retry_breed/Second monster/Monster name" "Bo"
wait 0.5)");
  shoot("breeding_retry");
  play(R"(
click "menu_popup_retry_breed/Yes"
wait no "menu_breeding")");
  EXPECT_EQ(timesDone("breed_start"), 1);
}

}  // namespace
}  // namespace quav
