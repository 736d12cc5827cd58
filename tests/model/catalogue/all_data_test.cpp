#include "model/catalogue/all_data.h"

#include <random>
#include <set>

#include "engine/assets/json_text.h"
#include "foundation/content/delivery_test.h"
#include "localization/texts.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/entities/monster_data_container.h"
#include "model/catalogue/entities/monster_data_island.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/new_player.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

// All of the content, also what only later versions show.
struct ContentTest : testing::Test, ContentGame {
  ContentTest() : ContentGame({}, {}, 999'999) {}
  GameStaticState* catalogue = game().getStaticData();
};
// Prices and recipes that do not change with the game's.
struct NumbersTest : testing::Test, ContentGame {
  NumbersTest() : ContentGame({}, "tests/commands/numbers") {}
};

TEST_F(ContentTest, ReadsBackAsTheSameCatalogue) {
  const std::string text = catalogue->toJson().ToString();
  const GameStaticState again(-1, readJson(text));
  EXPECT_EQ(again.toJson().ToString(), text);
  // Loot bags come with the content only.
  EXPECT_EQ(again.itemList().size(),
            catalogue->itemList().size() - catalogue->itemsOfType(EntityType::LOOT_BAG).size());

  const JsonObject json = catalogue->toJson();
  std::vector<std::string> keys(json.keySet().begin(), json.keySet().end());
  EXPECT_EQ(keys.size(), 17u);
  EXPECT_EQ(keys.front(), "playerStatic");
  EXPECT_EQ(keys.back(), "fragments");
}

TEST_F(ContentTest, HasOnlyWhatItsVersionKnows) {
  EXPECT_GT(catalogue->findItem("AURORA_ARCH"), 0);
  catalogue->island(otherIsland)->minVersion = 18000;
  SpinnerBoardStatic& chart = *catalogue->spinnerBoards.GetList().front();
  EXPECT_TRUE(chart.getBoardTimer(game().getTime()));
  chart.prizes.back().prizeId = catalogue->findItem("AURORA_ARCH");
  game().gatherStaticData(17831);
  catalogue = game().getStaticData();
  EXPECT_FALSE(chart.getBoardTimer(game().getTime())) << "players get a chart whose prize is yet to come";
  EXPECT_EQ(catalogue->findItem("AURORA_ARCH"), -1);
  EXPECT_GT(catalogue->findItem("BLOSSOM_ARCH"), 0);
  EXPECT_FALSE(catalogue->island(otherIsland) || catalogue->islandContainer(otherIsland));
}

// Whoever is on one goes on to the prize that they have seen.
TEST_F(ContentTest, StarChartsWithPlayersOnThemKeepTheirLength) {
  constexpr std::int32_t firstLight = 470, lanternMoon = 472;
  for (const auto& [chart, stars, prize] : {std::tuple(firstLight, 20, 211), {lanternMoon, 16, 204}}) {
    const SpinnerBoardStatic& board = *catalogue->spinnerBoard(chart);
    EXPECT_EQ(board.boardLength, stars) << chart;
    EXPECT_EQ(board.locationPrize(stars - 1)->getDatabaseID(), prize) << chart;
  }
}

// All ids that the definitions name, wherever they stand.
TEST_F(ContentTest, EverythingThatIsNamedExists) {
  const auto item = [&](std::int32_t id, const std::string& where) {
    if (id != 0) EXPECT_TRUE(catalogue->getItemByID(id)) << where << " names " << id << ", which nobody has";
  };
  const auto items = [&](const InventoryEntityList& list, const std::string& where) {
    for (const auto& entry : list) item(entry->getDatabaseID(), where);
  };
  const auto bag = [&](const LootBagStatic& bag, const std::string& where) {
    for (const LootBagItem& one : bag.fixedItems) item(one.getDatabaseID(), where);
    for (const LootBagItem& one : bag.tableItems) item(one.getDatabaseID(), where);
  };
  for (const auto& [id, entry] : catalogue->itemList()) {
    const std::string& name = entry->entityName;
    items(entry->cost, name);
    if (const auto* recipe = dynamic_cast<const RecipeStatic*>(entry.get())) {
      items(recipe->requirements, name);
      items(recipe->rewards, name);
      EXPECT_FALSE(recipe->rewards.empty()) << name;  // the finders look at the first
    } else if (const auto* monster = dynamic_cast<const MonsterStatic*>(entry.get())) {
      EXPECT_TRUE(monster->xpTable) << name;
      EXPECT_TRUE(monster->isValidIsland(1)) << name;
      const EntityStatic* costume = monster->costumeUnlockRequirement;
      EXPECT_TRUE(!costume || dynamic_cast<const SeasonalCheerStatic*>(costume)) << name;
      for (const auto& liked : monster->monsterLikes) item(liked.Id(), name);
      for (const MonsterGene* gene : monster->getGenes()) EXPECT_TRUE(gene) << name;
      item(monster->originalMonsterRef.Id(), name);
    } else if (const auto* structure = dynamic_cast<const StructureStatic*>(entry.get())) {
      for (const auto& recipe : structure->recipeBook.recipes)
        EXPECT_TRUE(recipe.Object()) << name << " lists " << recipe.Id() << ", which is no recipe";
      if (structure->upgradeRecipe.Id() != 0) EXPECT_TRUE(structure->canUpgrade()) << name;
    } else if (const auto* table = dynamic_cast<const LootTableStatic*>(entry.get())) {
      for (const LootItemStatic& row : table->items) item(row.entity.Id(), name);
    } else if (const auto* board = dynamic_cast<const SpinnerBoardStatic*>(entry.get())) {
      for (const PrizeLocation& prize : board->prizes) item(prize.prizeId, name);
      bag(*board->rollValues, name);
    }
  }
  for (const auto& island : catalogue->islands.GetList()) {
    const auto* hotel =
        dynamic_cast<const StructureStatic*>(catalogue->playerStaticState->getHotel(island->databaseId));
    EXPECT_TRUE(!hotel || hotel->canUpgrade()) << hotel->entityName;
    for (const GeneralInitialEntityPlacement& place : island->PlaceableLocations)
      EXPECT_TRUE(dynamic_cast<const HiddenObjectStatic*>(place.entity.Object())) << island->islandName;
  }
  // Whether the catalogue has what an event is about.
  const auto isThere = [&](BoundType kind, std::int32_t id) {
    const EntityStatic* entry = catalogue->getItemByID(id);
    switch (kind) {
      case BoundType::None:
      case BoundType::Number:
        return true;
      case BoundType::QuestStatic:
        return catalogue->quest(id) != nullptr;
      case BoundType::IslandStatic:
        return catalogue->island(id) != nullptr;
      case BoundType::MonsterStatic:  // or a building that is given what it wants to grow
        return dynamic_cast<const MonsterStatic*>(entry) || dynamic_cast<const StructureStatic*>(entry);
      case BoundType::StructureStatic:
        return dynamic_cast<const StructureStatic*>(entry) != nullptr;
      default:
        return entry != nullptr;
    }
  };
  const std::function<void(const QuestGoal&, const std::string&)> checkGoal = [&](const QuestGoal& goal,
                                                                                  const std::string& quest) {
    for (const QuestGoal& part : goal.goals) checkGoal(part, quest);
    if (!goal.isEvent()) return;
    const std::string event = nameOf(goal.eventName);
    EXPECT_NE(event, "") << "the event of a goal of " << quest;
    if (goal.eventOperator != QuestGoal::OperatorType::OpAny)
      EXPECT_TRUE(isThere(boundTypeOf(goal.eventName), static_cast<std::int32_t>(goal.value)))
          << quest << " asks for " << event << " " << goal.value;
  };
  for (const auto& list : {catalogue->quests.GetList(), catalogue->achievements.GetList()}) {
    for (const auto& quest : list) {
      items(quest->rewards, quest->name());
      EXPECT_EQ(std::ranges::count(quest->next, nullptr), 0) << quest->name();
      checkGoal(quest->goals, quest->name());
    }
  }

  const StoreCatalogConfiguration& store = data->IAPConfiguration;
  for (const auto& product : store.inventory) {
    item(product->entity, product->Id);
    EXPECT_GT(product->getPriceInCentsUSD(), 0) << product->Id;
  }
  EXPECT_EQ(store.getItems("COINS|diamonds").size(), 8u);
  EXPECT_EQ(store.getItems("").size(), store.inventory.size());
  EXPECT_EQ(store.AllSubscriptions().size() + store.AllNonSubscriptionPurchasableItems().size(),
            store.inventory.size());
  EXPECT_EQ(StoreCatalogConfiguration::AddItem()->platformBundles.size(), 8u);
  for (const auto& [id, offer] : data->Coupons->coupons) {
    for (const auto& bonus : offer->bonusItems) bag(*bonus, offer->name());
    for (const std::string& product : offer->validStrings.value_or(std::vector<std::string>()))
      EXPECT_TRUE(store.getItemById(product)) << product;
  }

  // The roles that rules rely on.
  const PlayerStateStatic& tuning = *catalogue->playerStaticState;
  for (const EntityStatic* role : std::initializer_list<const EntityStatic*>{
           tuning.coins, tuning.diamonds, tuning.xp, tuning.cave, tuning.rift, tuning.teleporter,
           tuning.whirlPool, tuning.wishingWell, tuning.deconstructor, tuning.castle, tuning.vault,
           tuning.boat, tuning.market, tuning.crystalSpawner, tuning.getHotel(1), tuning.getHotel(2)}) {
    EXPECT_TRUE(role);
  }
  EXPECT_TRUE(tuning.costumeTrunk && tuning.hatchery && tuning.breedingGround);
  EXPECT_TRUE(tuning.limboIsland && tuning.limboIsland->grids.contains(0));
  EXPECT_TRUE(tuning.firstPurchaseToken && tuning.lastTokenCollected && tuning.defaultOffer);
}

// The rift takes three kinds, and the beach has them.
TEST_F(ContentTest, EachCrystalLiesSomewhere) {
  const IslandStatic& home = *catalogue->island(homeIsland);
  for (const EntityStaticDbRef& crystal : {home.baseCrystal, home.polishedCrystal, home.carvedCrystal}) {
    EXPECT_TRUE(std::ranges::any_of(home.PlaceableLocations, [&](const auto& place) {
      return place.entity.Id() == crystal.Id();
    })) << crystal.Id();
  }
}

// The camera shows it growing before it goes on to the new land.
TEST_F(ContentTest, TheHatcheryGrowsWithTheLandAtHome) {
  std::int32_t slots = 1;
  for (const auto& [id, land] : catalogue->island(homeIsland)->grids) {
    if (land->UnlockAtLevel == 0) continue;
    const std::int32_t before = std::exchange(slots, newHatcherySlotCount(slots, land->UnlockAtLevel));
    EXPECT_GT(slots, before) << "at level " << land->UnlockAtLevel;
  }
}

// Else nobody could ever use it, and nothing would tell why.
TEST_F(ContentTest, EveryRecipeIsListed) {
  const PlayerStateStatic& tuning = *catalogue->playerStaticState;
  std::set<std::int32_t> listed{tuning.airshipRecipeDocking.Id(), tuning.airshipRecipeDeparting.Id(),
                                tuning.deconstructorDeconstructionRecipe.Id()};
  for (const auto& island : catalogue->islands.GetList()) {
    for (const auto& recipe : island->teleportRecipes) listed.insert(recipe.Id());
  }
  for (const auto& [id, entry] : catalogue->itemList()) {
    if (const auto* structure = dynamic_cast<const StructureStatic*>(entry.get())) {
      listed.insert(structure->upgradeRecipe.Id());
      for (const auto& recipe : structure->recipeBook.recipes) listed.insert(recipe.Id());
    } else if (const auto* table = dynamic_cast<const LootTableStatic*>(entry.get())) {
      for (const LootItemStatic& row : table->items) listed.insert(row.entity.Id());
    }
  }
  for (const auto& [id, entry] : catalogue->itemList()) {
    if (dynamic_cast<const RecipeStatic*>(entry.get()))
      EXPECT_TRUE(listed.contains(id)) << "no structure lists " << entry->entityName << ", " << id;
  }
}

// A child may take after either parent, and without its egg the duet would come to nothing.
TEST_F(ContentTest, WhoeverSingsDuetsHatches) {
  const StructureStatic& grove = *catalogue->playerStaticState->breedingGround;
  for (const EntityStatic* monster : catalogue->itemsOfType(EntityType::MONSTER)) {
    const std::int32_t kind = monster->databaseId;
    const bool hatches = findFertilizeRecipe(grove.recipeBook, kind) && findMonsterRecipe(kind);
    EXPECT_TRUE(monster->isLocked || hatches) << monster->entityName;
  }
}

// They are taught to feed with what their monsters wish for.
TEST_F(ContentTest, NewcomersAreAskedForMangosOnly) {
  for (const auto& item : GameStaticState::filterLevel(catalogue->itemsOfType(EntityType::GENERIC), 0, 1))
    EXPECT_TRUE(!item->includeInOrders || item->databaseId == mango) << item->entityName;
}

// A building comes with its level, and takes a moment to be paid for.
TEST_F(ContentTest, MonstersAskForWhatCanBeMade) {
  constexpr std::int32_t start = 1;
  for (const EntityStatic* item : catalogue->itemsOfType(EntityType::GENERIC)) {
    if (!item->includeInOrders) continue;
    const RecipeStatic* recipe = item->getRecipe();
    ASSERT_TRUE(recipe) << item->entityName;
    EXPECT_LE(recipe->level, item->level) << item->entityName;
    const StructureStatic* workshop = item->getStructureForRecipe(recipe);
    EXPECT_TRUE(workshop->level == start || workshop->level < item->level) << item->entityName;
  }
}

// Elsewhere they would cost as little as the first one at home.
TEST_F(ContentTest, EachBuildingIsSoldOnOneIsland) {
  for (const EntityStatic* building : catalogue->itemsOfType(EntityType::STRUCTURE)) {
    if (building->storeVisible) EXPECT_EQ(building->restrictedToIslands.size(), 1u) << building->entityName;
  }
}

// What is put away comes back from the shop, and so does what was won. What nobody may buy is locked.
TEST_F(ContentTest, EachDecorationCanBePutUp) {
  for (const EntityStatic* decoration : catalogue->itemsOfType(EntityType::DECORATION))
    EXPECT_TRUE(decoration->storeVisible) << decoration->entityName;
}

// The shop shows a decoration's element: whoever consists of nothing else is happier near it.
TEST_F(ContentTest, DecorationsPleaseTheMonstersOfTheirElement) {
  const auto monsters = catalogue->itemsOfType(EntityType::MONSTER);
  for (const EntityStatic* entry : catalogue->itemsOfType(EntityType::DECORATION)) {
    const auto genes = dynamic_cast<const DecorationStatic&>(*entry).getGenes();
    int friends = 0;
    for (const EntityStatic* singer : monsters) {
      const auto& monster = dynamic_cast<const MonsterStatic&>(*singer);
      if (genes.empty() || monster.getGenes() != genes) continue;
      ++friends;
      EXPECT_TRUE(contains(monster.monsterLikes, entry->databaseId, &EntityStaticDbRef::Id))
          << monster.entityName << " and " << entry->entityName;
    }
    EXPECT_EQ(friends > 0, !genes.empty()) << entry->entityName;
  }
}

// Whoever has built something tries it at once, before they collect what that has earned them.
TEST_F(ContentTest, WhatABuildingIsForIsAskedTogetherWithIt) {
  const auto quests = catalogue->quests.GetList();
  const auto isBuilding = [](const QuestGoal& goal) {
    return goal.eventName == QuestEventName::STRUCTURE_OWNED;
  };
  for (const auto& quest : quests) {
    if (quest->goals.goals.empty() || !std::ranges::all_of(quest->goals.goals, isBuilding)) continue;
    for (const QuestStatic* use : quest->next) {
      const auto givesBoth = [&](const auto& giver) {
        return std::ranges::count(giver->next, &*quest) && std::ranges::count(giver->next, use);
      };
      EXPECT_TRUE(std::ranges::any_of(quests, givesBoth)) << use->name();
    }
  }
}

TEST_F(ContentTest, WhatIslandsStartWithHasRoom) {
  for (const auto& island : catalogue->islands.GetList()) {
    for (const auto& [id, grid] : island->grids) {
      std::vector<bool> taken = grid->placeableTiles;
      for (const InitialEntityPlacement& placement : grid->initialEntities) {
        const auto* entity = dynamic_cast<const WorldEntityStatic*>(placement.entity.Object());
        ASSERT_TRUE(entity) << placement.entity.Id();
        for (int y = placement.y; y < placement.y + entity->getHeight(island->getDatabaseID()); ++y) {
          for (int x = placement.x; x < placement.x + entity->getWidth(island->getDatabaseID()); ++x) {
            ASSERT_TRUE(x < grid->width && y < grid->height) << entity->entityName;
            const std::size_t tile = static_cast<std::size_t>(y * grid->width + x);
            EXPECT_FALSE(taken[tile]) << entity->entityName << " at " << x << ", " << y;
            taken[tile] = true;
          }
        }
      }
    }
  }
}

// Its corner was closed ground before, so nothing stands there in any save.
TEST_F(ContentTest, TheBulletinBoardReachesWhoBeganWithoutIt) {
  constexpr std::int32_t board = 313, itsVersion = 17833;
  for (const int begunWith : {itsVersion - 1, itsVersion}) {
    game().gatherStaticData(begunWith);
    const auto beginner = std::make_shared<PlayerState>();
    setupServerStateForNewPlayer(beginner);
    EXPECT_EQ(beginner->findEntity(homeIsland, board) != nullptr, begunWith == itsVersion);
    const JsonObject save = beginner->toJson();

    game().gatherStaticData(itsVersion);
    const auto player = std::make_shared<PlayerState>(-1, save);
    addNewPlacements(player, game().getTime());
    std::set<std::int32_t> ids;
    std::vector<std::pair<std::int32_t, std::int32_t>> boards;
    for (const WorldEntityPtr& item : player->getInstanceItems()) {
      EXPECT_TRUE(ids.insert(item->instanceId).second) << item->instanceId;
      if (item->staticData.Id() == board) boards.emplace_back(item->x, item->y);
    }
    EXPECT_EQ(boards, (std::vector{std::pair(17, 0)})) << begunWith;
  }
}

// A key that is misspelt would be passed over in silence.
TEST_F(ContentTest, EveryKeyMeansSomething) {
  SourceContent content;
  const Value index = parseJson(readFile("content/catalogue/AllData.all_data.json"));
  const std::function<void(const Value&, const std::string&)> checkGoal = [&](const Value& goal,
                                                                              const std::string& where) {
    const JsonObject written = QuestGoal(JsonObject(goal)).toJson();
    for (const auto& [key, value] : goal.table()) {
      EXPECT_TRUE(key == "description" || written.containsKey(key))
          << '"' << key << "\" means nothing to a goal of " << where;
      if (key != "goals") continue;
      for (const Value& part : value.list()) checkGoal(part, where);
    }
  };
  const auto check = [&]<class T>(const char* kind, std::set<std::string> known) {
    for (const Type* type = &typeOf<T>(); type; type = type->base()) {
      for (const Type::Field& field : type->fields()) known.insert(field.name);
    }
    const Value* shared = index.table().find("shared")->table().find(kind);
    const Value files = *index.table().find(kind);
    for (const Value& file : files.isList() ? files.list() : List{files}) {
      const auto asset =
          std::dynamic_pointer_cast<DataAsset>(content.asset(file.text(), typeOf<DataAsset>()));
      for (const Value& own : asset->value().list()) {
        const Value definition = shared ? withShared(*shared, own) : own;
        const JsonObject written = recordBuilder(*T::Create(-1, JsonObject(definition))).build();
        const std::string where = written.getString("name").value_or("") + " in " + file.text();
        for (const auto& [key, value] : definition.table()) {
          EXPECT_TRUE(known.contains(key) || written.containsKey(key))
              << '"' << key << "\" means nothing to " << where;
        }
        if (const Value* goals = definition.table().find("goals")) checkGoal(*goals, where);
      }
    }
  };
  check.operator()<XPTable>("xpTables", {});
  check.operator()<MonsterGene>("monster_genes", {});
  check.operator()<EntityStatic>("items", {});
  check.operator()<HiddenObjectStatic>("hidden_objects", {});
  check.operator()<SeasonalCheerStatic>("seasonal_cheers", {});
  check.operator()<LootBagStatic>("loot_bags", {});
  check.operator()<DecorationStatic>("decorations", {});
  check.operator()<SpinnerBoardStatic>("spinnerBoards", {});
  check.operator()<MonsterStatic>("monsters", {"islands"});
  check.operator()<LootTableStatic>("loot_tables", {});
  check.operator()<RecipeStatic>("recipes", {});
  check.operator()<ChromaticFragmentStatic>("fragments", {});
  check.operator()<StructureStatic>("structures", {});
  check.operator()<IslandStatic>("islands", {"Icon", "MapIcon", "useCustomMapEntry", "customMapTemplate",
                                             "IslandLevelTemplate", "MidiDataFile"});
  check.operator()<PortraitStatic>("portraits", {});
  check.operator()<Offer>("offers", {});
  check.operator()<TokenStatic>("tokens", {});
  check.operator()<PurchasableItem>("products", {});
  check.operator()<QuestStatic>("quests", {"dName"});
  check.operator()<QuestStatic>("achievements", {"dName"});
}

// It knows a thing by its recipe of the lowest level, and obstacles leave planks and bricks behind, too.
TEST_F(ContentTest, TheUnmakerTakesWhatItLists) {
  const auto* unmaker =
      dynamic_cast<const StructureStatic*>(catalogue->playerStaticState->deconstructor.Object());
  for (const RecipeStatic* recipe : unmaker->recipeBook.recipes)
    EXPECT_EQ(recipe->rewards.front()->entity->getRecipe(), recipe) << recipe->entityName;
}

TEST_F(ContentTest, NoWishIsInVain) {
  const auto* well = dynamic_cast<const StructureStatic*>(catalogue->playerStaticState->wishingWell.Object());
  for (const RecipeStatic* wish : well->recipeBook.recipes) {
    EXPECT_TRUE(std::ranges::any_of(wish->rewards, [](const InventoryEntityPtr& reward) {
      return reward->entity->inventoryVisible && reward->entity->getType() != EntityType::LOOT_TABLE;
    })) << wish->entityName;
  }
}

TEST_F(ContentTest, EveryTextIsWritten) {
  MTFLocalizationGlobal::Manager().Load("start", contentTexts(), false);
  const auto check = [&](const std::string& key, const std::string& where = "") {
    if (!key.empty()) EXPECT_TRUE(VykLocalization::hasString(key)) << "there is no text " << key << where;
  };
  // Elsewhere menus show what a recipe makes, not how it is called.
  std::set<std::int32_t> named;
  for (const auto& role :
       {catalogue->playerStaticState->wishingWell, catalogue->playerStaticState->whirlPool}) {
    const auto* place = dynamic_cast<const StructureStatic*>(role.Object());
    for (const auto& recipe : place->recipeBook.recipes) named.insert(recipe.Id());
  }
  for (const auto& [id, entry] : catalogue->itemList()) {
    if (entry->getType() == EntityType::LOOT_TABLE) continue;  // nobody sees them
    if (dynamic_cast<const RecipeStatic*>(entry.get()) && !named.contains(id)) continue;
    check(entry->entityName);
    check(entry->description);
  }
  for (const auto& product : data->IAPConfiguration.inventory) check(product->name());
  for (const auto& island : catalogue->islands.GetList()) {
    check(island->islandName);
    check(island->description);
  }
  const std::function<void(const QuestGoal&)> checkGoal = [&](const QuestGoal& goal) {
    check(goal.description);
    for (const QuestGoal& part : goal.goals) checkGoal(part);
  };
  for (const auto& list : {catalogue->quests.GetList(), catalogue->achievements.GetList()}) {
    for (const auto& quest : list) {
      if (!quest->hasProperty(QuestStatic::PROP_VISIBLE)) continue;
      check(quest->Title());
      check(quest->description);
      checkGoal(quest->goals);
    }
  }

  // In templates and buttons whatever looks like a key is one, but for what is handed to operations and to
  // the device.
  const std::function<void(const Value&, const std::string&)> checkAll = [&](const Value& value,
                                                                             const std::string& file) {
    const auto isOfKey = [](char c) { return c == '_' || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); };
    if (value.isText() && value.text().find('_') != std::string::npos &&
        std::ranges::all_of(value.text(), isOfKey))
      check(value.text(), " in " + file);
    if (value.isList()) {
      for (const Value& element : value.list()) checkAll(element, file);
    }
    if (value.isTable()) {
      for (const auto& [key, member] : value.table()) {
        if (key != "with" && key != "notificationKey") checkAll(member, file);
      }
    }
  };
  for (const auto& file : std::filesystem::recursive_directory_iterator("content")) {
    const std::string path = file.path().string();
    if (path.ends_with(".template.json") || path.ends_with(".context_button.json"))
      checkAll(parseJson(readFile(file)), path);
  }
}

TEST_F(NumbersTest, StructuresGetDearer) {
  const auto player = std::make_shared<PlayerState>();
  setupServerStateForNewPlayer(player);
  game().setPlayer(player);
  const EntityStatic& farm = *catalogue().getItemByID(320);
  const auto place = [&] {
    auto made = createEntityInstanceFromStatic(farm, player->myGlobalRNG, player->generateInstanceId());
    made->internalSetPosition(1, 0, 0, 0, false);
    player->addInstanceItem(made);
    return made;
  };
  EXPECT_EQ(farm.getCalculatedCoinValue(), 20);  // a new player has one
  place();
  place()->setSpecialAcquisition(true);  // a gift, which does not count
  EXPECT_EQ(farm.getCalculatedCoinValue(), 60);
  for (int i = 0; i < 3; ++i) place();
  EXPECT_EQ(farm.getCalculatedCoinValue(), 20 + 60 + 150 + 400);
}

TEST_F(NumbersTest, TablesForSpreadsheets) {
  const std::string recipes = catalogue().generateRecipeCSV();
  EXPECT_TRUE(recipes.starts_with("stucture, structureID, recipe"));
  EXPECT_NE(recipes.find("\nFARM,320,RECIPE_MANGO,1100,1,15,GENERIC,False,COINS,2,xx,0,xx,0,xx,0,MANGO,1,"
                         "EXPERIENCE,1,xx,0,xx,0\n"),
            recipes.npos);
  EXPECT_NE(recipes.find("\nnull,null,RECIPE_TELEPORT_1,"), recipes.npos);
  EXPECT_NE(catalogue().generateStructureCSV().find("\nMAILBOX,308,1,0,x,False,0,0\n"), std::string::npos);
  EXPECT_NE(catalogue().generateItemCSV().find("\nMANGO,50,1,"), std::string::npos);
  EXPECT_NE(catalogue().generateRecipeBooksCSV().find("\nVAULT,306,xx,0\n"), std::string::npos);
  EXPECT_NE(catalogue().generateLootTableCSV().find("\nLOOT_SHARDS,530,FRAGMENT_RED,230,40,"),
            std::string::npos);
}

// Every kind of damage ends in an error that callers can catch, or does no harm.
TEST_F(ContentTest, DamagedJsonIsRefusedOrHarmless) {
  const std::string text = catalogue->toJson().ToString();
  std::mt19937 random(1);
  const auto below = [&](std::size_t end) { return random() % end; };
  int refused = 0;
  for (int round = 0; round < 150; ++round) {
    const Value root = readJson(text);
    Value at = root;
    for (int depth = 0; depth < 8; ++depth) {
      Value* child = nullptr;
      if (at.isTable() && !at.table().empty()) {
        const std::string key(at.table().members()[below(at.table().size())].first);
        child = at.table().find(key);
      } else if (at.isList() && !at.list().empty()) {
        child = &at.list()[below(at.list().size())];
      }
      if (!child) break;
      if (below(3) == 0 || !(child->isTable() || child->isList())) {
        const Value wrong[] = {
            {}, -1, std::int64_t{1} << 40, 1e300, "x", Value(List()), Value(Table()), true, 2'000'000'000};
        *child = wrong[below(std::size(wrong))];
        break;
      }
      at = *child;
    }
    try {
      const auto damaged = std::make_shared<GameStaticState>(-1, JsonObject(root));
      GameServerState::Instance().staticData = damaged;
      damaged->checkVersionAvailability();
      damaged->hackItemLevelsFromRecipes();
      damaged->generateStructureCSV();
    } catch (const Error&) {
      ++refused;
    }
  }
  EXPECT_GT(refused, 10);
}

// --- out of a bundle

class AllDataTest : public DeliveryTest {
 public:
  void install(bool isWhole) {
    BundleWriter bundle("catalogue");
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/catalogue")) {
      if (!file.is_regular_file() || (!isWhole && file.path().stem() == "loot")) continue;
      auto path = std::filesystem::relative(file.path(), "content").replace_extension();
      const bool isAllData = path.extension() == ".all_data";
      bundle.add(path.replace_extension().string(), isAllData ? "all_data" : "data", readFile(file.path()));
    }
    BundleWriter pictures("island");
    for (const char* name : {"palm", "drum", "mushroom"}) {
      const std::string path = std::string("island/") + name;
      pictures.add(path, "texture", encodePng({IVec2(1), std::vector<Color32>(1)}), {}, {{path, Table()}});
    }
    std::set<std::string> names;  // monsters may share an egg
    const Value monsters = parseJson(readFile("content/catalogue/monsters.json"));
    for (const Value& monster : monsters.list()) names.insert(monster.table().find("Egg")->text());
    std::vector<BundleWriter::Sprite> eggs;
    for (const std::string& name : names) eggs.push_back({name, Table()});
    BundleWriter hatchery("hatchery");
    hatchery.add("hatchery/eggs", "texture", encodePng({IVec2(1), std::vector<Color32>(1)}), {}, eggs);
    BundleWriter sounds("sounds");  // one stands for all that the index names
    std::set<std::string> named;
    const auto bytes = readFile("content/catalogue/AllData.all_data.json");
    const std::string index(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    for (std::size_t at = 0; (at = index.find("sounds/", at)) != std::string::npos; ++at) {
      named.insert(index.substr(at, index.find('"', at) - at));
    }
    for (const auto& name : named) sounds.add(name, "sound", readFile("content/sounds/tap.ogg"));
    // First in the engine that lists what the bundle holds.
    registerCatalogueKinds(engine->assets().kinds());
    package(17831, {{"catalogue", {bundle.write()}},
                    {"island", {pictures.write()}},
                    {"hatchery", {hatchery.write()}},
                    {"sounds", {sounds.write()}}});
    registerCatalogueKinds(engine->assets().kinds());
    finish(manager().Startup());
    finish(manager().UpdateDLC(17831, ""));
    ASSERT_EQ(manager().error, DLCError::None);
  }
  void load() {
    finish(manager().startRoutine(AllData::PerformLoad(ObjectRef<AllData>(AllData::SettingsAssetPath))));
  }
  ~AllDataTest() override { GameServerState::Initialize(); }
};

TEST_F(AllDataTest, TheCatalogueStandsOnceItIsLoaded) {
  GameServerState::Initialize();
  install(true);
  load();
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  ASSERT_TRUE(catalogue) << fmt::format("{}", fmt::join(log, "\n"));
  EXPECT_EQ(GameServerState::Instance().getStaticDataVersion(), 17831);
  EXPECT_EQ(catalogue->monster(200)->getWidth(1), 2);
  EXPECT_EQ(catalogue->islandContainer(1)->Icon, SpriteRef("hud/map/tumble_isle"));
}

TEST(MonsterDataIslandRef, VariantsShareTheBundleOfTheirOriginal) {
  EXPECT_EQ(MonsterDataIslandRef::SharedBundleName("pip_chromatic_red_chromatic.bundle"), "pip.bundle");
  EXPECT_EQ(MonsterDataIslandRef::SharedBundleName("pip.bundle"), "");
  EXPECT_EQ(MonsterDataIslandRef::SharedBundleName(""), "");
}

TEST_F(AllDataTest, ABundleStaysWhileAnybodyUsesIt) {
  package(1,
          {{"pip", textBundle("pip", "shown")}, {"pip_chromatic_red", textBundle("pip_chromatic_red", "")}});
  finish(manager().Startup());
  finish(manager().UpdateDLC(1, ""));
  const ObjectRef<MonsterDataIsland> original("pip/text"), variant("pip_chromatic_red/text");
  finish(manager().LoadBundleAsync("pip.bundle", false));
  const auto shown = manager()["pip.bundle"]->getBundle()->load<BytesAsset>("pip/text");
  ASSERT_TRUE(shown);
  MonsterDataIslandRefList menu, view;
  menu.Add(original);
  menu.Add(variant);
  view.Add(variant);
  auto& counter = MonsterDataIslandRef::Counter;
  EXPECT_EQ(counter["pip.bundle"], 3);
  EXPECT_EQ(counter["pip_chromatic_red.bundle"], 2);
  menu.Unload();
  EXPECT_EQ(counter["pip.bundle"], 1);
  view.Unload();
  view.Unload();
  EXPECT_TRUE(counter.empty());
  EXPECT_FALSE(manager().IsBundleLoaded("pip.bundle"));
  EXPECT_EQ(shown->text(), "shown") << "to others it stays";
  MonsterDataIslandRef::RemoveCount(original);  // nobody has it
  EXPECT_TRUE(counter.empty());
}

TEST_F(AllDataTest, WithoutItThePlayerCanTryAgain) {
  GameServerState::Initialize();
  install(false);
  load();
  EXPECT_FALSE(GameServerState::Instance().getStaticData());
  EXPECT_NE(manager().error, DLCError::None);
}

}  // namespace
}  // namespace quav
