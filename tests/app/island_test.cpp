
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif
#include <malloc.h>

#include <fstream>
#include <iterator>
#include <optional>

#include "app/game_fixture.h"
#include "base/log.h"
#include "client/local/local_data.h"
#include "commands/crafting/queueing.h"
#include "commands/islands/land.h"
#include "engine/animator/animator.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/widget_collider.h"
#include "foundation/singletons/resource_cleanup.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_fog.h"
#include "island/entities/ui_hidden_object.h"
#include "island/entities/ui_monster.h"
#include "island/game_state_manager.h"
#include "island/grid/area_opening.h"
#include "island/grid/draggable_to_grid.h"
#include "island/scene_object_selection.h"
#include "island/structures/item_result_slot.h"
#include "island/structures/ui_crystal_spawner.h"
#include "island/structures/ui_structure.h"
#include "menus/hud/collected_item.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/hidden_object_state.h"
#include "services/ads/ad_support.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_surroundings.h"

namespace quav {
namespace {

constexpr std::int32_t palm = 400, pipfrond = 200, castle = 300;

// Bytes that somebody holds now.
std::size_t allocated() {
#if __has_feature(address_sanitizer)
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

// The home island of a new player, with fingers on it.
class IslandTest : public IslandFixture {
 public:
  IslandTest() {
    game().CommandExecuted.subscribe(&engine, [this](const ServerCommand& command) {
      if (command.inner().commandName().starts_with("entity_")) done.push_back(command.inner().commandName());
    });
  }

  static std::int64_t coins() { return count(CoinsID()); }

  // --- fingers
  void touch(const std::string& script, double seconds) {
    engine.input().play(InputScript::parse(script, "player"));
    run(seconds);
  }
  Vec2 screenOf(Vec3 world) { return Vec2(Camera::main(engine.scene())->worldToScreen(world)); }
  Vec2 screenOf(UIGameEntity& view) {
    return screenOf(view.object().transform().worldPosition() + Vec3(0, 0.3f, 0));
  }
  Vec2 screenOf(IVec2 cell) {
    const GridChunk& chunk = *grid().chunk(0);
    return screenOf(chunk.object().transform().pointToWorld(chunk.middleOf(cell, {1, 1})));
  }
  void tap(Vec2 point) { touch(fmt::format("at 0 click {} {}", point.x, point.y), 0.4); }
  void drag(Vec2 from, Vec2 to) {
    touch(fmt::format("at 0 drag {} {} {} {} for 0.5", from.x, from.y, to.x, to.y), 0.9);
  }
  void hold(Vec2 point, double seconds) {
    touch(fmt::format("at 0 click {} {} for {}", point.x, point.y, seconds), seconds + 0.2);
  }
  // Without the scene's buttons in the way.
  void putIntoHand(std::int32_t entry, IVec2 cell) {
    grid().startRoutine([](Grid& grid, const EntityStatic& entry, IVec2 cell) -> Routine<> {
      grid.PurchaseNewEntity(co_await grid.letPlace(entry, grid.chunk(0), cell));
    }(grid(), *findDefinition<EntityStatic>(entry), cell));
    run(0.8);
    ASSERT_TRUE(grid().MovingEntity);
  }

  std::vector<std::string> done;
};

TEST_F(IslandTest, ANewThingIsPaidWhenItStands) {
  expectOneViewEach();
  const std::int64_t before = coins();
  putIntoHand(palm, {8, 2});
  drag(screenOf(*grid().MovingEntity), screenOf(IVec2(11, 3)));
  EXPECT_EQ(coins(), before);
  grid().ConfirmPlaceObject();
  grid().ConfirmPlaceObject();
  run(0.8);
  EXPECT_EQ(done, std::vector<std::string>{"entity_buy"});
  EXPECT_LT(coins(), before);
  expectOneViewEach();

  putIntoHand(palm, {8, 2});
  grid().CancelPlaceObject();
  run(0.1);
  EXPECT_EQ(done.size(), 1u);
  expectOneViewEach();

  // A notice leads elsewhere.
  putIntoHand(palm, {8, 2});
  EXPECT_TRUE(grid().AttemptSelectEntity(&first(castle)));
  run(0.1);
  EXPECT_FALSE(grid().MovingEntity);
  EXPECT_TRUE(first(castle).IsSelected());
  grid().LiftGameEntity(first(castle), false);
  grid().DeselectEntity();
  EXPECT_FALSE(grid().MovingEntity) << "its buttons go with the selection";
  run(1);
  EXPECT_EQ(done.size(), 1u);
  expectOneViewEach();

  // Somebody else has decided where it goes.
  putIntoHand(palm, {8, 2});
  grid().SendObjectPlacementSubmission({.Confirmed = false, .Ent = grid().MovingEntity});
  EXPECT_FALSE(grid().MovingEntity);
  run(0.1);
  EXPECT_EQ(done.size(), 1u);
  expectOneViewEach();

  // Where something stands already.
  const IVec2 taken = first(castle).GridObj()->cell;
  putIntoHand(palm, taken);
  grid().moveTo(*grid().chunk(0), taken);
  grid().ConfirmPlaceObject();
  run(0.1);
  EXPECT_EQ(done.size(), 1u);
  expectOneViewEach();
}

TEST_F(IslandTest, ItsGroundAndItsKindsCanBeAskedFor) {
  constexpr std::int32_t teleporter = 353;  // which nobody has at first
  const GridChunk& chunk = *grid().chunk(0);
  const auto open = std::ranges::count(chunk.GridData->placeableTiles, 0);
  std::string told;
  Log::onLog().subscribe(&engine, [&told](const LogRecord& record) { told += record.text + "\n"; });
  chunk.LogNumOpenTiles();
  Log::onLog().unsubscribeAll(&engine);
  EXPECT_EQ(told, fmt::format(
                      "\"{}\" Num Open Tiles: {}\n% Open: {}\n", chunk.object().name(), open,
                      static_cast<float>(open) / static_cast<float>(chunk.gridWidth() * chunk.gridHeight())));

  const auto& kind = *findDefinition<EntityStatic>(pipfrond);
  EXPECT_TRUE(contains(grid().PlacableMonsters, findDefinition<MonsterStatic>(pipfrond)));
  const std::int32_t oldest = first(pipfrond).InstanceId();
  put(pipfrond, coreIslandId());
  EXPECT_EQ(grid().GetEntityForCoinCollection(kind)->instanceId, oldest);
  EXPECT_FALSE(grid().GetEntityForCoinCollection(*findDefinition<EntityStatic>(teleporter)));
}

TEST_F(IslandTest, TwoTripsAtOnceAreLogged) {
  GameStateManager& world = GameStateManager::Instance();
  std::string told;
  Log::onLog().subscribe(&engine, [&told](const LogRecord& record) { told += record.text; });
  world.setTransitingIslands(true);
  EXPECT_EQ(told, "");
  world.setTransitingIslands(true);
  EXPECT_EQ(told, "Trying to set isTransitingIslands to the same value as it currently is");
  EXPECT_TRUE(world.isTransitingIslands());
  world.setTransitingIslands(false);
  Log::onLog().unsubscribeAll(&engine);
}

TEST_F(IslandTest, NewThingsStandOutsideTheFog) {
  constexpr std::int32_t suvi = 207, hatchery = 302;
  const IVec2 behind = first(hatchery).GridObj()->cell + IVec2(2, 4);
  putIntoHand(suvi, behind);
  run(1);
  const UIGameEntity& view = *grid().MovingEntity;
  const Vec2 place = screenOf(view.object().transform().worldPosition() + view.CameraCenterOffset());
  int clouds = 0;
  for (const UIFog* fog : engine.scene().all<UIFog>()) {
    for (const SpriteRenderer* cloud : fog->object().allInChildren<SpriteRenderer>()) {
      const Bounds bounds = cloud->bounds();
      const float width = glm::distance(screenOf(bounds.min), screenOf(bounds.max));
      EXPECT_GT(glm::distance(place, screenOf(bounds.center())), width / 4);
      ++clouds;
    }
  }
  EXPECT_GT(clouds, 20);
}

TEST_F(IslandTest, NoHeartHidesAnotherMonster) {
  constexpr std::int32_t hatchery = 302, wisplet = 202, tokk = 206, suvi = 207;
  for (const std::int32_t kind : {tokk, wisplet, suvi}) {
    const GridObject& home = *first(hatchery).GridObj();
    const auto& entry = dynamic_cast<const WorldEntityStatic&>(*findDefinition<EntityStatic>(kind));
    const GridSpot spot = grid().freeCellNear(entry, *home.gridChunk, home.cell);
    put(kind, coreIslandId())->internalSetPosition(coreIslandId(), 0, spot.cell.x, spot.cell.y, false);
    game().lastSaveSnapshot = player().deepCopy();
    sync();
  }
  CameraScroller::main(engine.scene())->FocusOnDefault(0.7f);
  run(2);
  const auto monsters = grid().all<UIMonster>();
  for (UIMonster* monster : monsters)
    monster->notificationIcon()->getInChildren<SpriteRenderer>(Inactive::include)->setEnabled(true);
  const Transform& eye = Camera::main(engine.scene())->object().transform();
  for (UIMonster* monster : monsters) {
    for (const Vec2 part :
         {Vec2(-0.3f, 0.6f), {0, 0.6f}, {0.3f, 0.6f}, {-0.3f, 1.1f}, {0, 1.1f}, {0.3f, 1.1f}}) {
      const Vec3 place =
          monster->object().transform().worldPosition() + part.x * eye.right() + part.y * eye.up();
      const auto* seen =
          SceneObjectSelection::viewOf(SceneObjectSelection::SelectAt(engine.scene(), screenOf(place)));
      EXPECT_TRUE(!seen || seen == monster) << monster->EntityName() << " behind " << seen->EntityName();
    }
  }
}

// However full the island becomes, a tap on a thing opens that thing.
TEST_F(IslandTest, NewThingsGetPlacesWhereTheyAreSeen) {
  constexpr std::int32_t cave = 304, whirlpool = 305, kitchen = 321, workshop = 322, hotel = 303,
                         teleporter = 353, well = 3379, rift = 311, bombu = 201;
  player().info.level = 30;
  player().addItem(PlayerState::InventoryType::Default, CoinsID(), 100'000);
  UIManager::Instance()->hud->level->SetXpImmediate();
  GameStateManager::Instance().LoadIsland(0, true);  // without fog
  run(3);
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  const IVec2 behindCastle = first(castle).GridObj()->cell + IVec2(5);
  const std::int32_t kinds[] = {cave, kitchen, workshop, well, bombu, teleporter, hotel, rift, whirlpool};
  for (const std::int32_t kind : kinds) {
    putIntoHand(kind, behindCastle);
    run(1);
    const Vec2 place = screenOf(*grid().MovingEntity) / Vec2(engine.input().screen().size);
    EXPECT_TRUE(place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1) << kind;
    grid().ConfirmPlaceObject();
    run(0.2);
  }
  ASSERT_EQ(std::ranges::count(done, "entity_buy"), std::ssize(kinds));
  run(1);
  camera.FocusOn(first(castle).object(), Vec2(0), camera.maxZoom, 1);
  run(2);
  shoot("full_island");
  for (const std::int32_t kind : kinds) {
    UIGameEntity& view = kind == bombu ? *grid().all<UIMonster>().back() : first(kind);
    camera.FocusOn(view.object(), Vec2(0), 0.5f, 1);
    run(2);
    EXPECT_EQ(SceneObjectSelection::viewOf(SceneObjectSelection::SelectAt(engine.scene(), screenOf(view))),
              &view)
        << kind;
  }
}

TEST_F(IslandTest, TheCameraComesNearToWhatIsNew) {
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  const auto lookFromAfar = [&] {
    camera.FocusOnDefault(camera.maxZoom);
    run(3);
  };
  const auto isNear = [&] {
    run(2);
    return camera.zoom().current < 0.6f;
  };
  lookFromAfar();
  putIntoHand(palm, {8, 2});
  EXPECT_TRUE(isNear());

  // Who has placed it goes on to the next one, as who tidies up does.
  lookFromAfar();
  grid().ConfirmPlaceObject();
  EXPECT_FALSE(isNear());
  grid().LiftGameEntity(first(pipfrond), false);
  grid().ConfirmPlaceObject();
  EXPECT_FALSE(isNear());
}

TEST_F(IslandTest, TheCameraReturnsFromTheCastle) {
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  camera.FocusOn(Vec3(-5, 0, -5), 0.6f);
  run(2);
  const Vec3 before = camera.view().ground;
  const auto wayBack = [&] { return glm::distance(camera.view().ground, before); };
  for (const char* leave : {"click \"menu_castle/Close\"", "click 1000 150"}) {
    grid().AttemptSelectEntity(&first(castle));
    run(2);
    EXPECT_GT(wayBack(), 5);
    play(leave);
    run(2);
    EXPECT_FALSE(grid().SelectedEntity);
    EXPECT_LT(wayBack(), 1) << leave;
  }
  // Unless the player goes on from there.
  grid().AttemptSelectEntity(&first(castle));
  run(2);
  play("drag 900 300 to 800 250");
  run(2);
  EXPECT_FALSE(grid().SelectedEntity);
  EXPECT_GT(wayBack(), 3);
}

TEST_F(IslandTest, ATapOnAnIconIsOneOnItsView) {
  run(1);
  constexpr std::int32_t mailbox = 308;
  for (const std::int32_t entry : {castle, mailbox}) {
    UIGameEntity& view = first(entry);
    auto& icon = *view.notificationIcon()->getInChildren<SpriteRenderer>(Inactive::include);
    icon.setEnabled(true);
    EXPECT_EQ(SceneObjectSelection::viewOf(
                  SceneObjectSelection::SelectAt(engine.scene(), screenOf(icon.bounds().center()))),
              &view);
  }
}

TEST_F(IslandTest, AFingerThatRestsLiftsMonstersOnly) {
  UIGameEntity& monster = first(pipfrond);
  tap(screenOf(monster));
  EXPECT_EQ(grid().SelectedEntity.get(), &monster);
  tap({640, 20});
  hold(screenOf(monster), 1.3);
  EXPECT_FALSE(grid().MovingEntity);
  grid().DeselectEntity();
  hold(screenOf(first(castle)), 1.8);
  EXPECT_FALSE(grid().MovingEntity);
  grid().DeselectEntity();
  hold(screenOf(monster), 1.8);
  ASSERT_EQ(grid().MovingEntity.get(), &monster);

  const auto lookFromAfar = [&] {  // its menu brings the camera near
    CameraScroller::main(engine.scene())->FocusOn(monster.object(), Vec2(0), 0.85f, 1);
    run(3);
  };
  lookFromAfar();
  const IVec2 home(monster.InstanceItem()->x, monster.InstanceItem()->y);
  drag(screenOf(monster), screenOf(IVec2(6, 2)));
  grid().FlipMovingObject();
  monster.AndroidBackPressed();
  EXPECT_EQ(monster.GridObj()->cell, home);
  EXPECT_FALSE(monster.Flipped());
  EXPECT_EQ(done, std::vector<std::string>{});

  grid().DeselectEntity();
  grid().LiftGameEntity(monster, false);
  lookFromAfar();
  drag(screenOf(monster), screenOf(IVec2(6, 2)));
  grid().ConfirmPlaceObject();
  EXPECT_EQ(done, std::vector<std::string>{"entity_move"});
  EXPECT_NE(monster.GridObj()->cell, home);
  expectOneViewEach();
}

TEST_F(IslandTest, AThumbThatRestsInAZoomNeitherTapsNorLifts) {
  const Vec2 thumb = screenOf(first(pipfrond));
  const std::string press = fmt::format("at 0 finger 0 press {} {}\n", thumb.x, thumb.y);
  touch(press + "at 0.2 finger 0 cancel", 0.5);
  EXPECT_FALSE(grid().SelectedEntity) << "another window has got the focus";
  play("click \"ContextButton_Shop\"\nwait \"menu_blade\"\nwait 1");
  touch("at 0 finger 0 press 640 620\nat 0.2 finger 0 cancel", 1);
  play("expect \"menu_blade\"\nkey back\nwait no \"menu_blade\"\nwait 1");
  touch(press + R"(
at 0.1 finger 1 press 900 500
at 0.3 finger 1 move 1000 500
at 1.8 finger 1 release
at 1.9 finger 0 release)",
        2.1);
  EXPECT_FALSE(grid().SelectedEntity);
}

TEST_F(IslandTest, AFingerInAHurryLiftsNobodyAtAnyFrameRate) {
  for (const int speed : {150, 800}) {  // pixels a second, there and back
    for (const int fps : {12, 30, 60, 144}) {
      CameraScroller::main(engine.scene())->FocusOnDefault(0.6f);
      run(3);
      const Vec2 from = screenOf(first(pipfrond));
      // Later it trembles, by less than counts at 30 frames a second.
      std::string script = fmt::format("at 0 press {0} {1}\nat 1 move {2} {1}\nat 2 release", from.x, from.y,
                                       from.x + 0.9f * slipLimit(engine));
      for (int i = 1; i < 48; ++i) {
        const int way = speed * std::min(i, 48 - i) / 120;
        script += fmt::format("\nat {} move {} {}", i / 120.0, from.x + static_cast<float>(way), from.y);
      }
      engine.input().play(InputScript::parse(script, "player"));
      for (int i = 0; i < 1.8 * fps; ++i) engine.frame(1.0 / fps);
      EXPECT_EQ(static_cast<bool>(grid().MovingEntity), speed < 480) << speed << " " << fps;
      run(0.5);
      grid().CancelPlaceObject();
      grid().DeselectEntity();
    }
  }
}

// A finger slips up to a tenth of an inch, and the island moves along.
TEST_F(IslandTest, ATapThatSlipsSelectsWhatWasUnderTheFinger) {
  Screen fine = engine.input().screen();
  fine.density = 440;
  engine.input().setScreen(fine);
  UIGameEntity& monster = first(pipfrond);
  for (const Vec2 slip : {Vec2(40, 0), Vec2(-40, 0), Vec2(0, 40), Vec2(0, -40)}) {
    const Vec2 from = screenOf(monster), to = from + slip;
    touch(fmt::format("at 0 drag {} {} {} {} for 0.2", from.x, from.y, to.x, to.y), 0.5);
    EXPECT_EQ(grid().SelectedEntity.get(), &monster) << slip.x << " " << slip.y;
    // Nor does it flicker when it is tapped again.
    run(2);
    const Ref<SceneObject> menu = monster.ActiveMenu;
    const Vec2 again = screenOf(monster), end = again + slip / 4.0f;
    touch(fmt::format("at 0 drag {} {} {} {} for 0.2", again.x, again.y, end.x, end.y), 0.5);
    EXPECT_TRUE(menu && menu == monster.ActiveMenu);
    grid().DeselectEntity();
    CameraScroller::main(engine.scene())->FocusOnDefault(0.85f, 1);
    run(3);
  }
}

// An area that is still locked lies under fog, which says when it goes, and goes then. The camera visits what
// is new there, and what had been waiting for the level.
TEST_F(IslandTest, ANewLevelOpensLandAndShowsWhatIsNew) {
  constexpr std::int32_t observatory = 309, market = 427, airship = 307;
  SceneObject &west = *find("Fog"), &east = *find("Eastern fog");
  const auto celebrate = [&](std::int32_t level) {
    player().info.level = level;
    GameStateManager::Instance().SyncUI(true);
    play(fmt::format(R"(
expect "menu_levelup/Level label" "{}"
click "menu_levelup/Done"
wait no "menu_levelup")",
                     level));
  };
  const auto looksLocked = [&](std::int32_t entry) {
    return dynamic_cast<UIStructure&>(first(entry)).looksLocked();
  };
  // How far it is from the middle of the screen.
  const auto aside = [&](std::int32_t entry) { return glm::length(screenOf(first(entry)) - Vec2(640, 360)); };
  UIManager::Instance()->hud->level->enableLevelUpMenu = true;
  player().info.level = 4;
  UIManager::Instance()->hud->level->SetXpImmediate();
  tap(screenOf(east.transform().worldPosition()));
  shoot("fog");
  play(R"(
expect "menu_popup_notification_new/Text" "The fog clears at level 5."
click "menu_popup_notification_new/OK"
wait no "menu_popup_notification_new"
expect "ContextButton_Map")");
  EXPECT_FALSE(grid().SelectedEntity);
  celebrate(5);
  run(6);
  shoot("fog_lifts");
  run(3.5);
  EXPECT_EQ(west.get<Animator>()->stateName(), "Lying");
  EXPECT_FALSE(grid().chunk(2)->enabled());
  EXPECT_TRUE(grid().chunk(1)->enabled());
  EXPECT_LT(aside(observatory), 200);
  shoot("new_on_the_island");
  run(3);
  EXPECT_FALSE(looksLocked(observatory));
  run(6);
  EXPECT_LT(aside(observatory), 200) << "the camera stays there";
  CameraScroller::main(engine.scene())->FocusOnDefault(1, 1);
  run(3);
  EXPECT_EQ(east.get<Animator>()->stateName(), "Gone");
  EXPECT_FALSE(east.isActive());
  tap(screenOf(east.transform().worldPosition()));
  play(R"(expect no "menu_popup_notification_new")");

  EXPECT_TRUE(looksLocked(airship));
  shoot("locked");
  for (const std::int32_t level : {6, 7, 8}) celebrate(level);
  run(25);
  EXPECT_TRUE(grid().chunk(2)->enabled());
  EXPECT_FALSE(looksLocked(market));
  EXPECT_TRUE(looksLocked(airship));
  for (int taps = 0; taps < 3; ++taps) grid().AttemptSelectEntity(&first(airship));
  play("expect 1 \"Unlock tooltip\"");
  shoot("unlock_tooltip");
  run(3.5);
  EXPECT_FALSE(find("Unlock tooltip"));
  celebrate(9);
  run(4);
  EXPECT_FALSE(looksLocked(airship));
  EXPECT_LT(aside(airship), 300);
  shoot("airship_comes");
  // From far away there is more to see than the sea around it.
  CameraScroller::main(engine.scene())->FocusOn(first(airship).object(), Vec2(0), 1.2f, 1);
  run(3);
  EXPECT_GT(aside(airship), 50);
  EXPECT_LT(aside(castle), 200);
  grid().SyncGridToData();
  run(1);
  EXPECT_FALSE(east.isActive() || west.isActive());
}

TEST_F(IslandTest, LandThatOpensWhileViewsAreMadeGetsItsOwn) {
  player().info.level = 4;
  run(0.5);
  grid().SyncGridToData();
  player().info.level = 5;
  game().tryCommand(game().command<GameAddGrid>(coreIslandId(), 1));
  run(2);
  EXPECT_TRUE(grid().chunk(1)->enabled());
  expectOneViewEach();
}

// Without a hatchery to visit, the sea itself only goes with the next sync.
TEST_F(IslandTest, TheTideUncoversNewLand) {
  constexpr std::int32_t hush = 2;
  player().addIslandPopulated(hush, game().getTime());
  GameStateManager::Instance().LoadIsland(hush, true);
  run(4);
  SceneObject &tide = *find("Tide"), &shallows = *find("Shallows");
  shoot("tide_high");
  EXPECT_FALSE(grid().chunk(1)->enabled());
  player().info.level = 14;
  run(1);  // the land becomes the player's
  UIManager::Instance()->hud->PlayerLevelUp(14);
  run(2);
  EXPECT_TRUE(grid().chunk(1)->enabled());
  EXPECT_FALSE(shallows.isActive());
  shoot("tide_low");
  EXPECT_EQ(tide.transform().position().y, 0);
  grid().SyncGridToData();
  run(1);
  EXPECT_LT(tide.transform().position().y, -0.5f);
  EXPECT_FALSE(shallows.isActive());

  // At home, too, once the island is full.
  constexpr std::int32_t bank = 3;
  GameStateManager::Instance().LoadIsland(coreIslandId(), true);
  run(4);
  EXPECT_FALSE(grid().chunk(bank)->enabled());
  shoot("bank_flooded");
  player().info.level = 15;
  run(1);
  grid().LiftGameEntity(first(pipfrond), false);
  UIManager::Instance()->hud->PlayerLevelUp(15);
  run(1);
  EXPECT_FALSE(CameraLead::isTaken()) << "it would leave behind what the player is placing";
  grid().CancelPlaceObject();
  run(12);
  EXPECT_TRUE(grid().chunk(bank)->enabled());
  shoot("bank");
}

// What is done can be taken while the rest is still worked on.
TEST_F(IslandTest, AStructureShowsItsWorkAndHandsItOut) {
  constexpr std::int32_t farmer = 320, growMango = 1100, growCoconut = 1101, mango = 50, coconut = 51;
  struct Broken : UIGameEntity {
    void Tick() override { throw NotFoundError("what it needs"); }
  };
  engine.scene().create("Broken").add<Broken>();  // which stops nobody else
  player().info.level = 2;
  auto& farm = dynamic_cast<UIStructure&>(first(farmer));
  struct Look {
    std::string animation;
    bool hasBar;
    std::vector<std::int32_t> results;
    bool operator==(const Look&) const = default;
  };
  const auto look = [&] {
    run(1.5);  // until it has ticked
    Look seen{farm.GetAnimRenderer()->AnimData()->path(), farm.progressBar() != nullptr, {}};
    for (const auto& slot : farm.resultSlots()) {
      if (slot->Entity()) seen.results.push_back(slot->Entity()->getDatabaseID());
    }
    return seen;
  };
  const auto has = [&](std::int32_t item) { return game().activePlayer->inventory.count(item); };
  const std::int64_t mangos = has(mango), coconuts = has(coconut);

  EXPECT_EQ(look(), Look("structures/farm/idle", false));
  for (const std::int32_t recipe : {growMango, growCoconut}) {
    EXPECT_EQ(game().tryCommand(game().command<GameCraftQueueAdd>(farm.InstanceId(), recipe)),
              ValidationCode::SUCCESS);
  }
  EXPECT_EQ(look(), Look("structures/farm/working", false));
  engine.passTime(20'000);
  EXPECT_EQ(look(), Look("structures/farm/working", false, {mango}));
  tap(screenOf(farm));
  EXPECT_EQ(has(mango), mangos + 3);
  EXPECT_FALSE(engine.scene().all<CollectedItem>().empty());
  EXPECT_FALSE(grid().SelectedEntity);
  EXPECT_EQ(look(), Look("structures/farm/working", false));

  engine.passTime(60'000);
  EXPECT_EQ(look(), Look("structures/farm/done", false, {coconut}));
  tap(screenOf(farm.resultSlots().front()->object().transform().worldPosition()));
  EXPECT_EQ(has(coconut), coconuts + 4);
  EXPECT_EQ(look(), Look("structures/farm/idle", false));
  tap(screenOf(farm));
  EXPECT_EQ(grid().SelectedEntity.get(), &farm);
}

TEST_F(IslandTest, AnObstacleIsClearedAwayForItsPrice) {
  constexpr std::int32_t driftwood = 330, price = 5, plank = 80;
  UIGameEntity& obstacle = first(driftwood);
  const std::int32_t id = obstacle.InstanceId();
  const std::int64_t before = coins();
  tap(screenOf(obstacle));
  ASSERT_EQ(grid().SelectedEntity.get(), &obstacle);
  game().activePlayer->inventory.internalSetItem({CoinsID(), price - 1});
  EXPECT_EQ(Play(engine, R"(click "ContextButton_RemoveObstacle"
click "menu_popup_remove_obstacle/Yes"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")",
                 "obstacle")
                .finish(),
            "");
  game().activePlayer->inventory.internalSetItem({CoinsID(), before});
  EXPECT_EQ(Play(engine, R"(click "ContextButton_RemoveObstacle"
click "menu_popup_remove_obstacle/Yes")",
                 "obstacle")
                .finish(),
            "");
  run(1.5);
  EXPECT_EQ(coins(), before - price);
  EXPECT_EQ(obstacle.GetAnimRenderer()->AnimData()->path(), "structures/driftwood/working");
  engine.passTime(6'000);
  run(2.2);
  EXPECT_EQ(obstacle.GetAnimRenderer()->AnimData()->path(), "structures/driftwood/gone");
  run(2.5);
  EXPECT_EQ(grid().view(id), nullptr);
  EXPECT_EQ(game().activePlayer->inventory.count(plank), 1);
  expectOneViewEach();
}

// A menu's picture becomes a thing on the island, even when its menu closes on the way.
TEST_F(IslandTest, ThingsAreDraggedOutOfMenus) {
  const auto makePicture = [&]() -> DraggableToGrid& {
    SceneObject& object = engine.scene().create("Palm", engine.scene().find("Menus"));
    object.transform().setPosition({-100, -100, 0});
    object.add<SpriteWidget>().setSize({80, 80});
    object.add<WidgetCollider>();
    auto& made = object.add<DraggableToGrid>();
    made.entityStatic = findDefinition<EntityStatic>(palm);
    made.reparentTarget = engine.scene().find("Menus");
    run(0.2);
    return made;
  };
  const auto dragBy = [&](float way, double seconds) {
    touch(fmt::format("at 0 drag 540 260 {} 260 for 0.5", 540 + way), seconds);
  };
  DraggableToGrid& first = makePicture();
  dragBy(90, 1);
  EXPECT_FALSE(grid().MovingEntity);
  first.object().destroy();
  makePicture();
  dragBy(200, 1);
  ASSERT_TRUE(grid().MovingEntity);
  EXPECT_EQ(grid().MovingEntity->EntityId(), palm);
  grid().ConfirmPlaceObject();
  run(0.2);
  EXPECT_EQ(done, std::vector<std::string>{"entity_buy"});
  expectOneViewEach();
}

// The server may replace the player at any moment, whatever they and the game are doing.
TEST_F(IslandTest, AnotherPlayerFindsOneViewForEachThing) {
  constexpr std::int32_t farmer = 320, hatchery = 302, breedingGround = 301, growMango = 1100;
  player().info.tutorialComplete = true;  // or the back key does nothing
  ResourceCleanup::Instance();            // as the start makes it
  AdSupport::Instance();                  // this too
  const Ref<UIManager> menus = UIManager::Instance();
  const auto select = [&](std::int32_t entry) { grid().AttemptSelectEntity(&first(entry)); };
  const auto beginDrag = [&] {
    const Vec2 from = screenOf(*grid().MovingEntity), to = screenOf(IVec2(11, 3));
    touch(fmt::format("at 0 drag {} {} {} {} for 3", from.x, from.y, to.x, to.y), 1);
    EXPECT_TRUE(grid().MovingEntity->dragging);
  };
  const auto load = [&](int frames) {
    GameStateManager::Instance().LoadIsland(0, true);
    for (int i = 0; i < frames; ++i) engine.frame(frame);
  };
  constexpr std::string_view departure = "a monster sets off";
  const std::pair<std::string_view, std::function<void()>> moments[] = {
      {"nothing", [] {}},
      {"a monster is lifted", [&] { grid().LiftGameEntity(first(pipfrond), false); }},
      {"a monster is dragged",
       [&] {
         grid().LiftGameEntity(first(pipfrond), false);
         run(0.1);
         beginDrag();
       }},
      {"something new is dragged",
       [&] {
         putIntoHand(palm, {8, 2});
         beginDrag();
       }},
      {"a question is open",
       [&] {
         select(pipfrond);
         first(pipfrond).SellEntity();
       }},
      {"a wish is shown", [&] { select(pipfrond); }},
      {"eggs are shown", [&] { select(hatchery); }},
      {"a pair is chosen", [&] { select(breedingGround); }},
      {"the shop is open", [&] { play("click \"ContextButton_Shop\"\nwait \"menu_blade\""); }},
      {"another player has just come", [] { GameStateManager::Instance().SyncPlayerState(); }},
      {"the island begins to load", [&] { load(1); }},
      {"the island is there", [&] { load(8); }},
      {"its views appear", [&] { load(14); }},
      {departure,
       [&] { GameStateManager::Instance().arrivals.TeleportMonster(0, first(pipfrond).InstanceId(), 0); }},
      {"a monster arrives",
       [&] {
         GameStateManager::Instance().arrivals.TeleportMonster(0, first(pipfrond).InstanceId(), 0);
         run(3);
         EXPECT_TRUE(grid().MovingEntity);
       }},
  };
  std::size_t size = 0;
  for (const auto& [name, begin] : moments) {
    SCOPED_TRACE(name);
    begin();
    run(0.1);
    sync();
    EXPECT_TRUE(grid().SyncToGridComplete && grid().GridEntitiesLoaded);
    if (name == departure) {  // the trip goes on
      EXPECT_TRUE(grid().MovingEntity);
      grid().CancelPlaceObject();
      run(0.5);
    }
    EXPECT_FALSE(grid().MovingEntity);
    EXPECT_FALSE(GameStateManager::Instance().arrivals.TeleportingMonster());
    EXPECT_FALSE(InputLock::isHeld());
    EXPECT_TRUE(InputManager::UIDispatchersEnabled());
    expectOneViewEach();

    // What is still open can be closed, and the island answers.
    for (int i = 0; i < 3 && menus->ActiveMenus() > 0; ++i) play("key back\nwait 0.5");
    EXPECT_EQ(menus->ActiveMenus(), 0);
    select(pipfrond);
    EXPECT_TRUE(grid().SelectedEntity && first(pipfrond).ActiveMenu);
    grid().LiftGameEntity(first(pipfrond), false);  // which also makes the marks of free cells
    grid().CancelPlaceObject();
    run(1);
    const std::size_t now = engine.scene().all<Component>(Inactive::include).size();
    if (name == moments[0].first) continue;  // by then everything that is made once is there
    if (size == 0) size = now;
    EXPECT_EQ(now, size);
  }
  EXPECT_EQ(done, std::vector<std::string>{});

  // A film that was watched meanwhile still counts.
  struct Film final : MenuSurroundings {
    bool hasAd(const std::string&) const override { return true; }
    void showAd(const std::string&, const std::function<void(bool)>& shown) override { end = shown; }
    std::function<void(bool)> end;
  };
  const auto film = std::make_shared<Film>();
  MenuSurroundings::install(film);
  player().addItem(PlayerState::InventoryType::Default, AdCoinID(), 2);
  const std::int64_t films = count(AdCoinID());
  const std::int32_t farm = first(farmer).InstanceId();
  ASSERT_EQ(game().tryCommand(game().command<GameCraftQueueAdd>(farm, growMango)), ValidationCode::SUCCESS);
  dynamic_cast<UIStructure&>(first(farmer)).ShowSpeedUpAtIndex(0);
  play("click \"Watch video\"\nwait no \"menu_popup_speedup\"");
  ASSERT_TRUE(film->end);
  EXPECT_TRUE(InputLock::isHeld());
  sync();
  film->end(true);
  run(0.2);
  EXPECT_FALSE(InputLock::isHeld());
  EXPECT_EQ(count(AdCoinID()), films - 1);

  // What cannot stand on an island is not shown, and costs nothing else.
  const std::size_t views = grid().all<UIGameEntity>().size();
  put(palm, coreIslandId())->staticData.setId(CoinsID());
  put(palm, coreIslandId())->x = std::numeric_limits<std::int32_t>::max();
  sync();
  EXPECT_TRUE(grid().GridEntitiesLoaded);
  EXPECT_EQ(grid().all<UIGameEntity>().size(), views);
}

// Whatever is opened and closed again leaves nothing behind.
TEST_F(IslandTest, HoursOfPlayNeedNoMoreMemory) {
  constexpr std::int32_t otherIsland = 2;
  player().addIslandPopulated(otherIsland, game().getTime());
  std::ifstream file("bench/round.play");
  const std::string round(std::istreambuf_iterator<char>(file), {});
  std::size_t before = 0;
  for (int i = 0; i < 4; ++i) {
    if (i == 1) before = allocated();  // the first time loads what stays
    play(round);
    game().setPlayer(player().deepCopy());
    GameStateManager::Instance().SyncPlayerState();
    run(2);
  }
  EXPECT_LT(allocated(), before + 1'000'000);
}

TEST_F(IslandTest, TheCameraStaysOverTheIsland) {
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  const auto middle = [&] {
    return grid().CastRayToGrid(Camera::main(engine.scene())->viewportToRay({0.5f, 0.5f}));
  };
  const Vec3 start = camera.object().transform().worldPosition();
  drag({640, 100}, {900, 300});
  run(2);
  const Vec3 panned = camera.object().transform().worldPosition();
  EXPECT_GT(glm::distance(start, panned), 3);
  for (int i = 0; i < 8; ++i) drag({200, 200}, {1200, 600});
  run(2);
  const Vec3 end = camera.object().transform().worldPosition();
  drag({200, 200}, {1200, 600});
  run(2);
  EXPECT_LT(glm::distance(end, camera.object().transform().worldPosition()), 0.1f);

  // Who touches the island while it glides need not wait until it is there.
  camera.FocusOnDefault(0.9f, 5);
  run(0.3);
  drag({640, 300}, {600, 200});
  EXPECT_FALSE(camera.IsMoving());

  // It follows who is selected, and remembers where it was.
  camera.FocusOn(first(pipfrond).object(), Vec2(0), 0.5f, 1);
  run(3);
  EXPECT_FALSE(camera.IsMoving());
  EXPECT_NEAR(camera.zoom().current, 0.5f, 0.02f);
  ASSERT_TRUE(middle().chunk);
  GameStateManager::Instance().LoadIsland(0, true);
  run(3);
  EXPECT_NEAR(CameraScroller::main(engine.scene())->zoom().current, 0.5f, 0.02f);
  EXPECT_NEAR(game().local->playerOptions.getIslandCameraSettings(coreIslandId()).zoom, 0.5f, 0.02f);
}

TEST_F(IslandTest, TheIslandSwingsAsFarAtEveryFrameRate) {
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  const auto swings = [&](int fps) {
    camera.FocusOnDefault(0.6f);
    run(3);
    Vec3 letGo(0);
    engine.input().play(InputScript::parse("at 0 drag 640 500 800 560 for 0.3", "player"));
    for (int i = 0; i < 3 * fps; ++i) {
      engine.frame(1.0 / fps);
      if (InputManager::IsTouchDown(0)) letGo = camera.view().ground;
    }
    return glm::distance(letGo, camera.view().ground);
  };
  const float usual = swings(30);
  EXPECT_GT(usual, 3);
  for (const int fps : {12, 60, 144}) EXPECT_NEAR(swings(fps), usual, usual / 5) << fps;

  // Who catches it has stopped it, also when another window gets the focus then.
  camera.FocusOnDefault(0.6f);
  run(3);
  engine.input().play(
      InputScript::parse("at 0 drag 300 500 800 560 for 0.2\nat 0.4 press 640 400\nat 1 cancel", "player"));
  run(0.9);
  const Vec3 caught = camera.view().ground;
  run(2);
  EXPECT_EQ(glm::distance(camera.view().ground, caught), 0);
}

// Whoever arrives by the teleporter and is refused, or put off, can be fetched again.
TEST_F(IslandTest, ATravellerThatIsRefusedCanBePlacedAgain) {
  Arrivals& arrivals = GameStateManager::Instance().arrivals;
  const std::int32_t traveller = first(pipfrond).InstanceId(), noTeleporter = 0;
  for (const bool confirmed : {true, false}) {
    SCOPED_TRACE(confirmed);
    arrivals.TeleportMonster(noTeleporter, traveller, 0);
    run(4);
    ASSERT_TRUE(grid().MovingEntity);
    EXPECT_TRUE(arrivals.TeleportingMonster());
    confirmed ? grid().ConfirmPlaceObject() : grid().CancelPlaceObject();
    run(0.2);
    EXPECT_FALSE(grid().MovingEntity);
    UIManager::Instance()->PopAll();  // why it was refused
    run(1);
    EXPECT_FALSE(arrivals.TeleportingMonster());
  }
  expectOneViewEach();
}

// As many as the rules say, whoever has replaced the player meanwhile.
TEST_F(IslandTest, ACrystalAppearsAndIsCollectedByATap) {
  reach(5);  // with the land where they grow in time
  engine.passTime(1'200'000);
  run(1.5);
  const auto lying = [] { return grid().all<UIHiddenObject>(); };
  const std::size_t most = lying().size();
  ASSERT_GT(most, 1u);
  GameStateManager::Instance().SyncPlayerState();
  run(3);
  ASSERT_EQ(lying().size(), most);

  UIHiddenObject& crystal = *lying()[0];
  const std::int32_t kind = crystal.HiddenObjInstance.lock()->staticData->getDatabaseID();
  const std::int64_t before = game().activePlayer->inventory.count(kind);
  CameraScroller::main(engine.scene())->FocusOn(crystal.object(), Vec2(0), 0.5f, 1);
  run(3);
  tap(screenOf(crystal));
  EXPECT_EQ(game().activePlayer->inventory.count(kind), before + 1);
  run(2);
  EXPECT_EQ(lying().size(), most - 1);
  player().info.level = 2;  // it is for newcomers
  grid().first<UICrystalSpawner>()->ForceSpawnCrystal();
  player().info.level = 5;
  run(2);
  EXPECT_EQ(lying().size(), most);
}

}  // namespace
}  // namespace quav
