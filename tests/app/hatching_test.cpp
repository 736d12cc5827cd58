#include "app/game_fixture.h"
#include "engine/graphics/camera.h"
#include "engine/platform/platform.h"
#include "engine/platform/service_desk.h"
#include "engine/ui/panel.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_monster.h"
#include "island/grid/draggable_to_grid.h"
#include "island/structures/item_result_slot.h"
#include "island/structures/ui_hatchery.h"
#include "island/structures/ui_hotel.h"
#include "media/midi/midi_track_instance.h"
#include "menus/goals/way_to_goal.h"
#include "menus/hotel/hotel_entry_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "ui/entries/info_popup.h"

namespace quav {
namespace {

class HatchingTest : public IslandFixture {
 public:
  HatchingTest() {
    for (const MonsterPtr& monster : monsters()) monster->setLevel(2);
    monsters().at(0)->name = "Pip";
    monsters().at(1)->name = "Bo";
  }
  static std::vector<MonsterPtr> monsters() { return getPlayerMonsters(player(), coreIslandId()); }
  // Just above the ground, where each of them has something to touch.
  Vec2 onScreen(std::int32_t entry) {
    const Vec3 point = first(entry).object().transform().worldPosition() + Vec3(0, 0.3f, 0);
    return Vec2(Camera::main(engine.scene())->worldToScreen(point));
  }
  void tap(std::int32_t entry) {
    const Vec2 point = onScreen(entry);
    play(fmt::format("click {} {}", point.x, point.y));
  }
  static constexpr std::int32_t castle = 300, breedingGround = 301, hatchery = 302, hotel = 303;
};

TEST_F(HatchingTest, TwoMonstersBreedAndTheirChildJoinsTheSong) {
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
wait 1.5)");
  shoot("breeding_nest");
  // There is no menu now, but the camera comes all the same.
  grid().DeselectEntity();
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  camera.FocusOn(first(castle).object(), Vec2(0), camera.maxZoom, 1);
  run(2);
  tap(breedingGround);
  run(2);
  EXPECT_LT(glm::distance(onScreen(breedingGround), Vec2(640, 360)), 100);
  shoot("breeding_near");
  play(R"(
pass 1d
wait 1.5)");
  shoot("breeding_done");
  EXPECT_TRUE(hasNews(breedingGround));
  // Eggs that the catalogue has lost make room.
  constexpr std::int32_t lost = 9999;
  auto& nursery = std::const_pointer_cast<Structure>(findStructure(player(), first(hatchery).InstanceId()))
                      ->craftingQueue;
  while (nursery.internalQueueCount() < nursery.slotCount) nursery.addQueue(lost, 0, game().getTime());
  run(1.5);
  EXPECT_FALSE(hasNews(hatchery));
  tap(breedingGround);
  run(1.5);
  tap(hatchery);
  play(R"(
wait "menu_hatchery"
wait 1)");
  shoot("hatchery");
  // An egg that isn't ready can be hurried.
  play(R"(
click "Egg"
wait "menu_popup_speedup"
click "menu_popup_speedup/Close"
wait no "menu_popup_speedup"
pass 2d
expect "menu_hatchery/Remaining time label" "Ready!"
click "Egg"
wait "menu_hatch_monster"
expect no "Place button"
wait "Place button"
wait 0.5)");
  shoot("hatch_monster");
  play(R"(
click "Share button"
click "Place button"
wait no "menu_hatch_monster"
wait 1)");
  shoot("hatch_placing");
  for (const auto& slot : dynamic_cast<UIHatchery&>(first(hatchery)).resultSlots())
    EXPECT_FALSE(slot->Entity() && slot->object().isActive()) << "its egg is empty";
  EXPECT_EQ(engine.platform().desk().requests().back(), "links.open mailto:");
  play(R"(
click "ContextButton_Confirm"
wait 2)");
  shoot("hatch_placed");
  ASSERT_EQ(monsters().size(), 3u);
  EXPECT_EQ(nursery.internalQueueCount(), nursery.slotCount - 1);
  auto* child = dynamic_cast<UIMonster*>(grid().view(monsters().back()->instanceId));
  ASSERT_TRUE(child);
  const auto* part = child->object().getInChildren<MidiTrackInstance>();
  EXPECT_TRUE(part && part->audiotrack() && !part->IsMuted());
}

// Whoever finds no bed can be sold, or waits until the castle has one.
TEST_F(HatchingTest, AMonsterWithoutABedIsSoldOrWaits) {
  auto& view = dynamic_cast<UIHatchery&>(first(hatchery));
  auto& queue = std::const_pointer_cast<Structure>(findStructure(player(), view.InstanceId()))->craftingQueue;
  ServerTime longAgo = game().getTime();
  longAgo.addTime(-1'000'000);
  queue.slotCount = 4;
  for (int i = 0; i < 3; ++i)
    queue.addQueue(findMonsterRecipe(201 + i)->getDatabaseID(), 10, i == 0 ? game().getTime() : longAgo);
  const_cast<XPTable&>(*tuning().castleBeds.Object()).overrideValues[1] = 2000;

  std::vector<std::int32_t> ready;
  const Tracked listener;
  view.OnCraftingComplete.subscribe(
      &listener, [&](UIStructure&, const EntityStatic& egg) { ready.push_back(egg.getDatabaseID()); });
  bool glows = false;
  for (int i = 0; i < 15; ++i) {
    run(0.1);
    for (const auto& slot : view.resultSlots())
      glows |= slot->object().child("Effect")->require<SpriteRenderer>().enabled();
  }
  EXPECT_FALSE(glows) << "eggs lie there as they are";
  engine.passTime(10'000);
  run(1.5);
  EXPECT_EQ(ready, (std::vector{203, 201})) << "each egg has its own time";

  tap(hatchery);
  play(R"(
wait "menu_hatchery"
wait 1)");
  EXPECT_EQ(view.SelectedContext(), view.activeContext) << "until the eggs are gone";
  shoot("hatchery_full");
  // Who leaves before the song is over may still tap.
  play(R"(
click "Egg[2]"
wait "menu_hatch_monster")");
  UIManager::Instance()->PopAll();
  const std::string tapAndWait = "click 60 300\nwait no \"menu_hatch_monster\" for 0.6";
  EXPECT_EQ(Play(engine, tapAndWait, "hatching").finish(1 / 60.0), "");
  tap(hatchery);
  play(R"(
wait "menu_hatchery"
wait 1)");
  play(R"(
click "Egg[2]"
wait "menu_hatch_monster"
wait 0.2
click 60 300
click "Place button"
wait "menu_insufficient_beds"
wait 0.5)");
  shoot("insufficient_beds");
  play(R"(
click "menu_insufficient_beds/Castle"
wait no "menu_insufficient_beds"
wait 1.5)");
  EXPECT_EQ(grid().SelectedEntity.get(), &first(castle));
  EXPECT_TRUE(hasNews(hatchery)) << "who waits for a bed";
  // Which looks grander then.
  first(castle).InstanceItem()->setLevel(10);
  run(1.5);
  EXPECT_EQ(first(castle).GetAnimRenderer()->AnimData()->path(), "structures/castle_gold/idle");
  shoot("castle_gold");
  EXPECT_EQ(queue.internalQueueCount(), 3);

  // While it grows the same message says so, and then that it waits for a tap.
  auto grown = std::const_pointer_cast<Structure>(findStructure(player(), first(castle).InstanceId()));
  grown->setLevel(1);
  grown->craftingQueue.addQueue(findUpgradeRecipe(*grown)->databaseId, 60, game().getTime());
  const auto askForABed = [&](std::string_view answer) {
    grid().AttemptSelectEntity(&view);
    play(fmt::format(R"(
click "Egg[2]"
wait "menu_hatch_monster"
wait 0.2
click 60 300
click "Place button"
wait "menu_insufficient_beds"
expect "menu_insufficient_beds/Text" "{}"
wait 0.5)",
                     answer));
  };
  askForABed("*is growing*");
  play(R"(
click "menu_insufficient_beds/Later"
wait no "menu_insufficient_beds"
pass 2m
wait 1)");
  askForABed("*has grown*");
  shoot("beds_wait");
  play(R"(
click "menu_insufficient_beds/Castle"
wait no "menu_insufficient_beds"
wait 1)");
  EXPECT_EQ(grown->getLevel(), 2);

  const std::int64_t coins = count(CoinsID());
  grid().AttemptSelectEntity(&view);
  play(R"(
click "Egg[2]"
wait "menu_hatch_monster"
wait 0.2
click 60 300
click "Sell button"
click "menu_popup_confirmation/No"
wait no "menu_popup_confirmation"
click "Sell button"
click "menu_popup_confirmation/Yes"
wait no "menu_hatch_monster")");
  EXPECT_GT(count(CoinsID()), coins);
  EXPECT_EQ(queue.internalQueueCount(), 2);
  EXPECT_EQ(monsters().size(), 2u);

  // Whoever comes back never sees the castle as it was once, nor a nursery without eggs.
  grown->setLevel(10);
  run(1.5);
  const std::int32_t nursery = view.InstanceId();
  game().setPlayer(player().deepCopy());
  GameStateManager::Instance().SyncPlayerState();
  std::set<std::string> looks;
  for (int frame = 0; frame < 100; ++frame) {
    run(0.02);
    for (const std::int32_t id : {grown->instanceId, nursery}) {
      const UIGameEntity* shown = grid().view(id);
      const auto drawn = shown ? shown->GetAnimRenderer()->AnimData() : nullptr;
      if (drawn) looks.insert(drawn->path());
    }
  }
  EXPECT_EQ(looks, (std::set<std::string>{"structures/castle_gold/idle", "structures/hatchery/done"}));
}

// The hotel takes in whom the player chooses, as long as there are beds, and gives them back.
TEST_F(HatchingTest, MonstersSleepInTheHotelUntilTheyAreNeeded) {
  // A castle that can grow no further sends people there, or to where it is sold.
  first(castle).InstanceItem()->setLevel(requireDefinition<StructureStatic>(castle).maxLevel);
  EXPECT_TRUE(grid().explainsRefusal(ValidationCode::INSUFFICIENT_BEDS));
  play(R"(
click "menu_popup_inn/Show way"
wait "menu_blade/HOTEL")");
  UIManager::Instance()->PopAll();

  const auto item = std::make_shared<Structure>(hotel, 9000, 1);
  item->internalSetPosition(coreIslandId(), 0, 0, 6, false);
  player().addInstanceItem(item);
  player().info.level = 21;  // from which on there are hotels
  grid().SyncGridToData();
  run(8);  // the camera leads to all that has opened
  const_cast<XPTable&>(*tuning().getHotelBeds(coreIslandId())).overrideValues[1] = 1000;

  EXPECT_TRUE(grid().explainsRefusal(ValidationCode::INSUFFICIENT_BEDS));
  play(R"(
click "menu_popup_inn/Show way"
wait "menu_hotel_storing"
wait 1
click "ContextButton_Hotel_CancelStoring"
wait "menu_hotel")");
  grid().DeselectEntity();

  constexpr std::int32_t secondLevel = 1600;
  item->internalQueueRecipe(requireDefinition<RecipeStatic>(secondLevel), game().getTime(), 1.0);
  tap(hotel);
  play(R"(
expect "menu_hotel/Empty hotel label" "Nobody*"
wait 1)");
  EXPECT_EQ(first(hotel).progressBar()->require<Panel>().alpha(), 1) << "its own menu leaves it to be seen";
  shoot("hotel_growing");
  item->craftingQueue.internalClearQueue();
  run(1);
  shoot("hotel_empty");
  play(R"(
click "ContextButton_Hotel_BeginStoring"
wait "menu_hotel_storing"
wait 1
click "PIPFROND/Backing"
wait 0.5)");
  shoot("hotel_storing");
  play(R"(
expect enabled "ContextButton_Hotel_ConfirmStoring"
click "BOMBU"
wait 0.5
expect disabled "ContextButton_Hotel_ConfirmStoring"
expect "menu_hotel_storing/Capacity label" "2 / 1")");
  shoot("hotel_overfull");
  play(R"(
click "BOMBU"
wait 0.5
click "ContextButton_Hotel_ConfirmStoring"
wait "menu_hotel"
wait 1
expect "menu_hotel/Capacity label" "Beds: 1 / 1"
expect no "PIPFROND")");
  shoot("hotel");
  EXPECT_EQ(player().getStorageMonsters(coreIslandId()).size(), 1u);

  // Now it is full.
  EXPECT_TRUE(grid().explainsRefusal(ValidationCode::INSUFFICIENT_BEDS));
  play(R"(
expect "menu_popup_inn/Text" "*none at the inn*"
wait 0.5)");
  shoot("hotel_full");
  play(R"(
click "menu_popup_inn/Show way"
wait 1
expect "menu_hotel")");
  constexpr std::int32_t bombu = 201;
  grid().StoreGameEntityOnce(first(bombu));
  play(R"(
expect "menu_popup_notification/Text" "There are too few free beds at the inn."
click "menu_popup_notification/OK")");

  // Goals about who sleeps lead there, and not to the shop, which has others of that kind.
  constexpr std::int32_t pipfrond = 200, growSuvi = 12, hopToHushAtoll = 9, hopRing = 353;
  auto& grow = const_cast<QuestStatic&>(*game().getStaticData()->quest(growSuvi));
  grow.goals.goals[0].goals[0].value = pipfrond;
  const auto hop = Quest::Create(*game().getStaticData()->quest(hopToHushAtoll));
  hop->log->get(0).result = true;
  const auto ring = put(hopRing, coreIslandId());
  for (const auto& goal : {Quest::Create(grow), hop}) {
    grid().DeselectEntity();
    run(1);
    const auto go = wayTo(*goal);
    ASSERT_TRUE(go);
    go();
    play("expect \"menu_hotel/PIPFROND-Pip\"");
  }
  player().destroyInstanceItem(ring);

  // Nobody comes out of a hotel that the server's state has just replaced, while its menu leaves.
  const DraggableToGrid& guest = *engine.scene().first<HotelEntryScript>()->draggableToGrid;
  EXPECT_TRUE(guest.ElementClicked.hasListeners());
  grid().SyncGridToData();
  run(0.1);
  EXPECT_FALSE(guest.ElementClicked.hasListeners());
  run(2);
  tap(hotel);
  play(R"(
wait "menu_hotel"
wait 1)");

  // Tapped or pulled out, and given up, it is still there.
  play(R"(
click "PIPFROND-Pip/Picture"
wait "ContextButton_Cancel"
wait 1
click "ContextButton_Cancel"
wait "menu_hotel"
wait 1)");
  for (const char* answer : {"Cancel", "Confirm"}) {
    play(R"(
drag "PIPFROND-Pip/Picture" to 800 300
drag "PIPFROND" to 560 300
wait 0.5)");
    shoot("hotel_leaving");
    play(fmt::format(R"(
click "ContextButton_{}"
wait "menu_hotel"
wait 1)",
                     answer));
  }
  EXPECT_EQ(player().getStorageMonsters(coreIslandId()).size(), 0u);
  play(R"(
expect "PIPFROND"
click "ContextButton_Hotel_BeginStoring"
wait "menu_hotel_storing")");

  // The server's state replaces the hotel in the middle of it.
  grid().SyncGridToData();
  run(2);
  EXPECT_FALSE(grid().ObjectSelectionForwarding.hasListeners());
  play(R"(
expect no "menu_hotel_storing"
expect "Coins"
click "PIPFROND"
expect "ContextButton_Mute")");
}

using InfoPopupTest = MenuFixture;

TEST_F(InfoPopupTest, TellsWhatItsTemplateHasAPlaceFor) {
  const auto show = [this](const char* source, std::int32_t entry, float y) -> SceneObject& {
    SceneObject& popup = engine.assets().find<Template>(source)->copy(engine.scene(), &ui->object());
    popup.transform().setPosition({0, y, 0});
    popup.require<InfoPopup>().DisplayEntity(*findDefinition<EntityStatic>(entry));
    return popup;
  };
  constexpr std::int32_t mango = 50, bombu = 201, palm = 400;
  const SceneObject& monster = show("ui/info_popup_monster", bombu, 190);
  const SceneObject& decoration = show("ui/info_popup_purchasable", palm, 0);
  const SceneObject& food = show("ui/info_popup_ingredient", mango, -190);
  run(0.5);
  shoot("info_popups");
  EXPECT_EQ(textOf(*monster.find("Entity name")), "Bombu");
  EXPECT_EQ(textOf(*monster.find("Beds label")), "Beds: 1");
  EXPECT_TRUE(monster.find("Currency amount")->isActive());
  EXPECT_EQ(textOf(*decoration.find("Currency amount")), "15");
  EXPECT_NE(textOf(*food.find("Entity description")), "");
}

}  // namespace
}  // namespace quav
