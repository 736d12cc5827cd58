#include "app/game_fixture.h"
#include "commands/entities/settings.h"
#include "engine/graphics/camera.h"
#include "island/camera_scroller.h"
#include "island/structures/ui_cave.h"
#include "menus/goals/way_to_goal.h"
#include "menus/missions/loot_odds.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/quests/quest.h"
#include "ui/core/input_lock.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {
namespace {

// The home island of a player who may build what is sent on missions.
class MissionsTest : public IslandFixture {
 public:
  MissionsTest() { player().info.level = 17; }

  // Where there is room for it.
  void build(const EntityStatic& structure) {
    const std::int32_t island = coreIslandId();
    const auto fits = [&](std::int32_t grid, int x, int y) {
      return canPlaceItem(player(), &structure, island, grid, x, y, false) == ValidationCode::SUCCESS;
    };
    for (const Ref<GridChunk>& chunk : grid().chunks) {
      for (int y = 0; y < chunk->gridHeight(); ++y) {
        for (int x = 0; x < chunk->gridWidth(); ++x) {
          if (!fits(chunk->chunkId(), x, y)) continue;
          const auto built =
              createEntityInstanceFromStatic(structure, player().myGlobalRNG, player().generateInstanceId());
          built->internalSetPosition(island, chunk->chunkId(), x, y, false);
          return player().addInstanceItem(built);
        }
      }
    }
    FAIL() << "no room for " << structure.entityName;
  }
  void showWhatWasBuilt() {
    grid().SyncGridToData();
    while (!grid().SyncToGridComplete) run(1);
  }
  void tap(const EntityStatic& structure) { grid().AttemptSelectEntity(&first(structure.getDatabaseID())); }
  // From then on the table gives just that.
  static void rig(std::int32_t table, std::int32_t item) {
    const auto& loot = requireDefinition<LootTableStatic>(table);
    const_cast<LootTableStatic&>(loot).items = {{EntityStaticDbRef(item), 1}};
  }
};

TEST_F(MissionsTest, AMonsterExploresTheCaveAndWhatItFindsIsPlaced) {
  constexpr std::int32_t planks = 500, mushroomRing = 406;
  rig(planks, mushroomRing);
  const MonsterPtr monster = getPlayerMonsters(player(), coreIslandId()).at(0);
  monster->name = "Pip";
  monster->favoriteMonster();
  build(*tuning().cave);
  showWhatWasBuilt();
  // While it grows itself, nobody is away.
  constexpr std::int32_t secondLevel = 1600;
  const auto cave = std::dynamic_pointer_cast<Structure>(first(tuning().cave.Id()).InstanceItem());
  const_cast<StructureStatic*>(cave->getStructureStatic())->recipeBook.recipes.emplace_back(secondLevel);
  cave->internalQueueRecipe(requireDefinition<RecipeStatic>(secondLevel), game().getTime(), 1.0);
  play(R"(
click "CAVE"
wait "ContextButton_SpeedUp"
expect no "Monster display")");
  grid().DeselectEntity();
  cave->craftingQueue.internalClearQueue();
  play(R"(
click "CAVE"
wait "menu_cave"
wait 1
expect 2 "Gene")");
  shoot("cave");
  const auto& name = find("PIPFROND-Pip")->find("Monster name")->require<Label>();
  const float before = name.color().r;
  play(R"(
drag "PIPFROND-Pip/Picture" to "Mission slot"
wait 2
expect "Time label" "0h 2m 0s"
expect 1 "Sure grid/Reward"
expect "Reward grid/Reward[1]/Percent label" "100%"
expect "Reward grid/Reward[2]/Percent label" "45%")");
  EXPECT_FLOAT_EQ(name.color().r, before - 0.5f) << "its row is dimmed";
  shoot("cave_details");
  constexpr std::int32_t bricks = 501, nails = 502, nothing = 0;
  for (const std::int32_t table : {bricks, nails}) rig(table, nothing);
  auto& depth = const_cast<RecipeStatic&>(requireDefinition<RecipeStatic>(1310));
  const std::int32_t level = std::exchange(depth.level, 30);
  play(R"(
click "Begin"
expect "menu_popup_notification/Text" "*level 30*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  depth.level = level;
  getOrder(*monster)->timer.start.addDays(-1);
  const std::int64_t coins = count(CoinsID());
  play(R"(
click "Begin"
wait no "menu_cave"
expect "Monster display"
wait 1)");
  EXPECT_GT(count(CoinsID()), coins) << "what it made before; it begins anew when it is back";
  EXPECT_GT(timesDone("cave_explore"), 0);
  EXPECT_FALSE(monster->getFavorite());
  shoot("cave_away");
  showWhatWasBuilt();  // as after a full sync
  ASSERT_EQ(grid().all<UICavePlaceholder>().size(), 1u);
  play(R"(
click "PIPFROND"
wait "Monster display"
expect "Progress bar/Timer label" "0h 1m *s"
wait 2)");
  shoot("cave_placeholder");
  const Vec3 heap = grid().first<UICavePlaceholder>()->object().transform().worldPosition();
  const Vec2 seen(Camera::main(engine.scene())->worldToScreen(heap));
  EXPECT_LT(glm::distance(seen, Vec2(640, 360)), 100) << "the camera goes there";
  grid().DeselectEntity();
  constexpr std::int32_t grantWishes = 10, hour = 3600;
  getOrder(*getPlayerMonsters(player(), coreIslandId()).at(1))->timer.start.addSeconds(hour);
  wayTo (*Quest::Create(*game().getStaticData()->quest(grantWishes)))();  // leads there, not to who is away
  EXPECT_TRUE(dynamic_cast<UICavePlaceholder*>(grid().SelectedEntity.get()));
  play(R"(
click "ContextButton_SpeedUp"
click "menu_popup_speedup/Close"
click "ContextButton_Info"
wait "menu_info"
expect "menu_info/Name input/Label" "Pip"
expect no "Monster display"
click "menu_info/Close"
click "PIPFROND"
wait "Progress bar/Timer label"
pass 1h
wait 2
expect no "Progress bar")");
  grid().DeselectEntity();
  shoot("cave_done");
  // Its button leads there, also when all of the island is in view.
  CameraScroller& camera = *CameraScroller::main(engine.scene());
  camera.FocusOnDefault(camera.maxZoom);
  play(R"(
wait 2
click "wonderMine"
wait 2)");
  EXPECT_LT(camera.zoom().current, 0.7f);
  shoot("cave_near");
  play(R"(
click "CAVE"
wait "menu_popup_cave_rewards"
wait 1)");
  shoot("cave_rewards");
  play(R"(
click "Reward card[1]/Back"
expect 1 "Reward card/Back"
expect "menu_popup_cave_rewards/Hint"
wait 0.5)");
  shoot("cave_reward_turned");
  play(R"(
click "Reward card[2]/Back"
wait no "menu_popup_cave_rewards/Hint"
click "Collect"
wait "ContextButton_Confirm"
wait 1)");
  shoot("cave_place");
  EXPECT_FALSE(monster->isBusy());
  EXPECT_FALSE(grid().first<UICavePlaceholder>());
  EXPECT_EQ(count(mushroomRing), 1);
  play("expect no \"Advice\"");
  const GridObject& taken = *grid().Castle()->GridObj();
  grid().moveTo(*taken.gridChunk, taken.cell);
  play(R"(
expect disabled "ContextButton_Confirm"
expect "Advice" "Drag it to a free place")");
  grid().moveToFreeCell();
  play(R"(
expect no "Advice"
click "ContextButton_Confirm"
wait "ContextButton_Shop")");
  EXPECT_EQ(count(mushroomRing), 0);
  EXPECT_TRUE(first(mushroomRing).GridObj());
}

TEST_F(MissionsTest, TheWellTakesWhatThePlayerHasAndMayGiveADecoration) {
  constexpr std::int32_t mangos = 503, lantern = 403;
  rig(mangos, lantern);
  build(*tuning().wishingWell);
  showWhatWasBuilt();
  const std::int64_t coins = 2400;
  player().inventory.internalSetItem({CoinsID(), coins});
  tap(*tuning().wishingWell);
  play(R"(
wait "menu_wishingwell"
wait 1)");
  std::vector<std::string> tooDear;
  for (const UIEntityEntry* wish : engine.scene().all<UIEntityEntry>()) {
    const auto& price = wish->object().find("Count root/Count label")->require<Label>();
    if (price.color().r > 2 * price.color().b) tooDear.push_back(price.text());
  }
  EXPECT_EQ(tooDear, (std::vector<std::string>{"12", "3", "2,500", "10,000"})) << "and therefore red";
  play(R"(
drag "COINS[1]/Item sprite" to "Mission slot"
wait 2
expect "Time label" "0h 15m 0s")");
  shoot("well");
  player().inventory.internalSetItem({CoinsID(), 10});
  // What has become too dear meanwhile is red when it is back in the list.
  const std::int32_t singer = getPlayerMonsters(player(), coreIslandId()).at(0)->instanceId;
  game().tryCommand(game().command<GameEntityMute>(singer, 1, false));
  play(R"(
drag "Mission slot/Item sprite" to "Frame/Hint"
wait 1)");
  const auto& price = Onlooker(engine).find("COINS[1]/Count label").front()->require<Label>();
  EXPECT_GT(price.color().r, 2 * price.color().b);
  play(R"(
drag "COINS[1]/Item sprite" to "Mission slot"
wait 1
click "Begin"
wait "menu_popup_buy_materials"
wait 1)");
  EXPECT_EQ(timesDone("make_wish"), 0);
  player().inventory.internalSetItem({CoinsID(), coins});
  play(R"(
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials"
click "Begin"
wait no "menu_wishingwell"
pass 1h
wait 2)");
  EXPECT_EQ(count(CoinsID()), coins - 150);
  tap(*tuning().wishingWell);
  play(R"(
click "menu_popup_wishingwell_rewards/Collect"
wait "menu_popup_confirmation"
wait 1)");
  shoot("well_question");
  play(R"(
click "menu_popup_confirmation/No"
wait no "menu_popup_confirmation"
expect no "ContextButton_Confirm")");
  EXPECT_EQ(count(lantern), 1);
}

TEST_F(MissionsTest, ThingsAreTakenApartAndMixed) {
  constexpr std::int32_t jam = 60, fire = 114, earth = 15, plant = 36, palm = 400;
  const auto put = [](std::int32_t item, std::int32_t count) {
    player().addItem(PlayerState::InventoryType::Default, item, count);
  };
  put(jam, 3);
  for (const std::int32_t item : {fire, earth, plant, palm}) put(item, 2);
  build(*tuning().deconstructor);
  build(*tuning().whirlPool);
  showWhatWasBuilt();
  tap(*tuning().deconstructor);
  play(R"(
wait "menu_deconstructor"
wait 1
drag "MANGO_JAM/Item sprite" to "Mission slot"
wait 2
expect "Mission slot/Count" "3"
expect "Reward[1]/Percent label" "100%"
expect "Reward[2]/Percent label" "10%")");
  shoot("deconstructor");
  player().inventory.internalSetItem({jam, 1});
  play(R"(
click "Begin"
wait "Owned label"
expect no "Yes"
wait 0.5)");
  shoot("deconstructor_missing");
  player().inventory.internalSetItem({jam, 3});
  play(R"(
click "No"
wait no "Owned label"
click "Begin"
wait no "menu_deconstructor"
pass 1h
wait 2)");
  EXPECT_EQ(count(jam), 0) << "as many as are cooked at once";
  tap(*tuning().deconstructor);
  play(R"(
click "menu_popup_deconstructor_rewards/Collect"
wait no "menu_popup_deconstructor_rewards"
wait 1)");
  EXPECT_GT(timesDone("craft_collect"), 0);

  tap(*tuning().whirlPool);
  play(R"(
wait "menu_whirlpool"
wait 0.1)");
  const Transform& essence = find("ESSENCE_PLANT")->transform();
  const float below = essence.position().y;
  run(1);
  EXPECT_GT(essence.position().y, below + 500) << "it rises into the list";
  play(R"(
drag "ESSENCE_FIRE/Item sprite" to "Mission slot[1]"
wait 1
expect no "Brew"
click "ESSENCE_PLANT/Item sprite"
wait 1
expect "No recipe"
expect no "Brew")");
  shoot("whirlpool_no_recipe");
  play(R"(
drag "Mission slot[2]/Item sprite" to "Frame/Hint"
wait 1
click "ESSENCE_EARTH/Item sprite"
wait 1
expect "Brew"
expect no "No recipe")");
  shoot("whirlpool");
  showWhatWasBuilt();
  EXPECT_FALSE(find("menu_whirlpool"));
  tap(*tuning().whirlPool);
  play(R"(
click "ContextButton_Recipes"
wait "menu_whirlpool_recipes"
expect 1 "Recipe[Glass Bead]/Plus"
wait 1)");
  shoot("whirlpool_recipes");
  play(R"(
click "Recipe[Glass Bead]/Brew button"
wait no "menu_whirlpool_recipes")");
  EXPECT_GT(timesDone("craft_start_pair"), 0);
  EXPECT_EQ(count(fire), 1);
}

// The server may send another player while a menu is open, with something chosen or a question above it. It
// closes, and works as before when it is opened again.
TEST_F(MissionsTest, AnotherPlayerClosesWhatIsOpen) {
  constexpr std::int32_t jam = 60, castle = 300, teleporter = 353, hushAtoll = 2;
  player().info.tutorialComplete = true;
  player().addIslandPopulated(hushAtoll, game().getTime());
  player().addItem(PlayerState::InventoryType::Default, jam, 2);
  getPlayerMonsters(player(), coreIslandId()).at(0)->name = "Pip";
  const std::pair<const EntityStatic*, std::string_view> menus[] = {
      {findDefinition<EntityStatic>(castle), R"(
click "ContextButton_Upgrade"
wait "menu_upgrade"
wait 0.5
click "menu_upgrade/Upgrade"
wait "menu_popup_buy_materials")"},
      {tuning().wishingWell, R"(
wait "menu_wishingwell"
wait 1
drag "COINS[1]/Item sprite" to "Mission slot"
wait "Begin")"},
      {tuning().deconstructor, R"(
wait "menu_deconstructor"
wait 1
drag "MANGO_JAM/Item sprite" to "Mission slot"
wait "Begin")"},
      {tuning().cave, R"(
wait "menu_cave"
wait 1
drag "PIPFROND-Pip/Picture" to "Mission slot"
wait "Begin")"},
      {tuning().whirlPool, R"(
click "ContextButton_Recipes"
wait "menu_whirlpool_recipes")"},
      {findDefinition<EntityStatic>(teleporter), R"(
wait "menu_teleporter/ISLAND_HUSH"
click "menu_teleporter/ISLAND_HUSH"
wait "menu_teleporter/PIPFROND-Pip")"},
  };
  for (const auto& [structure, steps] : menus) {
    if (structure->getDatabaseID() != castle) build(*structure);
  }
  showWhatWasBuilt();
  for (const auto& [structure, steps] : menus) {
    for (const char* player : {"the first player", "another player"}) {
      SCOPED_TRACE(structure->entityName + ", " + player);
      tap(*structure);
      play(steps);
      sync();
      EXPECT_EQ(UIManager::Instance()->ActiveMenus(), 0);
      EXPECT_FALSE(find("Mission slot"));
      EXPECT_FALSE(InputLock::isHeld());
      EXPECT_TRUE(InputManager::UIDispatchersEnabled());
      expectOneViewEach();
    }
  }
}

// Between its hoops one sees the island, but a finger there means the ring.
TEST_F(MissionsTest, AMonsterCanBeDroppedAnywhereOnTheHopRing) {
  constexpr std::int32_t teleporter = 353, hushAtoll = 2, shells = 5000;
  player().info.tutorialComplete = true;
  player().addIslandPopulated(hushAtoll, game().getTime());
  player().inventory.internalSetItem({CoinsID(), shells});
  const MonsterPtr pip = getPlayerMonsters(player(), coreIslandId()).at(0);
  pip->name = "Pip";
  pip->setLevel(10);
  const EntityStatic& ring = requireDefinition<EntityStatic>(teleporter);
  build(ring);
  showWhatWasBuilt();
  tap(ring);
  play(R"(
click "menu_teleporter/ISLAND_HUSH"
wait "menu_teleporter/PIPFROND-Pip"
wait 1)");
  shoot("hop_ring");
  const Camera& camera = *Camera::main(engine.scene());
  const Vec2 foot(camera.worldToScreen(first(teleporter).object().transform().worldPosition()));
  const int step = static_cast<int>(camera.pixelRect().height * 0.02f);
  for (int height = 1; height <= 8; ++height) {
    SCOPED_TRACE(height);
    play(fmt::format(R"(
drag "PIPFROND-Pip/Picture" to {} {}
click "menu_popup_confirmation/No"
wait no "menu_popup_confirmation"
wait 0.5)",
                     static_cast<int>(foot.x), static_cast<int>(foot.y) + height * step));
  }
}

// Of each table the last thing within reach is told, with its part of the whole.
TEST_F(MissionsTest, OddsAreThoseOfTheTables) {
  RecipeStatic recipe;
  recipe.rewards = {std::make_shared<InventoryEntity>(500, 1)};
  const auto& loot = requireDefinition<LootTableStatic>(500);
  auto& rows = const_cast<LootTableStatic&>(loot).items;
  const auto odds = [&](const Offer* offer = &defaultOffer()) {
    const auto all = lootOdds(recipe, offer, false);
    return all.size() == 1 ? std::pair(all[0].item->getDatabaseID(), all[0].share) : std::pair(0, 0.0f);
  };
  rows = {{EntityStaticDbRef(80), 30}, {EntityStaticDbRef(51), 70}};
  EXPECT_EQ(odds(), std::pair(51, 0.7f));
  player().info.level = 1;
  EXPECT_EQ(odds(), std::pair(80, 0.3f));
  rows = {{EntityStaticDbRef(80), 0}};
  EXPECT_EQ(odds(), std::pair(80, 0.0f));
  constexpr std::int32_t locked = 422;
  rows = {{EntityStaticDbRef(locked), 1}};
  EXPECT_EQ(odds(), std::pair(0, 0.0f));
  EXPECT_EQ(odds(nullptr), std::pair(locked, 1.0f)) << "the well has no locks";
}

}  // namespace
}  // namespace quav
