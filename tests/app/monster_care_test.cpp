#include "app/game_fixture.h"
#include "commands/entities/moving.h"
#include "engine/animator/animator.h"
#include "engine/ui/panel.h"
#include "island/entities/ui_loading_entity.h"
#include "island/entities/ui_monster.h"
#include "localization/localization_source.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "ui/actions/player_action.h"
#include "ui/core/menu_script.h"

namespace quav {
namespace {

// A new player's Pipfrond, which has got the name Pip.
class MonsterCareTest : public IslandFixture {
 public:
  MonsterCareTest() { data->name = "Pip"; }
  // What it wishes for, in the player's hands or not.
  void setWishes(std::int64_t count) {
    for (const QuestGoal& goal : getOrder(*data)->getStaticQuest()->goals.goals) {
      player().inventory.internalSetItem({static_cast<std::int32_t>(goal.value), count});
    }
  }

  static constexpr std::int32_t coconut = 51, flowerCrown = 100;
  UIMonster& view = *grid().first<UIMonster>();
  Monster* data = const_cast<Monster*>(view.monster());
};

TEST_F(MonsterCareTest, AMonsterGetsWhatItWishesForAndIsFed) {
  setWishes(0);
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
wait 1
expect "menu_monster_order/Title label" "Pip would love")");
  shoot("order");
  play(R"(
drag "Item sprite" to "PIPFROND"
wait "menu_popup_buy_materials"
expect "menu_popup_buy_materials/Text" "Something is still missing*"
wait 0.5)");
  shoot("order_missing");
  play(R"(
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");
  EXPECT_EQ(timesDone("order_complete"), 0);

  setWishes(50);
  const std::int64_t coins = count(CoinsID());
  int bubbles = 0;  // that have come since
  Tracked listener;
  find("Order root")->require<Animator>().onStateEnded.subscribe(&listener, [&](auto&) { ++bubbles; });
  play(R"(
click "ContextButton_Switch_Feed"
wait 0.5
click "ContextButton_Switch_Order"
wait 0.5
drag "Item sprite" to "PIPFROND"
wait 0.5)");
  EXPECT_EQ(timesDone("order_complete"), 1);
  EXPECT_GT(count(CoinsID()), coins);
  EXPECT_EQ(bubbles, 2);  // after feeding, and for what it thinks of now
  getOrder(*data)->timer.start.addSeconds(-3700);
  const std::int64_t earned = view.TotalCollectableCoins(), before = count(CoinsID());
  EXPECT_GT(earned, 0);
  play(R"(
click "ContextButton_ResetWant"
click "menu_popup_confirmation/Yes"
wait "Countdown timer"
wait no "menu_popup_confirmation"
wait 0.5)");
  EXPECT_GE(count(CoinsID()), before + earned);
  shoot("order_waiting");
  // Other texts may name the price.
  MTFSourceString words;
  words.data.emplace_back(DeviceLanguage::English)
      .Add("CONFIRMATION_SPEED_UP_STRUCTURE", "At once for {CURRENCY_AMOUNT} {CURRENCY_TYPE}?");
  MTFLocalizationGlobal::Manager().addSource(MTFLocalizationManager::STARTUP_DATA_NAME, words, false);
  play(R"(
click "ContextButton_SpeedUp"
expect "menu_popup_speedup/Text" "At once for * Star Pearl*?"
click "menu_popup_speedup/Use diamonds"
wait "Wishes")");

  player().inventory.internalSetItem({coconut, 30});
  const auto grown = [&] { return std::pair(data->getLevel(), data->xp); };
  const auto small = grown();
  play(R"(click "ContextButton_Switch_Feed")");
  run(0.1);
  const float shown = find("Inventory root")->require<Panel>().alpha();
  EXPECT_TRUE(shown > 0 && shown < 1) << "it fades in, " << shown;
  play("wait 0.5");
  shoot("feeding");
  play(R"(
drag "inventory_entry_bonk coconut/Item sprite" to "PIPFROND"
wait "menu_popup_feed"
wait 0.5
expect "menu_popup_feed/Quantity label" "0"
expect disabled "menu_popup_feed/Confirm"
hold "menu_popup_feed/Plus button" for 3
expect "menu_popup_feed/Quantity label" "30"
hold "menu_popup_feed/Minus button" for 0.7
expect "menu_popup_feed/Quantity label" "2*"
hold "menu_popup_feed/Minus button" for 3
click "menu_popup_feed/Plus button"
click "menu_popup_feed/Plus button"
wait 0.5)");
  shoot("feeding_quantity");
  play(R"(
click "menu_popup_feed/Confirm"
wait no "menu_popup_feed")");
  EXPECT_EQ(count(coconut), 28);
  EXPECT_GT(grown(), small);

  // It may get whatever there is until it has grown up, and nothing then.
  data->setLevel(tuning().maxMonsterLevel - 1);
  data->xp = data->nextLevel() - 1;
  play(R"(
click "inventory_entry_bonk coconut/Item sprite"
wait "menu_popup_feed"
wait 0.5
click "menu_popup_feed/Plus button"
expect enabled "menu_popup_feed/Plus button"
click "menu_popup_feed/Confirm"
wait no "menu_popup_feed"
click "ContextButton_Switch_Feed"
wait 0.5
click "inventory_entry_bonk coconut/Item sprite"
expect "menu_popup_notification/Text" "Pip is all grown up*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_TRUE(data->isMaxLevel());
  EXPECT_EQ(count(coconut), 27);

  player().inventory.internalSetItem({flowerCrown, 1});
  play(R"(
click "ContextButton_Switch_Order"
click "ContextButton_Switch_Feed"
wait 0.5
click "inventory_entry_flower crown/Item sprite"
click "menu_popup_confirmation/Yes"
wait no "menu_monster_order")");
  EXPECT_TRUE(view.IsWearingCostume());
  EXPECT_EQ(count(flowerCrown), 0);

  play(R"(
click "PIPFROND"
wait "menu_monster_order")");
  find("menu_monster_order")->send("CancelOrder");
  play(R"(wait no "menu_monster_order")");
  EXPECT_EQ(timesDone("order_cancel"), 2);
}

// Whoever likes something near them already notices the next thing as well, wherever it comes from.
TEST_F(MonsterCareTest, WhatComesWithoutTheShopIsLikedToo) {
  constexpr std::int32_t palm = 400, goldenPalm = 410;
  for (const std::int32_t kind : {palm, goldenPalm}) {
    put(kind, coreIslandId());
    run(0.2);
    EXPECT_GE(data->likedItemCount(kind), 1) << kind;
  }

  // But for that no coins are put aside that the player has come for, whoever brings it.
  constexpr std::int32_t ribbons = 402, midnightPalm = 418;
  getOrder(*data)->timer.start.addDays(-1);
  put(midnightPalm, coreIslandId());
  play(R"(
click "ContextButton_Shop"
click "Decoration tab"
wait 1
click "menu_blade/WIND_RIBBONS"
click "Buy button"
wait "ContextButton_Confirm"
wait 1
click "ContextButton_Confirm"
wait no "ContextButton_Confirm")");
  EXPECT_EQ(countEntities(player(), *findDefinition<EntityStatic>(ribbons), coreIslandId()), 1);
  EXPECT_TRUE(view.isCollectableHourly());
  view.CollectCoin(true);
  run(0.2);
  for (const std::int32_t kind : {ribbons, midnightPalm}) EXPECT_EQ(data->likedItemCount(kind), 1) << kind;
}

// Its bubble is higher than what lies behind it.
TEST_F(MonsterCareTest, AWishIsReadAtTheFarShore) {
  constexpr int withThatLand = 8, land = 1;
  reach(withThatLand);
  ASSERT_TRUE(act<GameEntityMove>({}, data->instanceId, coreIslandId(), land, 12, 6, false));
  GameStateManager::Instance().SyncPlayerState();
  run(2.5);
  grid().AttemptSelectEntity(&first(data->staticData.Id()));
  run(2);
  play(R"(expect "menu_monster_order/Title label" "Pip would love")");

  // Also after another tap.
  const auto height = [&] {
    const Label& title = *find("menu_monster_order")->getInChildren<Label>();
    return title.object().transform().worldPosition().y;
  };
  const float before = height();
  play(R"(
click "PIPFROND"
wait 2)");
  EXPECT_NEAR(height(), before, 0.01);
}

TEST_F(MonsterCareTest, TheInfoMenuTellsAboutAMonsterAndRenamesIt) {
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
click "ContextButton_Info")");
  run(0.1);
  EXPECT_GT(find("menu_info")->transform().position().x, 100) << "it comes from the right";
  play(R"(
wait "menu_info"
wait 0.5
expect "menu_info/Title text" "Pip"
expect "Island list/Island/Title" "Hush Atoll")");
  shoot("info");
  play(R"(
click "Name input"
text by
key back
wait 0.2
click "Name input"
text -shit
key enter
expect "menu_popup_notification/Text" "Please choose kinder words."
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
expect "menu_info/Title text" "Pipby")");
  EXPECT_EQ(data->name, "Pipby");
  play(R"(
key back
wait no "menu_info"
wait "menu_monster_order"
click "ContextButton_Info")");
  run(0.1);
  find("menu_info")->require<MenuScript>().AndroidBackPressed();
  run(0.05);
  EXPECT_GT(find("menu_info")->transform().position().x, 100) << "it turns round where it is";
  play(R"(
wait no "menu_info"
wait "menu_monster_order"
click "ContextButton_Info"
wait "menu_info")");
  data->setBusy(true);
  play(R"(
click "Toggle costume"
expect "menu_popup_notification/Text" "Pipby is busy*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  data->setBusy(false);
  play(R"(
click "Toggle costume"
wait "menu_popup_notification"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_FALSE(view.IsWearingCostume());
}

// Nobody hops up to the stars, at whatever level.
TEST_F(MonsterCareTest, OnlyIslandsToHopToNameALevel) {
  constexpr std::int32_t wisplet = 202;
  ASSERT_NE(put(wisplet, coreIslandId()), nullptr);
  game().lastSaveSnapshot = player().deepCopy();
  sync();
  run(1);
  grid().AttemptSelectEntity(&first(wisplet));  // takes its coins
  run(0.5);
  grid().AttemptSelectEntity(&first(wisplet));
  play(R"(
click "ContextButton_Info"
wait "menu_info"
expect 2 "Island list/Island/Title"
expect 1 "Island list/Island/Level")");
}

// An hour's coins are worth a tap. While something stands in for it, a monster is neither seen nor heard.
TEST_F(MonsterCareTest, AMonsterEarnsGrowsAndGoesAway) {
  const std::int64_t coins = count(CoinsID());
  EXPECT_FALSE(view.isCollectableHourly());
  engine.passTime(2 * 3'600'000);
  run(1.5);
  shoot("coins");
  EXPECT_TRUE(view.isCollectableHourly());
  play(R"(click "PIPFROND")");
  run(0.5);
  EXPECT_EQ(timesDone("entity_collect"), 1);
  EXPECT_GT(count(CoinsID()), coins);
  EXPECT_FALSE(grid().SelectedEntity);

  const auto size = [&] { return view.GetAnimRenderer()->object().transform().scale().x; };
  const float small = size();
  data->setLevel(20);
  view.UpdateMonsterGrowth();
  EXPECT_GT(size(), small * 1.1f);

  SceneObject& placeholder = engine.scene().create("Placeholder");
  view.OnReplacedWithPlaceholder(placeholder);
  run(0.2);
  EXPECT_TRUE(view.isMuted());
  EXPECT_FALSE(view.GetAnimRenderer()->isActive());
  view.OnPlaceholderDestroyed();
  run(0.2);
  EXPECT_FALSE(view.isMuted());
  view.setMute(true);
  run(0.5);
  shoot("asleep");
  EXPECT_NE(view.GetAnimRenderer()->AnimData(), view.GetDefaultAnim());

  // Those of the star chart arrive with a meteor.
  auto& star = engine.assets()
                   .find<Template>("world/loading_star")
                   ->copy(engine.scene(), &view.GridObj()->object())
                   .require<UILoadingEntity>();
  star.grid = grid();
  star.Init(view.kind());
  star.Show();
  const RoutineHandle arrival = star.startRoutine(star.OnLoadComplete());
  run(1);
  shoot("meteor");
  EXPECT_TRUE(arrival.running());
  run(0.5);
  EXPECT_FALSE(arrival.running());

  // Once it is sold, somebody else becomes the favourite.
  grid().Castle()->InstanceItem()->setLevel(2);
  data->favoriteMonster();
  view.SellEntity();
  play(R"(
expect "menu_popup_confirmation/Text" "Sell Pipfrond for *"
click "menu_popup_confirmation/Yes"
wait 1)");
  EXPECT_EQ(timesDone("entity_sell"), 1);
  EXPECT_EQ(player().getFavoriteMonsters().size(), 1u);
}

}  // namespace
}  // namespace quav
