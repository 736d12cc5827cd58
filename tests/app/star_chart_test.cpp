#include "app/game_fixture.h"
#include "engine/graphics/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "island/camera_scroller.h"
#include "menus/starchart/zodiac_dice_roller.h"
#include "menus/starchart/zodiac_mini_game.h"
#include "menus/starchart/zodiac_star_chart.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/spinner_board_progress.h"

namespace quav {
namespace {

struct StarChartTest : IslandFixture {
  static constexpr std::int32_t observatory = 309, starDie = 9, stars = 3, bloomelody = 211, starPalm = 442,
                                shortFirstLight = 470, lanternMoon = 472, dandelionClock = 473;

  static SpinnerBoardProgress& board() { return *player().getActiveBoardProgress(); }
  static void own(std::int32_t item, std::int64_t count) {
    player().inventory.internalSetItem({item, count});
  }
  Vec3 lookout() { return Camera::main(engine.scene())->object().transform().worldPosition(); }

  void gaze() {
    if (player().info.level < 5) reach(5);
    grid().AttemptSelectEntity(&first(observatory));
    play(R"(click "ContextButton_Gaze")");
  }
  void waitForDice() {
    play(R"(expect disabled "Roll button")");
    const auto canRoll = [this] { return find("Roll button")->require<Button>().isUsable(); };
    for (int i = 0; i < 200 && !canRoll(); ++i) run(0.1);
    ASSERT_TRUE(canRoll());
  }
};

TEST_F(StarChartTest, DiceTakeTheFigureFromStarToStar) {
  play("pass 3h 30m");  // into the evening of the first of July, when the next throw's day has begun
  const Vec3 before = lookout();
  gaze();
  play(R"(wait "Roll button")");
  run(5);
  shoot("star_chart");
  const ServerTime end = board().boardExpiry;
  board() = {RNG::create(5), board().currentBoardId};  // whose dice are known
  board().boardExpiry = end;
  const std::int64_t coins = count(CoinsID());
  play(R"(
expect "Price label" "Free"
expect "Spin price/Currency label" "Free"
expect "Die rolls owned" "x 1"
click "Roll button")");
  run(1.1);
  shoot("star_chart_dice");
  const auto& result = find("Land sprite")->require<SpriteWidget>();
  EXPECT_TRUE(result.fillAmount() > 0 && result.fillAmount() < 1) << "sparks uncover it";
  EXPECT_NE(find("Price label")->parent()->transform().scale(), Vec3(1)) << "the next price shows itself";
  run(0.3);
  EXPECT_EQ(result.fillAmount(), 1);
  waitForDice();
  run(3);
  EXPECT_EQ(board().position, 3);
  EXPECT_EQ(count(CoinsID()), coins + 150 + 250) << "on a die, and on the third star";

  // The calendar of the free throws: today's is taken, and a star die comes in four days.
  play(R"(
click "Login widget/Help"
expect "menu_popup_notification/Text" "One throw a day is free*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "Login widget"
wait "menu_free_throws/Day"
wait 0.5
expect 1 "Taken"
expect "Day[3]/Taken"
expect 1 "Star die"
expect "Month" "* 2025")");
  shoot("star_chart_calendar");
  play(R"(
click "menu_free_throws/Close"
wait no "menu_free_throws")");

  play(R"(
expect "Price label" "1"
expect "Spin price/Currency label" "1"
click "ContextButton_Zodiac_RollDice"
wait 0.1)");
  EXPECT_NE(find("Die rolls owned")->transform().scale(), Vec3(1)) << "one less shows itself";
  waitForDice();
  for (int i = 0; i < 2; ++i) {
    UIManager::Instance()->hud->ItemQuantityModified({std::make_shared<InventoryEntity>(starDie, 1)});
    run(0.1);
  }
  run(1);
  EXPECT_EQ(find("Die rolls owned")->transform().scale(), Vec3(1)) << "it is as large as before";
  EXPECT_EQ(count(starDie), 0);
  own(starDie, 0);
  const int position = board().position;
  const std::int64_t diamonds = count(DiamondsID());
  play(R"(
click "Roll button"
wait "menu_popup_buy_materials/Yes")");
  run(0.5);
  shoot("star_chart_buy");
  play(R"(click "menu_popup_buy_materials/Yes")");
  waitForDice();
  EXPECT_LT(count(DiamondsID()), diamonds);
  EXPECT_GE(board().position, position);

  own(starDie, 0);
  own(DiamondsID(), 0);
  const int last = board().position;
  play(R"(
click "Roll button"
click "menu_popup_buy_materials/Yes"
wait no "menu_popup_buy_materials")");
  run(1);
  shoot("star_chart_refused");
  EXPECT_EQ(board().position, last);
  UIManager::Instance()->PopAll();

  // The figure alone can be sent on and back, and takes nothing along that the player has not reached.
  auto& chart = *engine.scene().first<ZodiacStarChart>();
  const auto isAt = [&](const char* star) {
    const Vec3 place = ZodiacStarChart::ToEggPosition(find(star)->transform().position());
    return glm::distance(find("Egg")->transform().position(), place) < 0.01f;
  };
  chart.FinishTraversal();
  run(1.5);
  chart.ResetTraversal();
  run(0.5);
  EXPECT_TRUE(isAt("Star 1"));
  engine.scene().first<ZodiacMiniGame>()->AdvanceSpaces(2);
  run(2.5);
  EXPECT_TRUE(isAt("Star 3"));
  chart.FinishTraversal();
  for (int i = 0; i < 400 && !isAt("Star 28"); ++i) engine.frame(0.25);
  EXPECT_TRUE(isAt("Star 28") && chart.ReachedEnd());
  EXPECT_LE(board().lastCollected, last);
  const auto countStars = [&] { return chart.object().allInChildren<ZodiacStarChartNode>().size(); };
  const std::size_t drawn = countStars();
  chart.AddNode();
  EXPECT_EQ(countStars(), drawn + 1);
  play(R"(
click "ContextButton_Map"
wait "menu_map/ISLAND_TUMBLE"
wait 0.5)");
  shoot("star_chart_map");
  play(R"(
click "menu_map/ISLAND_TUMBLE/Island button"
wait "ContextButton_Shop")");
  run(2);
  shoot("star_chart_left");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), coreIslandId());
  EXPECT_LT(glm::distance(lookout(), before), 0.01f);
  play(R"(
expect no "Star chart menu"
expect "Xp bar")");

  // By the map, too, one comes back to where one was.
  CameraScroller::main(engine.scene())->FocusOn(first(observatory).object(), Vec2(0), 0.5f, 1);
  run(3);
  const Vec3 near = lookout();
  play(R"(
click "ContextButton_Map"
click "menu_map/ISLAND_STARS/Gaze button"
wait "Roll button"
click "ContextButton_Map"
click "menu_map/ISLAND_TUMBLE/Island button"
wait "ContextButton_Shop")");
  run(2);
  EXPECT_LT(glm::distance(lookout(), near), 0.1f);
}

// Half way there is something for the stars' own island.
TEST_F(StarChartTest, APalmOnTheWayIsPlantedAndTheWayGoesOn) {
  player().spinnerData.consecutiveDays = 7;  // more than the calendar has, as older servers count
  player().spinnerData.lastDailySpin = game().getTime();
  gaze();
  play(R"(wait "Roll button")");
  run(1);
  const auto& prizes = board().getStaticData()->prizes;
  const auto palm = std::ranges::find(prizes, starPalm, &PrizeLocation::prizeId);
  ASSERT_NE(palm, prizes.end());
  const std::int32_t slot = palm->location - 1;
  board().position = slot + 1, board().lastCollected = slot - 1;
  GameStateManager::Instance().PlayerStateSynced();
  play(R"(wait "ContextButton_Confirm")");
  run(3);
  shoot("star_chart_palm");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), stars);
  play(R"(
click "ContextButton_Confirm"
wait "ContextButton_Map")");
  EXPECT_EQ(countEntities(player(), *findDefinition<EntityStatic>(starPalm), stars), 1);
  EXPECT_EQ(board().position, slot + 1);
  // It can be put away again, or the island would be full one day.
  play(R"(
click "STAR_PALM"
click "ContextButton_Store"
wait "ContextButton_Map")");
  EXPECT_EQ(count(starPalm), 1);
  GameStateManager::Instance().LoadZodiacCharts();
  play(R"(
wait "Roll button"
expect no "Reveal label")");
  EXPECT_EQ(board().lastCollected, slot);

  // Dice hand out shells first.
  std::vector<std::int32_t> counted;
  const auto hear = [&](const InventoryEntityList& items) {
    counted.push_back(items.front()->getDatabaseID());
  };
  const Tracked listener;
  UIManager::Instance()->hud->ItemQuantityModified.subscribe(&listener, hear);
  const auto some = [](std::int32_t id) { return std::make_shared<InventoryEntity>(id, 1); };
  auto& roller = *engine.scene().first<ZodiacDiceRoller>();
  finish(roller.startRoutine(roller.RollDice({some(SpinnerStepID()), some(DiamondsID()), some(CoinsID())})));
  EXPECT_EQ(counted, (std::vector{CoinsID(), DiamondsID()}));
}

TEST_F(StarChartTest, TheLastStarBringsAMonster) {
  gaze();
  play(R"(wait "Roll button")");
  run(1);
  // The player had thrown, and left before the figure got there. Since then new players have a longer chart.
  constexpr std::int32_t last = 19;
  const auto begun = std::make_shared<SpinnerBoardProgress>(RNG::create(1), shortFirstLight);
  begun->boardExpiry = board().boardExpiry;
  begun->position = last, begun->lastCollected = last - 1;
  player().registerActiveBoard(begun);
  GameStateManager::Instance().PlayerStateSynced();
  play(R"(wait "Reveal label")");
  run(1.2);
  shoot("star_chart_reveal");
  play(R"(wait "ContextButton_Confirm")");
  run(3);
  shoot("star_chart_prize");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), stars);
  // Who taps it while its meteor still falls gets the island's buttons back.
  play(R"(
click "ContextButton_Confirm"
click "BLOOMELODY"
wait "ContextButton_Map")");
  const auto items = player().getIslandItems(stars);
  EXPECT_TRUE(
      std::ranges::any_of(items, [](const auto& item) { return item->staticData.Id() == bloomelody; }));
  EXPECT_EQ(board().position, 0);
  EXPECT_EQ(board().currentBoardId, dandelionClock);

  // A board with a single prize, which is also for sale where it would live.
  const auto lantern = std::make_shared<SpinnerBoardProgress>(RNG::create(1), lanternMoon);
  lantern->boardExpiry = board().boardExpiry;
  player().registerActiveBoard(lantern);
  own(CoinsID(), 1000);
  GameStateManager::Instance().LoadZodiacCharts();
  play(R"(wait "Roll button")");
  run(5);
  shoot("star_chart_second");
  play(R"(
click "ContextButton_Zodiac_Buy"
wait "menu_blade/LUMI")");
  run(1);
  shoot("star_chart_shop");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), stars);

  // A board whose time is over.
  board().boardExpiry = ServerTime(1);
  board().position = 5;
  GameStateManager::Instance().LoadZodiacCharts();
  play(R"(wait "menu_popup_zodiac_buyout_confirmation")");
  run(1);
  shoot("star_chart_buyout");
  // Who cannot pay for the last steps is told so, and can ask again.
  own(DiamondsID(), 0);
  play(R"(
click "menu_popup_zodiac_buyout_confirmation/Yes"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials"
click "ContextButton_Zodiac_NextChart"
wait "menu_popup_zodiac_buyout_confirmation")");
  run(0.5);
  play(R"(
click "menu_popup_zodiac_buyout_confirmation/No"
wait "menu_popup_confirmation")");
  run(0.5);
  shoot("star_chart_skip");
  play(R"(
click "menu_popup_confirmation/Yes"
wait "Roll button")");
  EXPECT_EQ(board().position, 0);

  // What is bought is paid for once it has its place.
  own(DiamondsID(), 500);
  board().boardExpiry = ServerTime(1);
  play(R"(
click "menu_popup_zodiac_buyout_confirmation/Yes"
wait "ContextButton_Confirm")");
  run(2);
  EXPECT_EQ(count(DiamondsID()), 500);
  play(R"(
click "ContextButton_Confirm"
wait "ContextButton_Map")");
  EXPECT_LT(count(DiamondsID()), 500);
  EXPECT_EQ(board().position, 0);
}

// The player had thrown, and left before the figure got there.
TEST_F(StarChartTest, StarsThatHaveSetStillHandOutWhatWasReached) {
  gaze();
  play(R"(wait "Roll button")");
  const std::int64_t coins = count(CoinsID());
  board().position = 3;
  board().boardExpiry = ServerTime(1);
  GameStateManager::Instance().LoadZodiacCharts();
  play(R"(
wait "menu_popup_zodiac_buyout_confirmation"
click "menu_popup_zodiac_buyout_confirmation/No"
click "menu_popup_confirmation/Yes"
wait "Roll button")");
  EXPECT_EQ(count(CoinsID()), coins + 250);
}

}  // namespace
}  // namespace quav
