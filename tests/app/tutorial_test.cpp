#include "app/game_fixture.h"
#include "commands/breeding/breeding.h"
#include "engine/assets/bundle.h"
#include "engine/graphics/camera.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_monster.h"
#include "island/game_state_manager.h"
#include "island/structures/ui_structure.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_track_instance.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/entities/monster.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/quests/tutorial_set.h"
#include "tutorials/hud_tutorials.h"
#include "tutorials/tutorial_launcher_script.h"
#include "tutorials/tutorial_signs.h"
#include "tutorials/tutorial_steps.h"
#include "ui/core/tutorial_port.h"

namespace quav {
namespace {

class TutorialContentTest : public MenuFixture {};

TEST_F(TutorialContentTest, EveryStepCanBeTaught) {
  const auto bundle = engine.assets().bundle("tutorials");
  int sets = 0;
  for (const std::string& path : bundle->paths()) {
    if (!bundle->contains(path, typeOf<TutorialSet>())) continue;
    ++sets;
    const auto set = engine.assets().find<TutorialSet>(path);
    ASSERT_TRUE(set) << path;
    EXPECT_NE(set->steps.back().quest, 0) << path << " would never be done";
    for (const TutorialStatic& step : set->steps) {
      SCOPED_TRACE(path + ", " + step.name);
      EXPECT_TRUE(makeTutorialStep(step.step));
      EXPECT_TRUE(step.quest == 0 || game().getStaticData()->quest(step.quest));
      for (const EntityStaticDbRef& entity : step.entities) EXPECT_TRUE(entity.Object()) << entity.Id();
      for (const std::string& text : {step.banner, step.popup})
        EXPECT_TRUE(text.empty() || VykLocalization::getString(text) != text) << text;
    }
  }
  EXPECT_GT(sets, 0);
}

// Whoever comes back goes on where they were, with the steps that lead there.
TEST_F(TutorialContentTest, WhatIsLearntIsNotTaughtAgain) {
  QuestManagerBase& quests = game().getQuestManager();
  for (const std::int32_t id : {51, 52, 60})
    quests.addQuest(player(), Quest::Create(*game().getStaticData()->quest(id)), false);
  quests.collectQuest(player(), player().getQuest(51));

  const auto next = [](std::vector<std::int32_t> questOfStep, std::size_t from = 0) {
    TutorialSet set;
    for (const std::int32_t quest : questOfStep) set.steps.push_back({.quest = quest});
    return set.nextStep(from);
  };
  constexpr std::size_t none = TutorialSet::none;
  EXPECT_EQ(next({51, 0, 52, 60}), 1u);
  EXPECT_EQ(next({51, 0, 52, 60}, 2), 2u);
  EXPECT_EQ(next({0, 51, 0, 0, 52}), 2u);
  EXPECT_EQ(next({0, 51}), none);
  EXPECT_EQ(next({52, 0}, 1), none) << "nobody would know that it is learnt";
  EXPECT_EQ(next({61, 0, 60}), 1u) << "a quest that the player never had";
}

struct IntroTest : NewcomerFixture {
  CameraScroller& camera() { return *CameraScroller::main(engine.scene()); }
};

TEST_F(IntroTest, ANewcomerIsShownAround) {
  play(R"(
wait "Popup next button" for 60
wait 0.5)");
  shoot("intro_welcome");
  play(R"(
click "Popup next button"
expect "Banner" "*Tap me*"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_asleep");
  const auto sings = [](std::int32_t kind) {
    return std::ranges::any_of(GameStateManager::Instance().grid->all<UIMonster>(), [kind](auto* monster) {
      return monster->EntityId() == kind &&
             !monster->object().template getInChildren<MidiTrackInstance>()->IsMuted();
    });
  };
  constexpr std::int32_t pipfrond = 200, bombu = 201;
  EXPECT_FALSE(sings(pipfrond) || sings(bombu));
  play(R"(
click "PIPFROND"
wait 2)");
  EXPECT_TRUE(sings(pipfrond) && !sings(bombu)) << "first one alone";
  play(R"(
wait "Banner" for 10
expect "Banner" "*Bombu*"
# Quick ones wait for no arrow.
click "BOMBU"
wait 2)");
  shoot("intro_two_voices");
  EXPECT_TRUE(sings(pipfrond) && sings(bombu));
  play(R"(
wait "Banner" for 10
expect "Banner" "*Sun Patch*"
wait "Pointer/Arrow"
click "FARM"
wait "Hand sign/Hand"
wait 0.8)");
  shoot("intro_planting");
  play(R"(
drag "RECIPE_MANGO/Object sprite" to "queue_slot_0"
expect "Banner" "*takes its time*"
expect no "menu_constructor_farm/Close"
wait 1)");
  shoot("intro_growing");
  // Whoever is interrupted is back where they were, and can look around and at it again.
  sync();
  play(R"(expect "Banner" "*takes its time*")");
  EXPECT_TRUE(camera().followsFingers);
  play(R"(
click "FARM"
wait "menu_constructor_farm"
wait 4
expect "Banner" "*mangoes are quick*"
expect no "Banner next button"
wait "Banner next button" for 15
wait 0.5)");
  shoot("intro_ripe");
  play(R"(
click "Banner next button"
wait no "menu_constructor_farm"
expect "Banner" "Ripe*"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_harvest");
  play(R"(
click "FARM"
expect "Banner" "*Tide Chest*"
click "VAULT"
wait "Banner next button")");
  shoot("intro_vault");
  play(R"(
click "Banner next button"
expect "Banner" "Breakfast*"
wait "Pointer/Arrow"
wait 0.5)");
  EXPECT_NEAR(camera().view().zoom, 0.8f, 0.01) << "all who are hungry are seen";
  shoot("intro_breakfast");
  play(R"(
click "PIPFROND"
wait "Hand sign/Hand"
wait 0.8)");
  shoot("intro_feeding");
  play(R"(
drag "Item sprite" to "PIPFROND"
expect "Banner" "*Bombu*"
expect no "menu_monster_order"
wait "Pointer/Arrow"
click "BOMBU"
wait "Hand sign/Hand"
drag "Item sprite" to "BOMBU"
expect "Banner" "Delicious*"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_goals");
  // The goals lead to the shop.
  play(R"(
click "goals"
expect "Banner" "*second one*"
wait "Pointer/Arrow"
click "menu_goals/Collect reward button"
wait 1)");
  shoot("intro_goal_list");
  play(R"(
expect disabled "menu_goals/Achievements button"
# Whoever goes to see the driftwood instead is led to the shop as well.
click "QUEST_CLEAR_BEACH/Show me"
wait "Pointer/Arrow"
wait 1
click "ContextButton_Shop"
wait "Pointer/Arrow"
click "Structure tab"
wait "Hand sign/Hand"
wait 0.8)");
  shoot("intro_building");
  play(R"(
drag "menu_blade/FARM/Picture" to 700 300
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_building_place");
  play(R"(
click "ContextButton_Confirm"
expect "Banner" "*Duet Grove*"
wait "Pointer/Arrow"
click "BREEDING_GROUND"
wait "Hand sign/Hand"
drag "menu_breeding/Grid/Picture[1]" to "Breeding slot[1]"
wait "Hand sign/Hand"
wait 1
drag "menu_breeding/Grid/Picture" to "Breeding slot[2]"
wait "Pointer/Arrow"
click "Breed"
expect "Banner" "*tap the grove again*"
wait "Pointer/Arrow"
click "BREEDING_GROUND"
wait 0.5
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_hurry");
  play(R"(
click "ContextButton_SpeedUp"
click "menu_popup_speedup/Use diamonds"
expect "Banner" "*There is the egg*"
wait "Pointer/Arrow"
click "BREEDING_GROUND"
expect "Banner" "*Cradle Pool*"
wait "Pointer/Arrow"
click "HATCHERY"
wait "menu_hatchery"
wait 1)");
  shoot("intro_hurry_hatching");
  play(R"(
click "ContextButton_SpeedUp"
wait "Use diamonds"
wait 0.5)");
  shoot("intro_hurry_question");
  play(R"(
click "Use diamonds"
expect "Banner" "*hatching*"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_hatching");
  play(R"(
click "menu_hatchery/Egg"
wait "Place button"
expect disabled "Sell button"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_newcomer");
  play(R"(
click "Place button"
wait no "menu_hatch_monster"
wait "Pointer/Arrow"
click "ContextButton_Confirm"
expect "TOKK"
wait 1)");
  const Vec2 seen(Camera::main(engine.scene())->worldToViewport(find("TOKK")->transform().worldPosition()));
  EXPECT_LT(glm::distance(seen, Vec2(0.5f)), 0.2f) << "the newcomer is in the middle";
  shoot("intro_tokk");
  play(R"(
screen tablet
expect "Banner" "*Tap the shop*"
wait "Pointer/Arrow"
click "ContextButton_Shop"
wait "Pointer/Arrow"
click "Decoration tab"
wait "Hand sign/Hand"
wait 0.8)");
  shoot("intro_shop");
  // Beside the shop there is still room for whom they are for.
  play(R"(
drag "WIND_RIBBONS/Picture" to "PIPFROND"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_placing");
  play(R"(
click "ContextButton_Confirm"
expect "Banner" "*How they flutter*"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("intro_new_voice");
  play(R"(
click "goals"
wait "menu_goals/Collect reward button"
wait 1)");
  shoot("intro_reward");
  const auto& arrow = *engine.scene().first<TutorialPointer>();
  EXPECT_LT(arrow.object().transform().worldPosition().y, arrow.target()->transform().worldPosition().y);
  // One reward is enough.
  play(R"(
click "menu_goals/Collect reward button"
wait "Popup next button"
expect no "menu_goals"
expect "Popup next button/Label" "OK"
wait 0.5)");
  shoot("intro_end");
  EXPECT_NEAR(camera().view().zoom, 0.8f, 0.01) << "they see the whole island again";
  play(R"(
click "Popup next button"
wait no "Popup window"
wait "Pointer/Arrow"
wait 0.5
expect no "ContextButton_Shop")");
  shoot("intro_post_end");
  EXPECT_FALSE(player().info.tutorialComplete);
  play(R"(
click "goals"
wait "menu_goals"
wait 1
click "menu_goals/Close"
wait "menu_levelup"
click "Done"
wait "ContextButton_Shop"
wait 1)");
  shoot("intro_free");
  EXPECT_TRUE(player().info.tutorialComplete);
  EXPECT_GE(count(DiamondsID()), 10) << "what was taught costs nothing";
  const auto& events = engine.platform().metrics().entries();
  EXPECT_EQ(std::ranges::count(events, "tutorial_complete", &Metrics::Entry::name), 1);
}

// Steps of a tutorial on the home island of somebody who knows the game.
class TutorialStepsTest : public IslandFixture {
 public:
  // The last one has a quest, or there would be nothing to learn.
  void launch(std::vector<TutorialStatic> steps) {
    auto set = std::make_shared<TutorialSet>();
    set->steps = std::move(steps);
    set->steps.back().quest = 51;
    ASSERT_TRUE(TutorialPort::current().LaunchTutorial(set));
  }
  static HUDScript& hud() { return *UIManager::Instance()->hud; }
  bool isFree() {
    return !TutorialPort::current().isTeaching() && grid().gridTouchable &&
           CameraScroller::main(engine.scene())->followsFingers;
  }
};

TEST_F(TutorialStepsTest, TwoMonstersAreBredAndTheEggIsHurried) {
  const std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), coreIslandId());
  for (const MonsterPtr& monster : monsters) monster->setLevel(2);
  monsters.at(0)->name = "Pip";
  monsters.at(1)->name = "Bo";
  const std::vector<EntityStaticDbRef> pipfrond{EntityStaticDbRef(200)}, bombu{EntityStaticDbRef(201)};
  launch({{.name = "intro", .step = "TutorialBreedingIntro", .banner = "TUTORIAL_NEST_INTRO"},
          {.name = "1", .step = "TutorialBreeding", .entities = pipfrond, .banner = "TUTORIAL_NEST_FIRST"},
          {.name = "2", .step = "TutorialBreeding", .entities = bombu, .banner = "TUTORIAL_NEST_SECOND"},
          {.name = "end", .step = "TutorialBreedingEnd", .banner = "TUTORIAL_NEST_BREED"},
          {.name = "hurry", .step = "TutorialBreedingSpeedUpIntro", .banner = "TUTORIAL_HURRY_INTRO"},
          {.name = "up", .step = "TutorialBreedingSpeedUp"},
          {.name = "egg", .step = "TutorialBreedingSpeedUpEnd", .banner = "TUTORIAL_EGG"}});
  play(R"(
wait "Pointer/Arrow"
click "BREEDING_GROUND"
wait "Hand sign/Hand"
wait 0.8)");
  shoot("tutorial_nest");
  play(R"(
expect no "menu_breeding/Close"
drag "PIPFROND-Pip/Picture" to "Breeding slot[1]"
wait 1
wait "Hand sign/Hand"
drag "BOMBU-Bo/Picture" to "Breeding slot[2]"
wait "Pointer/Arrow"
wait 0.5)");
  shoot("tutorial_breed");
  play(R"(
click "Breed"
wait no "menu_breeding"
expect "Banner" "*tap the grove again*"
wait 0.5
wait "Pointer/Arrow"
click 741 330
wait "ContextButton_SpeedUp"
wait 1)");
  shoot("tutorial_hurry");
  play(R"(
click "ContextButton_SpeedUp"
wait "menu_popup_speedup"
click "menu_popup_speedup/Close"
wait no "menu_popup_speedup"
wait 0.5
click "ContextButton_SpeedUp"
wait "menu_popup_speedup"
wait 0.5)");
  shoot("tutorial_hurry_question");
  play(R"(
click "Use diamonds"
expect "Banner" "*There is the egg*"
wait 0.5
wait "Pointer/Arrow"
wait 0.5)");
  shoot("tutorial_egg");
  play(R"(
click 741 330
wait no "Banner"
wait "ContextButton_Shop")");
  EXPECT_TRUE(isFree());
}

// The camera is as they left it, and they cannot move it.
TEST_F(TutorialStepsTest, WhoeverLeftWhileLookingElsewhereFindsWhereToGoOn) {
  constexpr std::int32_t bombu = 201, nest = 301, mango = 50;
  player().inventory.internalSetItem({mango, 20});
  const std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), coreIslandId());
  const auto goesOn = [&](std::string_view step, std::int32_t at) {
    CameraScroller* camera = CameraScroller::main(engine.scene());
    camera->FocusOn(Vec3(-1000, 0, -1000), camera->minZoom);
    run(2);
    ASSERT_EQ(placeOf(first(at).object()), "");
    launch({{.name = "back", .step = std::string(step), .entities = {EntityStaticDbRef(at)}}});
    SCOPED_TRACE(step);
    play(R"(wait "Pointer/Arrow")");
    hud().object().require<HudTutorials>().Tutorial()->DestroyTutorial();
  };
  goesOn("TutorialFeeding", bombu);
  for (const MonsterPtr& monster : monsters) monster->setLevel(2);
  ASSERT_EQ(game().tryCommand(game().command<GameBreederBreed>(
                first(nest).InstanceId(), monsters.at(0)->instanceId, monsters.at(1)->instanceId)),
            ValidationCode::SUCCESS);
  goesOn("TutorialBreedingSpeedUpIntro", nest);
}

TEST_F(TutorialStepsTest, WhateverEndsATutorialNothingStaysLocked) {
  const auto vault = [this] {
    launch({{.name = "intro",
             .step = "TutorialVaultIntro",
             .entities = {EntityStaticDbRef(306)},
             .banner = "TUTORIAL_VAULT_INTRO"},
            {.name = "vault", .step = "TutorialVault", .banner = "TUTORIAL_VAULT"}});
    play(R"(wait "Pointer/Arrow")");
    EXPECT_FALSE(grid().AttemptSelectEntity(&first(300))) << "only the vault can be touched";
    play(R"(
click "VAULT"
wait "menu_vault"
wait 1)");
    EXPECT_FALSE(isFree());
  };
  vault();
  hud().object().require<HudTutorials>().Tutorial()->DestroyTutorial();
  EXPECT_TRUE(isFree());
  play(R"(
click "menu_vault/Close"
wait no "menu_vault"
expect no "Banner")");

  vault();
  sync();
  play(R"(wait "Pointer/Arrow")");
  EXPECT_FALSE(isFree()) << "it goes on with the player that has come";
  hud().object().require<HudTutorials>().Tutorial()->DestroyTutorial();
  EXPECT_TRUE(isFree());

  // What cannot be taught does not keep anybody.
  launch({{.name = "nonsense", .step = "TutorialVaultIntro"}});
  run(0.5);
  EXPECT_TRUE(isFree());
  // This one wants to go back to a step before it.
  launch({{.name = "breeding", .step = "TutorialBreeding", .entities = {EntityStaticDbRef(200)}}});
  run(0.5);
  EXPECT_TRUE(isFree());
}

TEST_F(TutorialStepsTest, OneMoreOfAThingIsBought) {
  constexpr std::int32_t palm = 400;
  const auto count = [] {
    return findEntities(player(), *findDefinition<EntityStatic>(palm), coreIslandId()).size();
  };
  const std::size_t before = count();
  ASSERT_GT(before, 0u);
  launch({{.name = "shop", .step = "TutorialStore", .entities = {EntityStaticDbRef(palm)}}});
  play(R"(wait "Pointer/Arrow")");
  CameraScroller::main(engine.scene())->FocusOn(Vec3(-1000, 0, -1000), 0.5f);  // some look at the sea first
  run(2);
  play(R"(
click "ContextButton_Shop"
click "Decoration tab"
wait "Hand sign/Hand"
drag "menu_blade/PALM_TREE/Body/Picture" to "PIPFROND"
click "ContextButton_Confirm"
wait no "Pointer/Arrow")");
  EXPECT_TRUE(isFree());
  EXPECT_EQ(count(), before + 1);
}

struct Tools : TutorialBase {
  Routine<> Teach() override { co_return; }
  using TutorialBase::ActivateMonster, TutorialBase::FindAllMonstersUI, TutorialBase::FindAllStructuresUI,
      TutorialBase::SpawnEntity;
};

TEST_F(TutorialStepsTest, AStepCanChangeWhatStandsThere) {
  EXPECT_EQ(Tools::FindAllMonstersUI().size(), getPlayerMonsters(player(), coreIslandId()).size());
  EXPECT_EQ(Tools::FindAllStructuresUI().size(), grid().all<UIStructure>().size());

  constexpr std::int32_t pipfrond = 200, palm = 400;
  const UIGameEntity& singer = first(pipfrond);
  for (const bool active : {false, true}) {
    Tools::ActivateMonster(*findDefinition<EntityStatic>(pipfrond), active);
    EXPECT_EQ(singer.object().activeSelf(), active);
    EXPECT_EQ(singer.isMuted(), !active);
  }

  const auto& tree = *findDefinition<EntityStatic>(palm);
  const auto trees = [&] { return findEntities(player(), tree, coreIslandId()); };
  const std::size_t before = trees().size();
  const std::int64_t coins = count(CoinsID());
  for (int time = 0; time < 2; ++time) finish(grid().startRoutine(Tools::SpawnEntity(tree)));
  ASSERT_EQ(trees().size(), before + 1) << "there is no room for a second one";
  EXPECT_TRUE(grid().view(trees().back()->instanceId));
  EXPECT_LT(count(CoinsID()), coins);
}

TEST_F(TutorialStepsTest, ATutorialCanWaitForTheIsland) {
  const auto set = std::make_shared<TutorialSet>();
  set->steps = {{.name = "end", .step = "TutorialPlainBanner", .quest = 51}};
  auto& launcher = engine.scene().create("Tutorial").add<TutorialLauncherScript>();
  grid().SyncToGridComplete = false;
  launcher.startRoutine(launcher.WaitForGridToSync(set));
  run(2);
  EXPECT_FALSE(launcher.isRunning());
  grid().SyncToGridComplete = true;
  run(0.2);
  EXPECT_TRUE(launcher.isRunning());
}

}  // namespace
}  // namespace quav
