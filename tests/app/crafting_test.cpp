#include <algorithm>

#include "app/game_fixture.h"
#include "commands/crafting/queueing.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/text/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/ui_root.h"
#include "island/structures/ui_structure.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/structure.h"
#include "model/rules/entities.h"
#include "ui/core/menu_surroundings.h"
#include "ui/entries/entity_info.h"

namespace quav {
namespace {

constexpr std::int32_t mango = 50, plank = 80, brick = 81, lantern = 403, castleId = 300, vaultId = 306,
                       workshopId = 322;

class CraftingTest : public IslandFixture {
 public:
  static void give(std::int32_t item, std::int32_t number) {
    player().addItem(PlayerState::InventoryType::Default, item, number);
  }
  static const Structure& structure(std::int32_t entry) {
    return dynamic_cast<const Structure&>(
        *findEntities(player(), *findDefinition<EntityStatic>(entry), coreIslandId()).at(0));
  }
  void build(std::int32_t entry, IVec2 cell) {
    grid().startRoutine([](Grid& grid, const EntityStatic& entry, IVec2 cell) -> Routine<> {
      grid.PurchaseNewEntity(co_await grid.letPlace(entry, grid.chunk(0), cell));
    }(grid(), *findDefinition<EntityStatic>(entry), cell));
    run(1);
    grid().ConfirmPlaceObject();
    run(1);
  }
};

TEST_F(CraftingTest, FoodIsGrownSpedUpAndCollected) {
  player().info.level = 2;
  const std::int64_t mangos = count(mango), pearls = count(DiamondsID());
  play(R"(
click "FARM"
wait "menu_constructor_farm/RECIPE_MANGO"
expect "queue_slot_2/Purchase button"
expect no "queue_slot_3"
expect "menu_constructor_farm/Hint"
expect "Category title" "Goods"
wait 1)");
  EXPECT_EQ(find("RECIPE_CLOVER")->require<SpriteWidget>().color().r, 0.5f) << "it has to wait for a level";
  shoot("farm");
  play(R"(
drag "RECIPE_MANGO/Object sprite" to "queue_slot_0"
wait 0.5
drag "RECIPE_COCONUT/Object sprite" to "queue_slot_0"
expect no "menu_popup_notification"
drag "RECIPE_COCONUT/Object sprite" to 755 340
wait 1
expect no "menu_constructor_farm/Hint"
drag "RECIPE_COCONUT/Object sprite" to 755 340
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
drag "RECIPE_COCONUT/Object sprite" to "queue_slot_1"
expect no "menu_popup_notification"
wait 0.5)");
  EXPECT_EQ(timesDone("craft_start"), 2);  // the airship may have come in as well
  shoot("farm_growing");
  play(R"(
click "queue_slot_0"
expect "menu_popup_speedup/Time label" "*s"
expect enabled "Watch video"
wait 0.5)");
  shoot("speedup");
  play(R"(
click "Use diamonds"
wait no "menu_popup_speedup"
wait 0.5
click "queue_slot_0"
wait 0.5)");
  EXPECT_EQ(count(mango), mangos + 3);
  EXPECT_EQ(count(DiamondsID()), pearls - 1);
  EXPECT_EQ(structure(320).craftingQueue.internalQueueCount(), 1);
  play(R"(
click "menu_constructor_farm/Speed up"
wait "menu_popup_speedup_all"
wait 0.5)");
  shoot("speedup_all");
  play(R"(
click "menu_popup_speedup_all/Close"
wait no "menu_popup_speedup_all")");

  // The server may replace the player at any moment.
  GameStateManager::Instance().SyncPlayerState();
  play(R"(
wait no "menu_constructor_farm"
wait 1.5
click "FARM"
wait "menu_constructor_farm/queue_slot_0/Timer label"
pass 1h
wait 1)");
  clickTwice("Close", "FARM", 0.02);  // which is harvested while its menu leaves
  EXPECT_EQ(structure(320).craftingQueue.internalQueueCount(), 0);

  // A template may say that the player is done with what they have hurried, unless it was everything at once.
  dynamic_cast<UIStructure&>(first(320)).DeselectOnUpgradeComplete = true;
  play(R"(
click "FARM"
wait "menu_constructor_farm"
wait 1
drag "RECIPE_COCONUT/Object sprite" to "queue_slot_0"
wait 0.5
click "menu_constructor_farm/Speed up"
click "menu_popup_speedup_all/Use diamonds"
wait 1
expect "menu_constructor_farm"
click "queue_slot_0"
wait 0.5
drag "RECIPE_COCONUT/Object sprite" to "queue_slot_0"
wait 0.5
click "queue_slot_0"
click "Use diamonds"
wait no "menu_constructor_farm")");
}

TEST_F(CraftingTest, AWorkshopMakesOneThingAfterTheOther) {
  player().info.level = 13;
  player().info.tutorialComplete = true;
  give(CoinsID(), 500);
  give(DiamondsID(), 50);
  build(workshopId, {8, 8});
  play(R"(
click "WORKSHOP"
wait "menu_constructor_factory"
click "Decoration tab"
wait "RECIPE_TIKI_LANTERN"
wait 1)");
  const auto lacksPlanks = [this] {
    return find("RECIPE_TIKI_LANTERN")->find("Cost list/Cost/Amount")->require<Label>().color() != Color();
  };
  EXPECT_TRUE(lacksPlanks());
  const SceneObject& picture = *find("RECIPE_TIKI_LANTERN")->find("Object sprite");
  const SceneObject& frame = *find("Requirement frame");
  const float above = frame.transform().position().y;
  play(fmt::format("at 0.1 press {}\nwait 0.5", placeOf(picture)));
  shoot("ingredients");
  EXPECT_EQ(frame.require<Widget>().height(), 136 + 60) << "as high as what it lists";
  EXPECT_LT(frame.transform().position().y, above) << "it slides in";
  play(R"(
at 0.1 release
drag "RECIPE_TIKI_LANTERN/Object sprite" to "queue_slot_0"
wait "menu_popup_buy_materials"
wait 0.5)");
  shoot("missing");
  play(R"(
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");
  EXPECT_EQ(structure(workshopId).craftingQueue.internalQueueCount(), 0);
  give(plank, 2);
  play(R"(
click "queue_slot_2/Purchase button"
click "menu_popup_confirmation/Yes"
wait "queue_slot_3/Purchase button")");
  EXPECT_FALSE(lacksPlanks());
  play(R"(
drag "RECIPE_TIKI_LANTERN/Object sprite" to "queue_slot_0"
click "Item tab"
wait "RECIPE_PALM_PLANK"
wait 0.5
drag "RECIPE_PALM_PLANK/Object sprite" to "queue_slot_1"
wait 0.5
drag "RECIPE_SAND_BRICK/Object sprite" to "queue_slot_2"
wait 1)");
  shoot("workshop");
  play(R"(
click "queue_slot_1/Cancel button"
wait 0.5)");
  shoot("cancelling");
  play(R"(
click "menu_craft_cancel_confirmation/Yes"
wait no "menu_craft_cancel_confirmation")");
  EXPECT_EQ(structure(workshopId).craftingQueue.internalQueueCount(), 2);

  // A film takes a quarter of an hour off.
  struct OneFilm : MenuSurroundings {
    bool hasAd(const std::string&) const override { return true; }
    void showAd(const std::string&, const std::function<void(bool)>& shown) override { shown(true); }
  };
  MenuSurroundings::install(std::make_shared<OneFilm>());
  give(AdCoinID(), 1);
  play(R"(
click "menu_constructor_factory/Speed up"
wait "menu_popup_speedup"
click "Watch video"
wait no "menu_popup_speedup"
wait 0.5
click "queue_slot_0"
wait "menu_collect_decoration"
wait 0.5)");
  shoot("decoration");
  play(R"(
click "menu_collect_decoration/Store"
wait no "menu_collect_decoration")");
  EXPECT_EQ(count(lantern), 1);

  // It grows by an order, and so at once.
  give(plank, 20);
  give(brick, 20);
  give(CoinsID(), 500);
  play(R"(
click "WORKSHOP"
wait "menu_constructor_factory"
click "ContextButton_Upgrade"
wait "menu_upgrade"
expect "menu_upgrade/Upgrade description" "*% -> *%"
wait 1
click "menu_upgrade/Upgrade"
wait no "menu_upgrade")");
  EXPECT_EQ(structure(workshopId).getLevel(), 2);
}

TEST_F(CraftingTest, TheCastleGrows) {
  play(R"(
click "CASTLE"
expect "menu_castle/Beds stat" "2/*"
expect "menu_castle/Storage/Caption" "Altogether:"
expect "menu_castle/Storage stat" "2/*"
wait 1)");
  shoot("castle");
  play(R"(
click "ContextButton_Upgrade"
expect "menu_upgrade/To level" "2"
expect "menu_upgrade/Upgrade description" "Beds: * -> *"
wait 1)");
  shoot("upgrade");
  Play touch(engine, "hold \"menu_upgrade/Requirement[1]\"", "player");
  bool isExplained = false;
  for (touch.start(); !touch.isOver(); engine.frame(0.1))
    isExplained = isExplained || engine.scene().first<EntityStaticInfoWidget>();
  EXPECT_TRUE(isExplained);

  // Where only money is missing, the way there leads away from the castle.
  const auto command = dynamic_cast<UIStructure&>(first(castleId)).UpgradeCommand();
  const std::int32_t recipeId = dynamic_cast<const GameCraftQueueAdd&>(*command).recipeId;
  auto& recipe = const_cast<RecipeStatic&>(requireDefinition<RecipeStatic>(recipeId));
  const auto requirements =
      std::exchange(recipe.requirements, {std::make_shared<InventoryEntity>(CoinsID(), 1000000)});
  play(R"(
click "menu_upgrade/Upgrade"
wait "menu_popup_buy_materials"
click "menu_popup_buy_materials/No"
wait no "menu_upgrade")");
  EXPECT_FALSE(grid().SelectedEntity);
  recipe.requirements = requirements;

  play(R"(
click "CASTLE"
click "ContextButton_Upgrade"
wait "menu_upgrade"
wait 1
click "menu_upgrade/Upgrade"
wait "menu_popup_buy_materials"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");
  give(plank, 2);
  give(brick, 2);
  play(R"(
click "menu_upgrade/Upgrade"
wait no "menu_upgrade"
wait "menu_castle"
expect disabled "ContextButton_Upgrade"
wait 1)");
  EXPECT_EQ(count(plank), 0);
  const Ref<SceneObject> bar = first(castleId).progressBar();
  ASSERT_TRUE(bar);
  play(R"(
click "menu_castle/Close"
wait no "menu_castle"
click "CASTLE"
wait "menu_castle"
wait 1)");
  EXPECT_EQ(bar->require<Panel>().alpha(), 1) << "its own menu leaves it to be seen";
  shoot("castle_growing");
  int told = 0;
  dynamic_cast<UIStructure&>(first(castleId))
      .OnCraftingComplete.subscribe(&engine, [&](UIStructure&, const EntityStatic&) { ++told; });
  play(R"(
click "ContextButton_SpeedUp"
click "Use diamonds"
wait no "menu_popup_speedup"
wait 0.5
click "CASTLE"
expect "menu_castle/Beds stat" "2/12"
expect "menu_castle/Hint" "*better castle*"
click "menu_castle/Close"
wait no "menu_castle")");
  EXPECT_EQ(structure(castleId).getLevel(), 2);
  EXPECT_EQ(told, 1) << "though nothing lies there to be taken";

  first(castleId).InstanceItem()->setLevel(20);  // the highest one promises no better
  play(R"(
click "CASTLE"
expect "menu_castle/Hint" "*large ones several."
wait 1)");
  shoot("castle_highest");
  play(R"(
click "menu_castle/Close"
wait no "menu_castle"
wait 1)");
  first(castleId).InstanceItem()->setLevel(2);

  give(plank, 20);
  give(brick, 20);
  give(CoinsID(), 500);
  play(R"(
click "FARM"
click "ContextButton_Upgrade"
click "menu_upgrade/Upgrade"
wait no "menu_upgrade"
wait "queue_slot_0/Timer label"
expect no "queue_slot_0/Quantity"
pass 1h
wait 1
click "queue_slot_0"
expect "menu_constructor_farm/Level" "2"
expect "RECIPE_MANGO/Time label" "0h 0m 13s"
click "menu_constructor_farm/Close"
wait no "menu_constructor_farm")");
  // The vault's menu leaves its bar to be seen, too.
  auto& vault = const_cast<Structure&>(structure(vaultId));
  vault.internalQueueRecipe(recipe, game().getTime(), 1.0);
  play(R"(
pinch 0.5
wait 1
click "VAULT"
wait "menu_vault"
wait 1)");
  EXPECT_EQ(first(vaultId).progressBar()->require<Panel>().alpha(), 1);
  shoot("vault_growing");
  vault.craftingQueue.internalClearQueue();
  run(1);
  EXPECT_FALSE(first(vaultId).progressBar()) << "it is grown";
  grid().DeselectEntity();
  run(1);
  give(CoinsID(), 500);
  play(R"(
pinch 0.5
wait 1
click "VAULT"
wait 1
click "ContextButton_Upgrade"
wait "menu_upgrade"
wait 1)");
  shoot("upgrade_vault");
  play(R"(
click "menu_upgrade/Upgrade"
wait no "menu_upgrade")");
  EXPECT_EQ(structure(vaultId).getLevel(), 2);
}

TEST_F(CraftingTest, ASecondFingerTakesNothingOutOfTheHand) {
  player().info.level = 3;
  give(CoinsID(), 500);
  build(workshopId, {8, 8});
  play(R"(
click "WORKSHOP"
wait "menu_constructor_factory/RECIPE_PALM_PLANK"
wait 1)");
  const auto screenPlace = [this](std::string_view name) {
    const SceneObject& object = *find(name);
    return IVec2(object.getInParents<UiRoot>()->camera().worldToScreen(object.transform().worldPosition()));
  };
  const IVec2 recipe = screenPlace("Object sprite"), tab = screenPlace("Decoration tab");
  engine.input().play(
      InputScript::parse(fmt::format(R"(
at 0   finger 0 press {0} {1}
at 0.2 finger 0 move {2} {1}
at 0.4 finger 0 move {3} {1}
at 0.6 finger 1 press {4} {5}
at 0.7 finger 1 release
at 1   finger 0 release)",
                                     recipe.x, recipe.y, recipe.x + 40, recipe.x + 90, tab.x, tab.y),
                         "fingers"));
  run(2);
  play("expect \"RECIPE_PALM_PLANK\"");
  // Once the second finger has dropped a recipe of its own, it may turn the page.
  const std::string other = placeOf(Onlooker(engine).theOne("RECIPE_SAND_BRICK/Object sprite"));
  engine.input().play(InputScript::parse(fmt::format(R"(
at 0   finger 0 press {0} {1}
at 0.2 finger 1 press {2}
at 0.4 finger 1 release
at 1   finger 1 press {3} {4}
at 1.2 finger 1 release
at 1.5 finger 0 move {5} {1}
at 1.7 finger 0 release)",
                                                     recipe.x, recipe.y, other, tab.x, tab.y, recipe.x + 90),
                                         "fingers"));
  run(2);
  play(R"(
expect no "RECIPE_PALM_PLANK"
click "menu_constructor_factory/Close"
wait no "menu_constructor_factory"
pinch 0.5
wait 1
click "VAULT"
wait "menu_vault"
click "menu_vault/vault_entry_sunny mango_0"
click "ContextButton_Vault_Trash"
wait "menu_popup_trash_item")");

  // The server may send another player, whose vault nobody has opened.
  sync();
  EXPECT_FALSE(find("menu_popup_trash_item"));
}

}  // namespace
}  // namespace quav
