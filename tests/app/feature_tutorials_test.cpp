#include "app/game_fixture.h"
#include "engine/graphics/camera.h"
#include "engine/ui/button.h"
#include "island/camera_scroller.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/quests/quest_static.h"
#include "tutorials/hud_tutorials.h"
#include "tutorials/tutorial_launcher_script.h"
#include "tutorials/tutorial_signs.h"
#include "ui/core/menu_script.h"
#include "ui/core/tutorial_port.h"

namespace quav {
namespace {

// Who knows the game meets something new.
struct FeatureTutorialsTest : IslandFixture {
  static constexpr std::int32_t pipfrond = 200, observatory = 309;

  FeatureTutorialsTest() {
    player().info.level = 16;
    player().inventory.internalSetItem({CoinsID(), 5000});
    for (const MonsterPtr& monster : getPlayerMonsters(player(), coreIslandId())) monster->setLevel(6);
    getPlayerMonsters(player(), coreIslandId()).at(0)->name = "Pip";
    getPlayerMonsters(player(), coreIslandId()).at(1)->name = "Bo";
  }

  static void forget(std::initializer_list<std::int32_t> quests) {
    for (const std::int32_t id : quests) {
      std::erase(player().collectedQuests, id);
      game().getQuestManager().addQuest(player(), Quest::Create(*game().getStaticData()->quest(id)), false);
    }
  }
  static bool knows(std::int32_t quest) { return game().getQuestManager().isQuestCollected(player(), quest); }
  static void closeRifts() {
    Schedules& schedules = *Schedules::Instance();
    while (const auto* open = schedules.GetActiveSchedules(coreIslandId())) {
      for (const auto& [monster, rift] : *open) rift->islands.clear();
      schedules.ReloadRiftScheduleCaches();  // which may find others for the same monster
    }
  }
  void select(const EntityStatic& kind) { grid().AttemptSelectEntity(&first(kind.getDatabaseID())); }
  static CameraScroller& camera() { return *CameraScroller::main(Engine::current().scene()); }
  void expectFree() {
    run(0.5);
    EXPECT_FALSE(TutorialPort::current().isTeaching());
    EXPECT_TRUE(grid().gridTouchable && camera().followsFingers);
    play(R"(expect no "Banner")");
  }
};

TEST_F(FeatureTutorialsTest, AnIslandWithoutASongTellsOnceHowMonstersGetThere) {
  constexpr std::int32_t hushAtoll = 2;
  player().addIslandPopulated(hushAtoll, game().getTime());
  forget({313});
  const auto travel = [this](std::int32_t island) {
    GameStateManager::Instance().LoadIsland(island, true);
    run(4);
    EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), island);
  };
  travel(hushAtoll);
  play(R"(expect "Popup" "*Hop Ring*")");
  shoot("tutorial_hush_atoll");
  play(R"(click "Popup next button")");
  expectFree();
  EXPECT_TRUE(knows(313));
  travel(coreIslandId());
  travel(hushAtoll);
  play(R"(expect no "Popup")");
}

TEST_F(FeatureTutorialsTest, TheRiftIsShownWhenItOpensAndShardsWhenThereAreSome) {
  const EntityStatic& rift = *tuning().rift;
  put(rift.getDatabaseID(), coreIslandId());
  forget({290, 291});
  openRift(pipfrond);
  sync();
  play(R"(wait "Popup next button")");
  run(0.5);
  shoot("tutorial_rift");
  play(R"(
click "Popup next button"
wait "Banner")");
  EXPECT_FALSE(camera().IsMoving()) << "what is said of the rift is said once it is seen";
  play(R"(
wait "Pointer/Arrow"
wait 0.5)");
  shoot("tutorial_rift_select");

  // It closes, and opens another day: the tutorial comes back with it, as with a full sync.
  closeRifts();
  expectFree();
  EXPECT_FALSE(knows(290));
  openRift(pipfrond);
  sync();
  play(R"(click "Popup next button")");
  sync();
  play(R"(
click "Popup next button"
wait "Pointer/Arrow"
click "RIFT"
wait "menu_chromatic_rift"
wait "Banner next button")");
  shoot("tutorial_rift_monsters");
  play(R"(
click "Banner next button"
expect "Banner" "*of us could go*"
wait "Banner next button")");
  shoot("tutorial_rift_owned");
  play(R"(
click "Banner next button"
wait "Popup next button"
expect no "menu_chromatic_rift"
wait 0.5)");
  EXPECT_NEAR(camera().view().zoom, 1, 0.05) << "not as near as the menu has brought it";
  shoot("tutorial_rift_end");
  play(R"(click "Popup next button")");
  expectFree();
  EXPECT_TRUE(knows(290));

  // Nothing is said of shards before somebody has brought some.
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1
drag "PIPFROND-Pip/Picture" to "Rift slot"
wait 1
expect no "Banner"
click "Begin"
wait no "menu_chromatic_rift"
pass 10m
wait 1)");
  select(rift);
  play(R"(
click "Next button"
wait "ContextButton_Confirm"
wait 1
click "ContextButton_Confirm"
wait "menu_popup_rift_rewards"
wait "Banner next button")");
  shoot("tutorial_shards_won");
  play(R"(
click "Banner next button"
click "menu_popup_rift_rewards/Collect"
wait no "menu_popup_rift_rewards")");
  expectFree();

  std::dynamic_pointer_cast<Monster>(put(pipfrond, coreIslandId()))->name = "Pop";
  openRift(pipfrond);
  sync();
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1
drag "PIPFROND-Pop/Picture" to "Rift slot"
wait "Pointer/Arrow"
wait 1)");
  shoot("tutorial_shards");
  play(R"(click "menu_chromatic_rift/Close")");
  expectFree();
  EXPECT_FALSE(knows(292));
  grid().DeselectEntity();
  run(0.5);
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1
drag "PIPFROND-Pop/Picture" to "Rift slot"
wait "Pointer/Arrow"
click "Selected fragment")");
  expectFree();
  EXPECT_TRUE(knows(292));
}

TEST_F(FeatureTutorialsTest, TheRiftWaitsForWhoLeavesForTheStars) {
  const EntityStatic& rift = *tuning().rift;
  put(rift.getDatabaseID(), coreIslandId());
  forget({290});
  closeRifts();
  sync();
  GameStateManager::Instance().LoadZodiacCharts();
  openRift(pipfrond);
  run(0.1);
  first(rift.getDatabaseID()).Tick();
  EXPECT_FALSE(TutorialPort::current().isTeaching());
}

TEST_F(FeatureTutorialsTest, TheRingIsShownToWhoCanUseIt) {
  const EntityStatic& ring = *tuning().teleporter;
  put(ring.getDatabaseID(), coreIslandId());
  forget({310, 311});
  player().inventory.internalSetItem({CoinsID(), 0});
  sync();
  select(ring);
  play("wait \"menu_teleporter\"");
  expectFree();

  player().inventory.internalSetItem({CoinsID(), 5000});
  grid().DeselectEntity();
  run(1);
  select(ring);
  play(R"(
wait "Popup next button"
expect no "menu_teleporter"
wait 0.5)");
  shoot("tutorial_ring");
  play(R"(
click "Popup next button"
wait "Banner")");
  EXPECT_FALSE(camera().IsMoving());
  play(R"(
wait "Pointer/Arrow"
click "TELEPORTER"
wait "menu_teleporter"
wait "Pointer/Arrow"
wait 1)");
  shoot("tutorial_ring_island");
  EXPECT_FALSE(find("ISLAND_HUSH")->find("Satellite button")->require<Button>().isUsable());

  // Who doesn't want to pay for an island leaves, and goes on another time.
  play(R"(
click "menu_teleporter/ISLAND_HUSH"
click "menu_popup_confirmation/No"
wait no "menu_popup_confirmation"
click "menu_teleporter/Close")");
  expectFree();
  EXPECT_FALSE(knows(311));
  grid().DeselectEntity();
  run(0.5);
  select(ring);
  play(R"(
wait "menu_teleporter"
wait "Pointer/Arrow"
wait 0.5
click "menu_teleporter/ISLAND_HUSH"
click "menu_popup_confirmation/Yes")");
  // Another banner is there already, so its text counts in every language.
  EXPECT_EQ(Play(engine, R"(expect "Banner" "Pip *")", "player").finish(0.1), "");
  EXPECT_THROW(Onlooker(engine).requireTouched("BOMBU-Bo/Picture"), NotFoundError) << "first it is read";
  play(R"(
expect "Banner" "*has grown enough*"
wait no "menu_popup_confirmation"
wait "Banner next button")");
  shoot("tutorial_ring_monster");
  play(R"(
click "Banner next button"
expect "Banner" "*onto the ring*"
wait "Banner next button")");
  shoot("tutorial_ring_end");
  play(R"(click "Banner next button")");
  expectFree();
  EXPECT_TRUE(knows(311));
  play(R"(
click "menu_teleporter/Close"
wait no "menu_teleporter")");
  grid().DeselectEntity();
  select(ring);
  play("wait \"menu_teleporter\"");
  expectFree();
}

// The quest that starts it may have been done while there was something else to learn.
TEST_F(FeatureTutorialsTest, CrystalsAreShownOnceTheGoalBeforeThemIsReached) {
  constexpr std::int32_t caveGoal = 7, crystalTutorial = 314, crystal = 90;
  player().inventory.internalSetItem({crystal, 1});  // a reward has brought it
  put(tuning().cave.Id(), coreIslandId());
  reach(6);
  engine.passTime(1'200'000);  // in which they grow
  run(1);
  forget({crystalTutorial});
  expectFree();
  forget({caveGoal});
  game().getQuestManager().triggerEvent(player(), game().getTime(),
                                        {{QuestEventName::STRUCTURE_OWNED, tuning().cave.Id()}});
  select(*tuning().cave);
  play(R"(
wait "menu_cave"
wait 1
drag "BOMBU-Bo/Picture" to "Mission slot"
click "Begin"
wait no "menu_cave"
wait "Pointer/Arrow")");
  sync();  // which ends no lesson
  play(R"(
wait "Pointer/Arrow"
wait 1)");
  shoot("tutorial_crystals");
  // Wherever one grows, it is seen now.
  for (const GeneralInitialEntityPlacement& place :
       findDefinition<IslandStatic>(coreIslandId())->PlaceableLocations) {
    const Vec2 seen(Camera::main(engine.scene())->worldToScreen({place.x, place.y, place.z}));
    const Vec2 screen(engine.input().screen().size);
    EXPECT_TRUE(seen.x > 0 && seen.x < screen.x && seen.y > 0 && seen.y < screen.y) << place.x;
  }
  UIManager::Instance()->hud->object().require<HudTutorials>().Tutorial()->DestroyTutorial();  // as if the
                                                                                               // player left
  constexpr std::int32_t mango = 50;
  player().inventory.internalSetItem({mango, 1'000'000});  // nothing else goes into the vault
  GameStateManager::Instance().IslandLoadComplete();
  expectFree();
  player().inventory.internalSetItem({mango, 0});
  GameStateManager::Instance().IslandLoadComplete();
  play(R"(
wait "Pointer/Arrow"
wait 1)");
  ASSERT_GT(grid().all<UIHiddenObject>().size(), 1u);
  const Vec3 place = grid().all<UIHiddenObject>()[0]->object().transform().worldPosition();
  const Vec2 point(Camera::main(engine.scene())->worldToScreen(place + Vec3(0, 0.3f, 0)));
  play(fmt::format(R"(
click {:.0f} {:.0f}
wait "Banner next button"
wait 1)",
                   point.x, point.y));
  shoot("tutorial_crystals_end");
  // Whatever comes up meanwhile can be answered.
  const auto answers = [this](std::string_view menu, std::string_view button) {
    UIManager& menus = *UIManager::Instance();
    menus.PushMenu<MenuScript>(menu, menus.frontPopupRoot.get())->Init();
    run(0.5);
    const SceneObject* popup = menus.FindActiveMenuByName(menu);
    EXPECT_NE(placeOf(*popup->find(button)), "") << menu;
    menus.PopMenu();
    run(0.5);
  };
  answers("menu_popup_confirmation", "Yes");
  answers("menu_popup_connection_issues", "Retry button");
  answers("menu_popup_already_logged", "Retry");
  play(R"(click "Banner next button")");
  expectFree();
  EXPECT_TRUE(knows(crystalTutorial));
  GameStateManager::Instance().IslandLoadComplete();
  expectFree();
}

TEST_F(FeatureTutorialsTest, TheStarsAreShownWithTheFirstThrow) {
  forget({297, 299});
  reach(5);
  select(*findDefinition<EntityStatic>(observatory));
  play(R"(
click "ContextButton_Gaze"
wait "Popup next button"
wait 1)");
  shoot("tutorial_stars");
  play(R"(
click "Popup next button"
wait "Banner next button")");
  shoot("tutorial_stars_timer");
  play(R"(
click "Banner next button"
expect "Banner" "*Throw the dice!"
expect no "Pointer/Arrow"
click "Banner next button"
wait "Pointer/Arrow"
expect no "Banner"
wait 1)");
  shoot("tutorial_stars_roll");
  play(R"(
click "Roll button"
wait "Banner next button" for 20)");
  shoot("tutorial_stars_rolled");
  EXPECT_TRUE(knows(297));
  // One throw is enough, though the lesson makes all of them free.
  const auto readOfTheMap = [this] {
    play(R"(
expect "Banner" "*is yours*"
wait "Banner next button"
expect no "Roll button"
click "Banner next button"
expect "Banner" "*map*"
click "Banner next button"
wait no "Banner"
wait "Pointer/Arrow")");
    EXPECT_EQ(engine.scene().first<TutorialPointer>()->target()->name(), "ContextButton_Map");
  };
  readOfTheMap();
  sync();  // it goes on with another player object
  readOfTheMap();
  shoot("tutorial_stars_map");
  play(R"(
expect no "Roll button"
wait 1
click "ContextButton_Map"
wait "menu_map/ISLAND_TUMBLE"
key back
expect "Banner" "*your home*"
wait "Pointer/Arrow"
wait 0.5
expect disabled "ISLAND_HUSH/Island button")");
  shoot("tutorial_stars_home");
  play(R"(
key back
wait no "menu_map"
wait no "Banner"
wait 1
expect enabled "Roll button"
expect "Price label" "1"
click "ContextButton_Zodiac_Home"
wait "ContextButton_Shop")");
  EXPECT_TRUE(knows(299));
  expectFree();

  // Who left before its end gets that the next time.
  forget({299});
  select(*findDefinition<EntityStatic>(observatory));
  play(R"(click "ContextButton_Gaze")");
  readOfTheMap();
  play(R"(
wait 1
click "ContextButton_Map"
wait "Pointer/Arrow"
click "menu_map/ISLAND_TUMBLE/Island button"
wait "ContextButton_Shop")");
  EXPECT_TRUE(knows(299));
  expectFree();
}

TEST_F(FeatureTutorialsTest, APlayerGivesTheirStarToOneMonster) {
  forget({312});
  const auto monsters = getPlayerMonsters(player(), coreIslandId());
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
wait 1
expect "Order multiplier" "2x*")");
  shoot("favourite_none");
  play(R"(
click "Favorite button"
wait "Popup next button"
wait 0.5)");
  shoot("tutorial_favourite");
  EXPECT_TRUE(monsters.at(0)->getFavorite());
  play(R"(
click "Popup next button"
wait no "Popup next button"
expect "Favorite multiplier" "1.5x*"
wait 1)");
  shoot("favourite");
  expectFree();
  EXPECT_TRUE(knows(312));

  // It stays for a day, and there is no other.
  play(R"(
click "Favorite button"
expect "menu_popup_notification/Text" "*again in*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  grid().DeselectEntity();
  run(1);
  grid().AttemptSelectEntity(grid().view(monsters.at(1)->instanceId));
  play(R"(
wait "menu_monster_order"
wait 1
click "Favorite button"
expect "menu_popup_notification/Text" "*somebody else*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_TRUE(monsters.at(0)->getFavorite());
  EXPECT_FALSE(monsters.at(1)->getFavorite());
}

TEST_F(FeatureTutorialsTest, ButtonsGoWithTheirMonsterWhenALessonIsSynced) {
  forget({312});
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
wait 1
click "Favorite button"
wait "Popup next button")");
  sync();
  play(R"(
click "Popup next button"
wait no "Popup next button"
wait "ContextButton_Shop")");
  expectFree();
}

}  // namespace
}  // namespace quav
