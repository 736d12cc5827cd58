#include "app/game_fixture.h"
#include "engine/graphics/camera.h"
#include "island/camera_scroller.h"
#include "menus/hud/hud_script.h"
#include "model/player/entities/monster.h"
#include "model/rules/entities.h"

namespace quav {
namespace {

// A player who has come some way, and has only fingers.
class EveningTest : public IslandFixture {
 public:
  EveningTest() {
    player().info.level = 7;
    constexpr std::int32_t plank = 80;
    for (const auto& [item, number] : {std::pair(CoinsID(), 5000), {DiamondsID(), 50}, {plank, 20}}) {
      player().addItem(PlayerState::InventoryType::Default, item, number);
    }
    for (const MonsterPtr& monster : monsters()) monster->setLevel(4);
    monsters().at(0)->name = "Pip";
    monsters().at(1)->name = "Bo";
    GameStateManager::Instance().SyncPlayerState();
    run(2);
  }

  // Just above the ground, where each thing has something to touch.
  void tap(std::int32_t entry) {
    CameraScroller::main(engine.scene())->FocusOn(first(entry).object(), Vec2(0), 0.85f, 1);
    run(2.5);
    const Vec3 point = first(entry).object().transform().worldPosition() + Vec3(0, 0.3f, 0);
    const Vec3 onScreen = Camera::main(engine.scene())->worldToScreen(point);
    play(fmt::format("click {} {}", onScreen.x, onScreen.y));
  }
  // On each shape of screen.
  void shootAll(std::string_view name) {
    if (!std::getenv("SHOTS")) return;
    for (const char* screen : {"phone", "tablet", "wide"}) {
      play(fmt::format("screen {}\nwait 0.4", screen));
      shoot(fmt::format("{}_{}", name, screen));
    }
  }
  static std::vector<MonsterPtr> monsters() { return getPlayerMonsters(player(), coreIslandId()); }
  static std::vector<WorldEntityPtr> palms() {
    return findEntities(player(), *findDefinition<EntityStatic>(palm), coreIslandId());
  }
  static constexpr std::int32_t bombu = 201, palm = 400, breedingGround = 301, hatchery = 302, cave = 304,
                                hushAtoll = 2;
};

// A palm is planted, moved and stored; coins are collected and food is hurried; two monsters have a child,
// one explores the cave and one is sold; new land opens, and the map leads to another island.
TEST_F(EveningTest, FingersReachEverything) {
  play(R"(
click "ContextButton_Shop"
click "Decoration tab"
wait 1
drag "menu_blade/PALM_TREE/Picture" to 640 200
wait no "menu_blade"
wait 1
drag "PALM_TREE[2]" to 860 240
wait 0.5)");
  shootAll("planting");
  play(R"(
click "ContextButton_Flip"
click "ContextButton_Confirm"
wait "ContextButton_Shop"
expect 2 "PALM_TREE")");
  EXPECT_TRUE(palms().at(1)->getFlip());
  const IVec2 planted(palms()[1]->x, palms()[1]->y);

  // The airship flies over it first.
  play(R"(
wait 5
click "PALM_TREE[2]"
click "ContextButton_Move"
wait "ContextButton_Confirm"
wait 0.5
drag "PALM_TREE[2]" to 700 140)");
  shootAll("moving");
  play(R"(
click "ContextButton_Confirm"
wait "ContextButton_Shop"
wait 0.5)");
  EXPECT_NE(IVec2(palms().at(1)->x, palms()[1]->y), planted);
  play(R"(
click "PALM_TREE[2]"
click "ContextButton_Store"
expect 1 "PALM_TREE"
wait 1)");
  EXPECT_EQ(count(palm), 1);
  std::int64_t coins = count(CoinsID());

  play(R"(
pass 3h
wait 2)");
  shootAll("coins");
  play(R"(
click "BOMBU"
wait 1.5)");
  EXPECT_GT(count(CoinsID()), coins);
  const std::int64_t diamonds = count(DiamondsID());
  play(R"(
click "FARM"
wait "menu_constructor_farm/RECIPE_MANGO"
wait 1
drag "RECIPE_MANGO/Object sprite" to "queue_slot_0"
wait 0.5
click "queue_slot_0"
click "Use diamonds"
wait no "menu_popup_speedup"
click "menu_constructor_farm/Close"
wait no "menu_constructor_farm"
wait "ContextButton_Map"
wait 1)");
  EXPECT_LT(count(DiamondsID()), diamonds);
  tap(breedingGround);
  play(R"(
wait "menu_breeding"
wait 1
drag "PIPFROND-Pip/Picture" to "Breeding slot[1]"
wait 0.5
drag "BOMBU-Bo/Picture" to "Breeding slot[2]"
wait 0.5
click "Breed"
wait no "menu_breeding"
pass 1d
wait 1.5)");
  tap(breedingGround);
  play(R"(
pass 2d
wait 1.5)");
  tap(hatchery);
  play(R"(
wait "menu_hatchery"
wait 1
click "Egg"
wait "Place button"
wait 0.5)");
  shootAll("hatching");
  play(R"(
click "Place button"
wait no "menu_hatch_monster"
wait 1
click "ContextButton_Confirm"
wait 2)");
  EXPECT_EQ(monsters().size(), 3u);
  play(R"(
click "ContextButton_Shop"
click "Structure tab"
wait 1
click "menu_blade/CAVE"
click "Buy button"
wait no "menu_blade"
wait 1.5)");
  shootAll("cave");
  play(R"(
click "ContextButton_Confirm"
wait "ContextButton_Shop"
wait 1)");
  tap(cave);
  play(R"(
wait "menu_cave"
wait 1
drag "PIPFROND-Pip/Picture[1]" to "Mission slot"
wait 2
click "Begin"
wait no "menu_cave"
wait 1)");
  EXPECT_TRUE(monsters().at(0)->isBusy());
  coins = count(CoinsID());
  tap(bombu);  // for its coins
  tap(bombu);
  play(R"(
wait 0.6
click "Expand button"
click "ContextButton_Sell"
click "menu_popup_confirmation/Yes"
wait no "menu_popup_confirmation"
wait 1)");
  EXPECT_GT(count(CoinsID()), coins);
  EXPECT_EQ(monsters().size(), 2u);

  // The fog gives way to the next level, and the map leads away.
  player().info.level = 8;
  UIManager::Instance()->hud->level->enableLevelUpMenu = true;
  UIManager::Instance()->hud->TweenXp();
  play(R"(
click "menu_levelup/Done"
wait 8)");
  shootAll("land");
  player().info.level = 11;
  UIManager::Instance()->hud->level->SetXpImmediate();  // without celebrations
  play(R"(
click "ContextButton_Map"
wait "ISLAND_HUSH"
wait 0.5)");
  shootAll("map");
  play(R"(
click "menu_map/ISLAND_HUSH/Island button"
click "menu_popup_confirmation/Yes"
wait no "menu_map"
wait "ContextButton_IslandHelp")");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), hushAtoll);
  shootAll("away");
}

}  // namespace
}  // namespace quav
