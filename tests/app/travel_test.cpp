#include <numeric>

#include "app/game_fixture.h"
#include "engine/audio/audio.h"
#include "engine/ui/panel.h"
#include "island/camera_scroller.h"
#include "island/structures/ui_structure.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/player_market.h"
#include "ui/core/input_lock.h"

namespace quav {
namespace {

constexpr std::int32_t hushAtoll = 2, starRest = 3, wisplet = 202;
constexpr std::int32_t teleporter = 353, mailbox = 308, market = 427, observatory = 309, piggybank = 1051,
                       bulletinBoard = 313, costumeTrunk = 3345;

class TravelTest : public IslandFixture {
 public:
  TravelTest() {
    monsters = getPlayerMonsters(player(), coreIslandId());
    monsters.at(0)->name = "Pip";
    monsters.at(1)->name = "Bo";
  }

  void arriveAt(std::int32_t island) {
    const auto isThere = [&] {
      const GameStateManager& world = GameStateManager::Instance();
      return world.GetCurrentIslandId() == island && world.grid && world.grid->GridEntitiesLoaded &&
             !world.isTransitingIslands() && !InputLock::isHeld();
    };
    for (int i = 0; i < 400 && !isThere(); ++i) engine.frame(frame);
    ASSERT_TRUE(isThere());
  }
  // As loud as it is on the average, from 0 to 1.
  double loudness(double seconds) {
    double sum = 0, count = 0;
    engine.audio().record([&](std::span<const float> pairs) {
      sum = std::inner_product(pairs.begin(), pairs.end(), pairs.begin(), sum);
      count += static_cast<double>(pairs.size());
    });
    run(seconds);
    engine.audio().record({});
    return std::sqrt(sum / count);
  }

  std::vector<MonsterPtr> monsters;
};

TEST_F(TravelTest, TheMapLeadsToAnIslandWithASongOfItsOwnAndBack) {
  player().addIslandPopulated(hushAtoll, game().getTime());
  put(201, hushAtoll);
  play(R"(
click "ContextButton_Map"
wait "ISLAND_HUSH"
wait 0.5)");
  shoot("map");
  play(R"(
click "ISLAND_STARS/Island button"
expect "menu_popup_island_level/Text" "*5*"
wait 0.5)");
  shoot("island_waits");
  play(R"(
click "menu_popup_island_level/Show way"
wait "menu_goals"
expect no "menu_popup_island_level"
click "menu_goals/Close"
wait no "menu_goals"
click "ContextButton_Map"
click "ISLAND_HUSH/Info"
wait "menu_satellite_help/BOMBU"
wait 1)");
  shoot("island_monsters");
  play(R"(
click "menu_satellite_help/BOMBU"
wait "menu_satellite_info/Entity name"
wait 1)");
  shoot("island_monster");
  play(R"(
click "menu_satellite_info/Close"
wait no "menu_satellite_info"
click "menu_satellite_help/Close"
click "menu_map/ISLAND_HUSH/Island button"
wait no "menu_map")");
  arriveAt(hushAtoll);
  EXPECT_GT(loudness(6), 0.005);
  shoot("hush_atoll");
  // Nobody needs a bed here, so none are sold.
  auto& castle = dynamic_cast<UIStructure&>(*grid().Castle());
  castle.InstanceItem()->setLevel(3);
  EXPECT_FALSE(castle.UpgradeCommand());
  play(R"(
click "ContextButton_IslandHelp"
wait "menu_satellite_help/Island desc"
wait 0.5)");
  shoot("island_help");
  play(R"(
click "menu_satellite_help/Close"
click "ContextButton_Map"
click "menu_map/ISLAND_TUMBLE/Island button"
wait no "menu_map")");
  arriveAt(coreIslandId());
}

TEST_F(TravelTest, AMonsterHopsToAnotherIslandWhenItIsGrownEnough) {
  player().info.level = 10;
  player().addItem(PlayerState::InventoryType::Default, CoinsID(), 5000);
  const std::int32_t ring = put(teleporter, coreIslandId())->instanceId;
  GameStateManager::Instance().SyncPlayerState();
  run(3);
  grid().AttemptSelectEntity(grid().view(ring));
  // Who asks for an island to which nobody can go yet is told so before they pay.
  play(R"(
wait "menu_teleporter/ISLAND_HUSH"
click "menu_teleporter/ISLAND_HUSH"
expect "menu_popup_confirmation/Text" "*level 4*Nearest to it is Pip*Settle there for*"
click "menu_popup_confirmation/No"
wait "BOMBU-Bo/Picture")");
  EXPECT_FALSE(player().hasIsland(hushAtoll));
  monsters[0]->setLevel(4);
  UIManager::Instance()->PopAll();
  grid().DeselectEntity();
  run(1);
  grid().AttemptSelectEntity(grid().view(ring));
  play(R"(
wait "menu_teleporter/ISLAND_HUSH"
click "menu_teleporter/ISLAND_HUSH"
click "menu_popup_confirmation/Yes"
wait "BOMBU-Bo/Picture"
expect "menu_teleporter/ISLAND_HUSH/Level label" "*4*"
wait 1)");
  shoot("teleporter");
  EXPECT_EQ(find("PIPFROND-Pip")->find("Details/Teleport cost")->require<Label>().color(), Color())
      << "prices look the same everywhere";
  EXPECT_TRUE(player().hasIsland(hushAtoll));
  play(R"(
click "BOMBU-Bo/Monster species"
expect "menu_popup_notification/Text" "Bo*4*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");

  monsters[1]->setLevel(4);
  for (const int level : {6, 6, 6, 2, 2, 2}) put(wisplet, coreIslandId())->setLevel(level);
  UIManager::Instance()->PopAll();
  grid().AttemptSelectEntity(grid().view(monsters[1]->instanceId));
  play(R"(
wait 1
click "Expand button"
wait 0.5
click "ContextButton_Teleport"
wait "Quick teleport/ISLAND_HUSH"
wait 0.3)");
  shoot("quick_teleport");
  play(R"(
click "Expand button"
wait no "Quick teleport"
click "Expand button"
wait 0.5
click "ContextButton_Teleport"
wait 0.3
click "Quick teleport/ISLAND_HUSH"
wait "menu_teleporter/BOMBU-Bo"
wait 1)");
  shoot("teleporter_asked");
  const SceneObject& asked = *find("BOMBU-Bo");
  const auto& list = *asked.getInParents<Panel>();
  EXPECT_NEAR(asked.require<Widget>().boundsIn(list.object()).top(), list.rect().top(), 10)
      << "the list begins with whom the player asked for";
  play(R"(
drag "BOMBU-Bo/Picture" to "TELEPORTER"
wait "menu_popup_confirmation"
wait 0.5)");
  shoot("teleporter_question");
  play(R"(
expect "menu_popup_confirmation/Text" "Send Bo to *not come back*"
click "menu_popup_confirmation/Yes"
wait no "menu_teleporter"
wait "Monster display"
wait 1)");
  shoot("teleporter_busy");
  EXPECT_FALSE(grid().view(monsters[1]->instanceId));
  play(R"(
pass 2m
click "TELEPORTER"
wait "Transition/Next button"
wait 1)");
  shoot("teleport_transition");
  play(R"(
click "Transition/Next button"
wait no "Transition"
wait 1)");
  shoot("teleport_arrival");
  play(R"(
click "ContextButton_Confirm"
wait 1)");
  EXPECT_EQ(monsters[1]->islandDatabaseId, hushAtoll);
}

TEST_F(TravelTest, TheStarsHaveAnIslandOfTheirOwn) {
  player().info.level = 5;
  player().addIslandPopulated(starRest, game().getTime());
  put(212, starRest), put(204, starRest);
  GameStateManager::Instance().LoadIsland(starRest, true);
  arriveAt(starRest);
  EXPECT_GT(loudness(4), 0.005);
  constexpr std::int32_t lunaria = 212, pilli = 203;
  const auto mayLiveHere = [](std::int32_t kind) {
    return contains(grid().PlacableMonsters, findDefinition<MonsterStatic>(kind));
  };
  EXPECT_TRUE(mayLiveHere(lunaria));
  EXPECT_FALSE(mayLiveHere(pilli));
  shoot("star_rest");
}

TEST_F(TravelTest, LandmarksTellWhatWaitsThere) {
  reach(19);
  player().mailbox = std::make_shared<Mailbox>();
  player().mailbox->lastCheckedAutoCollect = game().getTime();  // the neighbours have written today
  const std::int32_t trunk = put(costumeTrunk, coreIslandId())->instanceId;
  put(market, coreIslandId());
  GameStateManager::Instance().SyncPlayerState();
  run(4);
  EXPECT_FALSE(hasNews(mailbox));
  EXPECT_FALSE(hasNews(market));
  EXPECT_TRUE(hasNews(observatory)) << "a free throw";
  EXPECT_TRUE(hasNews(bulletinBoard));
  Mail letter;
  letter.id = "letter";
  player().mailbox->addMail(letter);
  player().market->soldItems[0] = {"Ada", 0, {}};
  run(1.5);
  EXPECT_TRUE(hasNews(mailbox));
  EXPECT_TRUE(hasNews(market));
  shoot("landmarks");

  const auto opens = [this](UIGameEntity& view, std::string_view menu) {
    grid().AttemptSelectEntity(&view);
    run(0.3);
    EXPECT_TRUE(UIManager::Instance()->FindActiveMenuByName(menu)) << menu;
    UIManager::Instance()->PopAll();
    grid().DeselectEntity();
    run(0.5);
  };
  opens(first(mailbox), "menu_mailbox");
  opens(first(market), "menu_market_selection");
  opens(first(piggybank), "menu_piggybank");
  // Children read a notice first.
  CameraScroller::main(engine.scene())->FocusOnDefault(0.85f);
  run(2);
  play(R"(
click "BULLETIN_BOARD"
click "menu_popup_notification/OK"
wait "menu_bulletinboard")");
  UIManager::Instance()->PopAll();
  opens(*grid().view(trunk), "menu_constructor_factory");

  // Where letters come later, the mailbox is locked as everything else.
  const_cast<EntityStatic&>(*findDefinition<EntityStatic>(mailbox)).level = 20;
  sync();
  grid().AttemptSelectEntity(&first(mailbox));
  EXPECT_FALSE(UIManager::Instance()->FindActiveMenuByName("menu_mailbox"));
}

}  // namespace
}  // namespace quav
