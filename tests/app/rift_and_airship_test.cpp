#include <gtest/gtest.h>

#include "app/game_fixture.h"
#include "client/neighbours/made_up_rifts.h"
#include "commands/entities/buying_entities.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "engine/animator/animator.h"
#include "island/camera_scroller.h"
#include "island/popups/monster_transform_animation.h"
#include "menus/airship/skyboat_help_friend_popup.h"
#include "menus/rift/rift_odds.h"
#include "menus/social/visiting.h"
#include "menus/travel/satellite_help_menu_script.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/entities.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "ui/core/input_lock.h"

namespace quav {
namespace {

constexpr std::int32_t riftMonster = 200;

// The home island of a player who has come as far as the rift and the airship.
class RiftAndAirshipTest : public IslandFixture {
 public:
  RiftAndAirshipTest() {
    player().info.level = 16;
    for (const std::int32_t currency : {CoinsID(), DiamondsID()})
      player().addItem(PlayerState::InventoryType::Default, currency, 5000);
  }

  // Everything anew, as the player has it now.
  void showIsland() {
    grid().GridEntitiesLoaded = false;
    GameStateManager::Instance().SyncPlayerState();
    for (int i = 0; i < 400 && !grid().GridEntitiesLoaded; ++i) engine.frame(frame);
  }
  // Wherever there is room.
  static void build(const EntityStatic& kind) {
    for (int cell = 0; cell < 18 * 18; ++cell) {
      const auto purchase =
          game().command<GameEntityBuy>(kind.getDatabaseID(), coreIslandId(), 0, cell % 18, cell / 18, false);
      if (game().tryCommand(purchase) == ValidationCode::SUCCESS) return;
    }
    FAIL() << "there is no room for " << kind.entityName;
  }
  void select(const EntityStatic& kind) { grid().AttemptSelectEntity(&first(kind.getDatabaseID())); }
};

TEST(RiftOddsTest, NobodyAddsMoreThanItTakes) {
  EXPECT_EQ(itemsToCertainty(250'000'000, 100'000'000), 8);
  EXPECT_EQ(itemsToCertainty(200'000'000, 100'000'000), 8);
  EXPECT_EQ(itemsToCertainty(200'000'000, 0), 1);
  EXPECT_EQ(itemsToCertainty(certainty, 0), 0);
  EXPECT_EQ(itemsWithinCertainty(250'000'000, 100'000'000), 7);
  EXPECT_EQ(itemsWithinCertainty(250'000'000, 0), 0);
  EXPECT_EQ(raisedChance(250'000'000, 30, 100'000'000), certainty);
  EXPECT_EQ(percentOf(129'999'999), 12);
}

TEST_F(RiftAndAirshipTest, AMonsterChangesItsColourInTheRift) {
  // Without a server it is open every day, for one kind after the other.
  std::set<std::string> open;
  for (int day = 0; day < 3; ++day) {
    const ServerTime noon(day * millisPerDay + millisPerDay / 2);
    const auto rifts =
        fromJson<std::vector<Schedules::Rift>>(makeRiftSchedules(noon).scheduleInstances.getJsonArray("rs"));
    const auto isOpen = [&](const auto& rift) { return rift->isActiveAt(noon); };
    EXPECT_EQ(std::ranges::count_if(rifts, isOpen), 1);
    open.insert(std::ranges::find_if(rifts, isOpen)->get()->id);
    // Who jumps in without a connection does so through an opening that is still known when it is back.
    for (const std::string& id : open) EXPECT_TRUE(contains(rifts, id, &ScheduleInstance::id)) << id;
  }

  build(*tuning().rift.Object());
  getPlayerMonsters(player(), coreIslandId()).at(0)->name = "Pip";
  openRift(riftMonster);
  showIsland();
  const EntityStatic& rift = *tuning().rift.Object();

  // Who comes home is led to it, but not who comes for something else.
  const auto isLedToIt = [this] {
    const CameraScroller& camera = *CameraScroller::main(engine.scene());
    const Vec3 before = camera.view().ground;
    GameStateManager::Instance().IslandLoadComplete();
    return camera.view().ground != before;
  };
  select(*tuning().breedingGround.Object());
  EXPECT_FALSE(isLedToIt());
  grid().DeselectEntity();
  run(1);
  EXPECT_TRUE(isLedToIt());

  const std::int32_t level = std::exchange(player().info.level, rift.level - 1);
  select(rift);
  play(R"(
expect "menu_popup_notification/Text" "From level *"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  player().info.level = level;
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1.5)");
  shoot("rift");
  play(R"(
click "Open soon button"
wait "menu_popup_rift_open_soon/Monster grid"
wait 0.5)");
  shoot("rift_soon");
  play(R"(
click "menu_popup_rift_open_soon/OK"
wait no "menu_popup_rift_open_soon")");
  const std::string button = placeOf(*find("Open soon button"));
  grid().DeselectEntity();
  play("click " + button + "\nwait 1\nexpect no \"menu_popup_rift_open_soon\"");
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1.5
expect disabled "Begin"
click "PIPFROND-Pip/Monster species"
wait 1
expect enabled "Begin")");
  grid().DeselectEntity();
  select(rift);
  play(R"(
wait "menu_chromatic_rift"
wait 1.5
expect disabled "Begin"
drag "PIPFROND-Pip/Picture" to "Rift slot"
wait 2)");
  shoot("rift_odds");
  play(R"(
click "Selected crystal"
expect "menu_popup_notification/Text"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "Selected fragment")");
  EXPECT_LT(find("Fragment part")->transform().scale().x, 1) << "it grows as it comes";
  run(1);
  EXPECT_EQ(find("Fragment part")->transform().scale().x, 1);
  shoot("rift_fragments");
  play(R"(
click "Fragment inventory/inventory_entry_ruby shard"
expect "menu_popup_fragment_selection"
wait 0.5
click "Plus button"
click "Plus button"
wait 0.5)");
  shoot("rift_picker");
  play(R"(
click "menu_popup_fragment_selection/Confirm"
wait 2)");
  shoot("rift_chosen");
  play(R"(
click "Begin"
expect "menu_popup_buy_materials"
wait 0.5)");
  shoot("rift_missing");
  play(R"(
click "menu_popup_buy_materials/Yes"
wait no "menu_chromatic_rift"
wait 2)");
  shoot("rift_working");
  select(rift);
  play("wait 1.5");
  shoot("rift_explorer");
  EXPECT_FALSE(hasNews(rift.getDatabaseID()));
  play("pass 10m\nwait 2");
  shoot("rift_done");
  EXPECT_TRUE(hasNews(rift.getDatabaseID()));
  PlayerOptions& options = game().local->playerOptions;
  options.SetPref("RIFT_COMPLETE", false);
  EXPECT_FALSE(hasNews(rift.getDatabaseID())) << "the player doesn't want to see it";
  options.SetPref("RIFT_COMPLETE", true);
  select(rift);
  play("wait 3.6");
  shoot("rift_reveal");
  // A full sync in the middle of it leaves the monster in the rift, and the player free.
  showIsland();
  play(R"(
click "Next button"
wait no "Next button")");
  EXPECT_FALSE(InputLock::isHeld());
  EXPECT_FALSE(grid().MovingEntity);
  select(rift);
  play("wait 3.6");
  play(R"(
click "Next button"
wait "ContextButton_Confirm"
wait 1.5)");
  shoot("rift_place");
  play(R"(
click "ContextButton_Confirm"
wait "menu_popup_rift_rewards"
wait 0.5)");
  shoot("rift_rewards");
  play(R"(
click "menu_popup_rift_rewards/Collect"
wait no "menu_popup_rift_rewards")");
  EXPECT_EQ(timesDone("rift_explore_prep"), 1);
  EXPECT_EQ(timesDone("rift_explore_collect"), 1);
  const MonsterPtr back = getPlayerMonsters(player(), coreIslandId()).back();
  EXPECT_EQ(back->name, "Pip");

  // Only an opening that takes its new colour, too, lets it in again.
  const auto expectPip = [&](const char* howMany) {
    select(rift);
    play("wait \"menu_chromatic_rift\"\nwait 1.5\nexpect " + std::string(howMany) + " \"" +
         back->getMonsterStatic()->entityName + "-Pip\"");
    grid().DeselectEntity();
    play("wait no \"menu_chromatic_rift\"");
  };
  expectPip("no");
  for (const auto& [kind, opening] : *Schedules::Instance()->GetActiveSchedules(coreIslandId()))
    opening->monsters.push_back(back->staticData.Id());
  expectPip("1");

  // All its colours together count as one more kind of the island.
  SatelliteHelpMenuScript::showMonsters(coreIslandId());
  play(R"(
expect 1 "menu_satellite_help/PIPFROND_RED"
expect no "menu_satellite_help/PIPFROND_BLUE"
click "menu_satellite_help/Close"
wait no "menu_satellite_help")");

  // The picture of a colour that is new here may take a while, and only what is active goes on loading.
  constexpr std::int32_t bombu = 201, jadeBombu = 222;
  const auto* reveal = MonsterTransformAnimation::play(*engine.assets().find<Template>("menus/rift_reveal"),
                                                       requireDefinition<MonsterStatic>(bombu),
                                                       requireDefinition<MonsterStatic>(jadeBombu));
  run(1);
  EXPECT_TRUE(reveal->object().find("Transformed")->isActive());
  run(2.6);
  shoot("rift_new_colour");
}

TEST_F(RiftAndAirshipTest, TheMapShowsTheWayToARiftElsewhere) {
  constexpr std::int32_t hushAtoll = 2;
  build(*tuning().rift.Object());  // which nobody sees before it opens here
  Schedules& schedules = *Schedules::Instance();
  for (const auto find : {&Schedules::GetActiveSchedules, &Schedules::GetOpenSoonSchedules}) {
    while (const auto* here = (schedules.*find)(coreIslandId())) {
      for (const auto& [monster, rift] : *here) rift->islands = {hushAtoll};
      schedules.ReloadRiftScheduleCaches();
    }
  }
  showIsland();
  play(R"(
click "Left menu bar/rift"
wait "menu_map")");
}

// A part of the airship's order: so many of an item.
QuestPtr partOf(QuestStatic& order, std::int32_t id, std::int32_t item, int count) {
  const auto part = QuestStatic::Create();
  part->databaseId = id;
  part->goals.goalType = QuestGoal::GoalType::BooleanAND;
  part->goals.goals.emplace_back(QuestEventName::BOAT_FEED, QuestGoal::OperatorType::OpEqual, item,
                                 QuestGoal::Counter{QuestGoal::CounterType::Count, count});
  part->rewards.push_back(std::make_shared<InventoryEntity>(CoinsID(), 30));
  order.goals.goals.emplace_back(QuestEventName::ORDER_PART, QuestGoal::OperatorType::OpEqual, id,
                                 QuestGoal::Counter{});
  return Quest::Create(std::shared_ptr<const QuestStatic>(part));
}

TEST_F(RiftAndAirshipTest, TheAirshipIsPackedAndPays) {
  constexpr std::int32_t mango = 50, coconut = 51, seaweed = 55;
  showIsland();
  run(2);  // until the airship is at its dock
  const EntityStatic& boat = *tuning().boat.Object();
  const auto airship = std::dynamic_pointer_cast<Structure>(first(boat.getDatabaseID()).InstanceItem());
  game().getQuestManager().removeBoatOrder(player(), *airship);
  const auto sevenPearls = [] {
    auto order = QuestStatic::Create();
    order->databaseId = -10;
    order->goals.goalType = QuestGoal::GoalType::CompleteAll;
    order->rewards.push_back(std::make_shared<InventoryEntity>(DiamondsID(), 7));
    return order;
  };
  const auto order = sevenPearls();
  const QuestPtr fruit = partOf(*order, -11, mango, 2), nuts = partOf(*order, -12, coconut, 1),
                 weed = partOf(*order, -13, seaweed, 4);
  registerDynamicQuests(player(),
                        {{-11, fruit},
                         {-12, nuts},
                         {-13, weed},
                         {airship->instanceId, Quest::Create(std::shared_ptr<const QuestStatic>(order))}});
  select(boat);
  play(R"(
expect "Order status label" "0 of 3"
expect "MANGO/Order requirements" "3/2"
drag "MANGO/Item sprite" to "Chest"
expect "Order status label" "1 of 3"
expect "MANGO/Order requirements" "Packed!"
click "COCONUT/Request help button"
click "menu_popup_confirmation/Yes"
expect "COCONUT/Help requested"
wait 1)");
  EXPECT_EQ(find("menu_airship")->find("Full order/Chest")->require<Animator>().stateName(), "Coming");
  shoot("airship");
  EXPECT_EQ(count(mango), 1);

  // A friend has brought the coconut.
  play("click \"menu_airship/Close\"\nwait no \"menu_airship\"");
  player().market->boatAssists[-12] = {"Ada", -12, {}};
  grid().DeselectEntity();
  select(boat);
  play(R"(
expect "COCONUT/Order requirements" "Packed by Ada"
expect "Order status label" "2 of 3"
drag "SEAWEED/Item sprite" to "Chest"
click "menu_popup_buy_materials/No"
expect "Order status label" "2 of 3")");
  const std::int64_t pearls = count(DiamondsID());
  player().inventory.internalSetItem({DiamondsID(), 0});
  play(R"(
drag "SEAWEED/Item sprite" to "Chest"
wait "menu_popup_buy_materials"
wait 0.5)");
  shoot("airship_missing");
  play(R"(
click "menu_popup_buy_materials/Yes"
wait 1
expect "menu_popup_buy_materials/Text" "*costs more*"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");
  player().inventory.internalSetItem({DiamondsID(), pearls});
  play(R"(
drag "SEAWEED/Item sprite" to "Chest"
click "menu_popup_buy_materials/Yes"
wait "menu_airship_collectreward"
wait 0.6)");
  shoot("airship_packed");
  const std::int64_t diamonds = count(DiamondsID());
  play(R"(
click "menu_airship_collectreward/Chest"
wait no "menu_airship_collectreward")");
  EXPECT_EQ(count(DiamondsID()), diamonds + 7);
  run(2.5);
  shoot("airship_leaves");
  select(boat);
  play("expect \"Arrival timer\"\nwait 1");
  shoot("airship_awaited");

  // The next one is packed as well, and leaves before its chest is opened.
  game().getQuestManager().boatOrderIsReady(player(), *airship, game().getTime());
  const QuestPtr packed = Quest::Create(std::shared_ptr<const QuestStatic>(sevenPearls()));
  packed->recursivelyComplete();
  registerDynamicQuests(player(), {{airship->instanceId, packed}});
  grid().DeselectEntity();
  run(1);
  select(boat);
  play(R"(
wait "menu_airship_collectreward"
pass 18h
wait no "menu_airship_collectreward")");
  EXPECT_EQ(count(DiamondsID()), diamonds + 14);
}

TEST_F(RiftAndAirshipTest, NobodySeesTheAirshipBeforeItsLevel) {
  showIsland();
  run(7);  // until it is there
  const EntityStatic& boat = *tuning().boat.Object();
  const auto phase = [&] { return first(boat.getDatabaseID()).object().get<Animator>()->stateName(); };
  EXPECT_EQ(phase(), "Docked");
  player().info.level = boat.level - 1;
  GameStateManager::Instance().LoadIsland(coreIslandId(), true);
  run(3);  // less than it takes to fly away
  EXPECT_EQ(phase(), "Away");
}

TEST_F(RiftAndAirshipTest, AFriendBringsWhatThePlayerHasAskedFor) {
  for (const EntityStatic* item : game().getStaticData()->itemsOfType(EntityType::GENERIC)) {
    if (item->includeInOrders)
      player().addItem(PlayerState::InventoryType::Default, item->getDatabaseID(), 9);
  }
  showIsland();
  run(2);  // until the airship has its order
  const EntityStatic& boat = *tuning().boat.Object();
  select(boat);
  play(R"(
click "Request help button[1]"
click "menu_popup_confirmation/Yes"
expect "Help requested" "Friends have been asked"
wait 0.5)");
  shoot("airship_asked");
  // One of the neighbours comes by.
  play("click \"menu_airship/Close\"\nwait no \"menu_airship\"\npass 2h\nwait 1");
  grid().DeselectEntity();
  select(boat);
  play("expect \"Order requirements[1]\" \"Packed by *\"\nwait 0.5");
  shoot("airship_helped");

  ASSERT_TRUE(visitPlayer("neighbour-bramble", coreIslandId(), "Old Bramble"));
  for (int i = 0; i < 400 && !game().isVisiting(); ++i) engine.frame(frame);
  run(1);
  for (int i = 0; i < 400 && !grid().GridEntitiesLoaded; ++i) engine.frame(frame);
  select(boat);
  play(R"(
expect "Help requested[1]" "Can you help?"
wait 0.5)");
  shoot("airship_friend");
  // The way home is there again, even when the menu goes while a finger holds something.
  play("at 0.1 press " + placeOf(*find("Item sprite")) + R"(
at 0.3 move 640 300
at 0.5 key back
at 1 release
wait no "menu_airship"
wait 1
expect "ContextButton_Home")");
  select(boat);
  play("expect \"Help requested[1]\" \"Can you help?\"\nwait 0.5");
  play(R"(
drag "Item sprite[1]" to "Chest"
expect "menu_airship_friend_help_popup/Description" "Sending items to*"
wait 0.2)");
  shoot("airship_sending");
  play(R"(
wait no "menu_airship_friend_help_popup"
expect "Order requirements[1]" "Packed by *")");
  EXPECT_EQ(timesDone("order_help_friend"), 1);
  // The popup has no button, and would stay if the server sends all anew just then.
  run(1);
  ASSERT_TRUE(SkyboatHelpFriendPopup::open(find("menu_airship")->require<MenuScript>(), "", {CoinsID(), 1}));
  run(0.5);
  sync();
  play("expect no \"menu_airship_friend_help_popup\"");
  EXPECT_EQ(count(tuning().airshipAssistTicket.Id()), 1);

  // Who has not come that far has an empty dock, where nobody reads a wish list.
  ASSERT_TRUE(visitPlayer("neighbour-tinka", coreIslandId(), "Tinka"));
  const auto isThere = [&] { return game().isVisiting() && game().uiPlayer->info.level < boat.level; };
  for (int i = 0; i < 400 && !isThere(); ++i) engine.frame(frame);
  run(1);
  for (int i = 0; i < 400 && !grid().GridEntitiesLoaded; ++i) engine.frame(frame);
  select(boat);
  play("wait 0.5\nexpect no \"menu_airship\"");
}

TEST_F(RiftAndAirshipTest, WhatFriendsHaveBroughtIsPackedBeforeTheAirshipLeaves) {
  for (const EntityStatic* item : game().getStaticData()->itemsOfType(EntityType::GENERIC)) {
    if (item->includeInOrders)
      player().addItem(PlayerState::InventoryType::Default, item->getDatabaseID(), 9);
  }
  showIsland();
  run(2);  // until the airship has its order
  const QuestPtr order = getOrder(player(), first(tuning().boat.Id()).InstanceId());
  ASSERT_TRUE(order);
  for (const QuestGoal& goal : order->data->goals.goals) {
    const auto part = static_cast<std::int32_t>(goal.value);
    if (game().tryCommand(game().command<GameOrderRequestHelp>(part)) != ValidationCode::SUCCESS)
      ASSERT_EQ(game().tryCommand(game().command<GameOrderComplete>(part)), ValidationCode::SUCCESS);
  }
  std::int64_t coins = count(CoinsID());
  for (const InventoryEntityPtr& reward : order->data->rewards) coins += isCoins(*reward) ? reward->count : 0;
  play("pass 19h\nwait 5");  // nobody has opened it meanwhile
  EXPECT_EQ(count(CoinsID()), coins);
}

}  // namespace
}  // namespace quav
