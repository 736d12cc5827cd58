#include "app/game_fixture.h"
#include "commands/orders/ordering.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/tween/attached_tween.h"
#include "island/entities/ui_monster.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/contextbar_functions.h"
#include "menus/goals/way_to_goal.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

class MenusOnIslandTest : public IslandFixture {
 public:
  MenusOnIslandTest() { player().info.tutorialComplete = true; }

  static std::string topMenu() {
    const SceneObject* menu = UIManager::Instance()->TopMenu();
    return menu ? menu->name() : "none";
  }

  static constexpr std::int32_t castle = 300, coconut = 51, hushAtoll = 2;
};

TEST_F(MenusOnIslandTest, NoMenuOutlivesWhatItIsAbout) {
  player().inventory.internalSetItem({coconut, 30});
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
click "ContextButton_Switch_Feed"
wait 0.5
drag "inventory_entry_bonk coconut/Item sprite" to "PIPFROND"
wait "menu_popup_feed")");
  sync();
  EXPECT_EQ(topMenu(), "none");

  play(R"(
click "PIPFROND"
wait "menu_monster_order")");
  runContextAction("DisplaySellConfirmation");
  EXPECT_EQ(topMenu(), "menu_popup_confirmation");
  sync();
  EXPECT_EQ(topMenu(), "none");

  // The HUD rests while the fog's notice is open.
  grid().AttemptSelectEntity(find("Fog")->get<UIGameEntity>());
  EXPECT_EQ(topMenu(), "menu_popup_notification_new");
  player().addIslandPopulated(hushAtoll, game().getTime());
  GameStateManager::Instance().LoadIsland(hushAtoll, true);
  run(4);
  EXPECT_EQ(topMenu(), "none");
  play(R"(
expect enabled "Coins/Buy"
expect "ContextButton_Map")");
}

TEST_F(MenusOnIslandTest, GoalsLeadToWhereTheyAreDone) {
  const std::map<std::string, std::string> menus{
      {"QUEST_FIRST_MANGO", "menu_constructor_farm"},
      {"QUEST_FIRST_EGG", "menu_breeding"},
      {"QUEST_WORKSHOP", "menu_blade"},  // there is none yet, and driftwood has few planks
      {"QUEST_WELL", "menu_blade"},
      {"QUEST_WISHES", "menu_monster_order"},
      {"QUEST_STALL", "menu_market_selection"},
      {"QUEST_STAR_DICE", "menu_map"},
      {"QUEST_BEHIND_FOG", "none"},
  };
  for (const auto& quest : game().getStaticData()->quests.GetList()) {
    const auto menu = menus.find(quest->Title());
    if (menu == menus.end()) continue;
    const auto begun = Quest::Create(*quest);
    if (menu->second == "menu_blade") begun->log->get(0).result = true;
    if (const auto go = wayTo(*begun)) go();
    run(0.5);
    EXPECT_EQ(topMenu(), menu->second) << quest->Title();
    UIManager::Instance()->PopAll();
    run(1);
  }

  // What is ready there is taken out on the way.
  play(R"(
click "FARM"
drag "RECIPE_MANGO/Object sprite" to "queue_slot_0"
click "menu_constructor_farm/Close"
wait no "menu_constructor_farm"
pass 1m
wait 1)");
  const auto named = [&](const char* name) {
    return Quest::Create(**std::ranges::find(game().getStaticData()->quests.GetList(), name,
                                             [](const auto& quest) { return quest->Title(); }));
  };
  constexpr std::int32_t mango = 50;
  player().inventory.internalSetItem({mango, 10});
  player().inventory.internalSetItem({coconut, 1000});
  wayTo (*named("QUEST_GREEN_FINGERS"))();
  play(R"(expect 1 "menu_popup_no_space")");
  UIManager::Instance()->PopAll();
  run(1);
  player().inventory.internalSetItem({coconut, 1});
  wayTo (*named("QUEST_GREEN_FINGERS"))();
  EXPECT_EQ(topMenu(), "menu_constructor_farm");
  UIManager::Instance()->PopAll();
  run(1);

  // An egg is the way to nobody but who is in it.
  constexpr std::int32_t hatchPipfrond = 1240, hatchDoola = 1249;
  const auto nest =
      std::dynamic_pointer_cast<Structure>(first(tuning().hatchery->getDatabaseID()).InstanceItem());
  for (const auto& [egg, menu] : {std::pair{hatchPipfrond, "menu_breeding"}, {hatchDoola, "menu_hatchery"}}) {
    nest->craftingQueue.internalClearQueue();
    nest->internalQueueRecipe(*findDefinition<RecipeStatic>(egg), game().getTime(), 1.0);
    wayTo (*named("QUEST_DOOLA"))();
    run(0.5);
    EXPECT_EQ(topMenu(), menu);
    UIManager::Instance()->PopAll();
    run(1);
  }

  // Who can be made happy at once is, and nobody who still thinks of a wish.
  const auto monsters = getPlayerMonsters(player(), coreIslandId());
  ASSERT_GT(monsters.size(), 1u);
  for (const auto& item : game().getStaticData()->itemsOfType(EntityType::GENERIC))
    player().inventory.internalSetItem({item->databaseId, 100});
  for (const auto& happy : {monsters.front(), monsters.back()}) {
    for (const auto& monster : monsters) {
      ServerTime& start = getOrder(*monster)->timer.start;
      start = game().getTime();
      start.addSeconds(monster == happy ? -7200 : 3600);  // its coins are taken on the way
    }
    wayTo (*named("QUEST_WISHES"))();
    run(0.5);
    EXPECT_EQ(grid().SelectedEntity->InstanceId(), happy->instanceId);
    EXPECT_EQ(topMenu(), "menu_monster_order");
    UIManager::Instance()->PopAll();
    run(1);
  }

  // Who has come to a level already shows no way to it.
  monsters.front()->setLevel(tuning().maxMonsterLevel);
  wayTo (*named("QUEST_OLD_MASTERS"))();
  run(0.5);
  EXPECT_EQ(grid().SelectedEntity->InstanceId(), monsters.back()->instanceId);
  UIManager::Instance()->PopAll();
  run(1);

  // What is being cleared already is passed over.
  const auto begun = named("QUEST_CLEAR_BEACH");
  wayTo (*begun)();
  const std::int32_t first = grid().SelectedEntity->InstanceId();
  play(R"(
click "ContextButton_RemoveObstacle"
click "menu_popup_remove_obstacle/Yes"
wait no "menu_popup_remove_obstacle")");
  wayTo (*begun)();
  EXPECT_NE(grid().SelectedEntity->InstanceId(), first);

  // Nobody hops up to the stars, but the shop there has singers.
  constexpr std::int32_t starRest = 3;
  player().info.level = 12;
  wayTo (*named("QUEST_STAR_SOLO"))();
  play("wait \"menu_blade/Buy button\"");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), starRest);

  // The castle there is fully grown, and its singers have no wishes.
  constexpr std::int32_t wisplet = 202;
  put(wisplet, starRest);
  for (const char* goal : {"QUEST_TOWERS", "QUEST_WISPLET"}) {
    GameStateManager::Instance().LoadIsland(starRest, true);
    run(4);
    wayTo (*named(goal))();
    run(4);
    EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), coreIslandId()) << goal;
  }
}

// They grow by an order, and so tell of it otherwise than the castle.
TEST_F(MenusOnIslandTest, TheChestAndTheKitchenGrowForTheirGoals) {
  constexpr std::int32_t deepChest = 69, chest = 306, bigKitchen = 70, kitchen = 321;
  player().info.level = 12;
  for (const auto& item : game().getStaticData()->itemsOfType(EntityType::GENERIC))
    player().inventory.internalSetItem({item->databaseId, 100'000});
  player().inventory.internalSetItem({CoinsID(), 1'000'000});
  for (const auto& [goal, building, times] :
       {std::tuple(deepChest, chest, 3), std::tuple(bigKitchen, kitchen, 4)}) {
    const auto quest = Quest::Create(*game().getStaticData()->quest(goal));
    QuestManager::Instance().addQuest(player(), quest, false);
    const auto structure = std::dynamic_pointer_cast<Structure>(put(building, coreIslandId()));
    giveNextOrder(player(), *structure, coreIslandId());
    for (int i = 0; i < times; ++i) {
      EXPECT_FALSE(quest->IsDone()) << quest->data->Title() << " after " << i;
      game().tryCommand(game().command<GameOrderComplete>(structure->instanceId));
    }
    EXPECT_EQ(structure->getLevel(), times + 1);
    EXPECT_TRUE(quest->IsDone()) << quest->data->Title();
  }
}

TEST_F(MenusOnIslandTest, WhatCannotMoveOrGrowOrBeSoldHasNoButtonForIt) {
  constexpr std::int32_t farm = 320, friendshipStand = 312, crystals = 310;
  player().info.level = 11;
  put(friendshipStand, coreIslandId());
  sync();
  const auto offers = [&](std::int32_t entry) {
    grid().AttemptSelectEntity(&first(entry));
    run(1);
    const auto isOffered = [&](std::string_view name) {
      const SceneObject* button = UIManager::Instance()->hud->contextbar_->GetButtonObject(name);
      return button && button->activeSelf();
    };
    return std::tuple(isOffered("ContextButton_Move"), isOffered("ContextButton_Upgrade"),
                      isOffered("ContextButton_Sell"));
  };
  EXPECT_EQ(offers(castle), std::tuple(false, true, false));
  EXPECT_EQ(offers(farm), std::tuple(true, true, true));
  EXPECT_EQ(offers(friendshipStand), std::tuple(true, false, true)) << "it has one level only";
  EXPECT_FALSE(std::get<1>(offers(crystals))) << "nothing makes them grow";
}

TEST_F(MenusOnIslandTest, NoTouchAndNoKeyIsLost) {
  runContextAction("ShowInfo");  // about nothing: it closes before its first frame
  run(1);
  EXPECT_FALSE(UIManager::Instance()->hud->contextbar_->IsDisabled());

  // By the second half of a double click something else may be there already. Two taps stay two.
  for (const auto& [thing, menu] : {std::pair("ContextButton_Options", "menu_options"),
                                    {"ContextButton_Map", "menu_map"},
                                    {"ContextButton_Shop", "menu_blade"},
                                    {"goals", "menu_goals"},
                                    {"FARM", "menu_constructor_farm"},
                                    {"BOMBU", "menu_monster_order"}}) {
    clickTwice(thing, thing);
    EXPECT_EQ(topMenu(), menu);
    if (find("Close")) clickTwice("Close", "Close");
    grid().DeselectEntity();
    run(1);
    EXPECT_EQ(topMenu(), "none") << "after " << menu;
  }
  // Nor does it take back what a button has just changed.
  play("click \"BOMBU\"\nwait \"menu_monster_order\"\nwait 1");
  clickTwice("Favorite button", "Favorite button");
  EXPECT_EQ(topMenu(), "menu_monster_order");
  EXPECT_TRUE(find("Favorite elements")->require<TweenAlpha>().isForward());
  clickTwice("ContextButton_Switch_Feed", "ContextButton_Switch_Feed");
  play("expect \"ContextButton_Switch_Order\"");
  for (const bool isOn : {true, false}) {
    clickTwice("View mode button", "View mode button");
    EXPECT_EQ(UIManager::Instance()->hud->ViewModeEnabled(), isOn);
  }
  // When a goal is paid, the way to another one comes under the finger.
  constexpr std::int32_t firstMango = 1, firstEgg = 2;
  player().activeQuests.clear();
  for (const std::int32_t id : {firstMango, firstEgg}) {
    const QuestPtr goal = Quest::Create(*GameServerState::Instance().getStaticData()->quest(id));
    if (id == firstMango) goal->recursivelyComplete();
    QuestManager::Instance().addQuest(player(), goal, false);
  }
  play("click \"goals\"\nwait \"menu_goals\"\nwait 1");
  clickTwice("Collect reward button", "Collect reward button");
  EXPECT_EQ(topMenu(), "menu_goals");
  play("click \"menu_goals/Close\"\nwait no \"menu_goals\"");

  play("pass 2h\nwait 1");
  clickTwice("PIPFROND", "BOMBU");
  EXPECT_EQ(grid().TotalCollectableCoinsFromGrid(), 0);
  play("pass 2h\nwait 1");
  clickTwice("BOMBU", "BOMBU");
  EXPECT_EQ(topMenu(), "menu_monster_order") << "its coins are taken first";
  grid().DeselectEntity();
  run(1);

  play(R"(
click "CASTLE"
wait "menu_castle"
wait 0.5)");
  UIManager::Instance()->PopMenu();
  grid().AttemptSelectEntity(&first(castle));  // while it still fades
  run(1);
  EXPECT_EQ(topMenu(), "menu_castle");

  // View mode closes the menu and ends the selection, out of order.
  play(R"(
click "View mode button"
pass 2h
wait 1)");
  const auto coins = [&] {
    return grid().first<UIMonster>()->notificationIcon()->getInChildren<SpriteRenderer>();
  };
  EXPECT_TRUE(coins()->enabled());
  EXPECT_EQ(coins()->color.a, 0) << "nothing but the island";
  play(R"(
click "View mode button"
wait 1
key back
wait "menu_popup_confirmation"
key back
wait no "menu_popup_confirmation"
click "View mode button"
wait 1)");
  // Whoever follows a link wants to see more than the island.
  engine.platform().links().arrive("vyk://game/store?id=monster");
  play(R"(
wait "menu_blade"
wait 1
key back
wait no "menu_blade"
expect "Coins"
key back
wait "menu_popup_confirmation")");
}

TEST_F(MenusOnIslandTest, WhatTheMouseRestsOnTellsItsName) {
  const UIGameEntity& monster = *grid().first<UIMonster>();
  const Vec3 belly = monster.object().transform().worldPosition() + Vec3(0, 0.4f, 0);
  const Vec2 place(Camera::main(engine.scene())->worldToScreen(belly));
  const auto rest = [this](Vec2 point) {
    engine.input().happen({.kind = InputEvent::Kind::move, .position = point});
    run(0.6);
  };
  rest(place);
  shoot("name_tooltip");
  play("expect \"Name tooltip/Plate/Name\" \"*Pipfrond\"");
  rest(Vec2(5, 5));
  play("expect no \"Name tooltip/Plate\"");
}

}  // namespace
}  // namespace quav
