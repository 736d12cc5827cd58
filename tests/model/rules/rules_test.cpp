#include <cmath>
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/content_ids.h"
#include "model/game/server_command.h"
#include "model/rules/quests/quest_manager.h"

#include "model/content_game.h"
#include "model/player/coupon_list.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/new_player.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/profile.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

struct RulesTest : testing::Test, ContentGame {
  RulesTest() { game().setPlayer(newPlayer()); }
  static std::shared_ptr<PlayerState> newPlayer() {
    auto made = std::make_shared<PlayerState>();
    setupServerStateForNewPlayer(made);
    return made;
  }
  PlayerState& player() { return *game().activePlayer; }
  template <class T = WorldEntity>
  std::shared_ptr<T> place(std::int32_t kind, std::int32_t islandId = homeIsland, std::int32_t x = 0) {
    const WorldEntityPtr made =
        createEntityInstanceFromStatic(*entry(kind), player().myGlobalRNG, player().generateInstanceId());
    made->internalSetPosition(islandId, 0, x, 0, false);
    player().addInstanceItem(made);
    return std::dynamic_pointer_cast<T>(made);
  }
  static const EntityStatic* entry(std::int32_t id) { return catalogue().getItemByID(id); }
  static std::int32_t idOf(const EntityStatic* found) { return found ? found->getDatabaseID() : 0; }
};

// --- new players

TEST_F(RulesTest, MonstersComeWithOrdersAndTheAirshipLeaves) {
  for (const WorldEntityPtr& entity : player().getInstanceItems()) {
    const QuestPtr order = getOrder(*entity);
    EXPECT_EQ(order != nullptr, entity->getObjectType() == EntityType::MONSTER);
    if (order) EXPECT_EQ(order->timer.start, game().getTime());
  }
  const auto ship = place<Structure>(airship);
  QuestManager::Instance().boatOrderIsReady(player(), *ship, game().getTime());
  EXPECT_EQ(ship->craftingQueue.specializedData, std::vector<std::int32_t>{2});
  EXPECT_EQ(ship->craftingQueue.getTotalSecondsAtIndex(0), 64800);
}

TEST_F(RulesTest, HatcheriesGrowWithThePlayer) {
  EXPECT_EQ(newHatcherySlotCount(1, 5), 2);
  EXPECT_EQ(newHatcherySlotCount(1, 0), 1);
  EXPECT_EQ(newHatcherySlotCount(9, 30), 9);
}

// --- whom the screens show

TEST_F(RulesTest, ProfilesAreOfWhomTheScreensShow) {
  const auto visited = newPlayer();
  visited->info.userId = "friend";
  visited->info.friendCode = "F-1";
  visited->inventory.internalFindItem(coins)->count = 7;
  const auto definition = std::make_shared<QuestStatic>();
  definition->goals.description = "Sing";
  const QuestPtr part = Quest::Create(definition);
  visited->addOrder(-3, part);
  game().uiPlayer = visited;
  EXPECT_EQ(getPlayerUserID() + getPlayerFriendCode(), "friendF-1");
  EXPECT_EQ(getPlayerItem(coins), 7);
  EXPECT_EQ(getUIDynamicQuest(-3), part);
  EXPECT_EQ(part->Description(), "Sing");
  updatePlayerName("Ann");
  EXPECT_EQ(game().activePlayer->info.displayName + visited->info.displayName, "Ann");

  game().uiPlayer = nullptr;
  EXPECT_EQ(getPlayerUserID() + getPlayerFriendCode(), "MISSING_USER_IDMISSING_PLAYER");
  EXPECT_EQ(shownProfile().displayName, "");
  EXPECT_EQ(getUIDynamicQuest(-3), nullptr);
}

TEST_F(RulesTest, TheServerSaysWhichOffersThereAre) {
  const auto offer = [](std::int32_t id) {
    auto made = std::make_shared<Offer>();
    made->databaseId = id;
    return made;
  };
  game().couponList = nullptr;  // it has not said anything yet
  addCoupon(offer(70));
  EXPECT_THROW(addCoupon(offer(70)), ArgumentError);
  setCoupons(12, {{71, offer(71)}, {72, offer(72)}});
  removeCoupon(72);
  removeCoupon(73);
  EXPECT_EQ(getCouponsVersionId(), 12);
  EXPECT_TRUE(findCoupon(71));
  EXPECT_FALSE(findCoupon(70) || findCoupon(72));
}

// --- placing

TEST_F(RulesTest, PlacesAreChecked) {
  using enum ValidationCode;
  player().addIslandPopulated(otherIsland, game().getTime());
  const auto inTheWay = place(pipfrond, homeIsland, 12);
  struct Case {
    std::int32_t what, island, grid, x, y;
    ValidationCode code;
  };
  for (const Case& one : {
           Case{coins, homeIsland, 0, 0, 0, PLACING_INVALID_ITEM_TYPE},
           Case{pipfrond, 0, 0, 5, 5, INVALID_LOCATION},
           Case{pipfrond, 99, 0, 5, 5, INVALID_ISLAND},
           Case{pipfrond, homeIsland, 0, -1, -1, INVALID_LOCATION},
           Case{pipfrond, homeIsland, 0, -1, 5, INVALID_GRID_SPACE},
           Case{pipfrond, homeIsland, 0, 12, 0, INVALID_GRID_SPACE},
           Case{pipfrond, homeIsland, 99, 5, 5, REQUIREMENTS_NOT_MET},
       }) {
    EXPECT_EQ(canPlaceItem(player(), one.what ? entry(one.what) : nullptr, one.island, one.grid, one.x, one.y,
                           false),
              one.code)
        << one.what << " " << one.x << " " << one.y;
  }
  EXPECT_EQ(canMoveItem(player(), inTheWay.get(), homeIsland, 0, 12, 0, false), SUCCESS);
  EXPECT_EQ(IsEntityValidOnIsland(entry(pipfrond), 0), INVALID_ISLAND);
  game().staticDataVersion = 14750;
  EXPECT_EQ(IsEntityValidOnIsland(entry(pipfrond), 0), SUCCESS);
}

TEST_F(RulesTest, LongThingsFitOneWayRound) {
  for (const WorldEntityPtr& entity : player().getIslandItems(homeIsland))
    player().removeInstanceItem(entity);
  DecorationStatic& bench = *catalogue().decoration(decoration);
  bench.width = 4;
  bench.height = 1;
  const auto grid = player().getIslandByID(homeIsland)->getGridByID(0);
  std::int32_t x = 0, y = 0;
  while (!grid->isOpen(x, y, 4, 4, false, 0)) {
    if (++x + 4 > grid->getWidth()) x = 0, ++y;
    ASSERT_LE(y + 4, grid->getHeight());
  }
  const WorldEntityPtr below = createEntityInstanceFromStatic(bench, player().myGlobalRNG, 999);
  below->internalSetPosition(homeIsland, 0, x, y + 1, false);
  player().addInstanceItem(below);
  const auto fits = [&](std::int32_t tileX, bool isFlipped) {
    return canPlaceItem(player(), &bench, homeIsland, 0, tileX, y, isFlipped) == ValidationCode::SUCCESS;
  };
  EXPECT_TRUE(fits(x, false));
  EXPECT_FALSE(fits(x, true));
  EXPECT_FALSE(fits(x + 3, true));
  EXPECT_EQ(canMoveItem(player(), below.get(), homeIsland, 0, x, y, true), ValidationCode::SUCCESS);
}

TEST_F(RulesTest, OnlyTheCoreIslandRunsOutOfBeds) {
  ASSERT_GT(bedCount(player(), homeIsland), 0);
  const auto* kind = dynamic_cast<const MonsterStatic*>(entry(pipfrond));
  while (HasEnoughBed(player(), kind, homeIsland) == ValidationCode::SUCCESS) {
    ASSERT_LE(usedBeds(player(), homeIsland) + kind->beds, bedCount(player(), homeIsland));
    place(pipfrond);
  }
  EXPECT_EQ(HasEnoughBed(player(), kind, homeIsland), ValidationCode::INSUFFICIENT_BEDS);
  EXPECT_EQ(HasEnoughBed(player(), kind, otherIsland), ValidationCode::SUCCESS);
}

// --- recipes

TEST_F(RulesTest, RecipesAreFound) {
  const auto ground = place<Structure>(breedingGround);
  const auto first = place<Monster>(bombu), second = place<Monster>(pipfrond);
  EXPECT_EQ(findBreedRecipe(*ground, first.get(), second.get()), nullptr);  // too young
  first->setLevel(5);
  second->setLevel(5);
  EXPECT_EQ(idOf(findBreedRecipe(*ground, first.get(), second.get())), 1200);
  EXPECT_EQ(findBreedRecipe(*ground, first.get(), nullptr), nullptr);
  EXPECT_EQ(findMonsterRecipe(pipfrond)->rewards[0]->getDatabaseID(), pipfrond);
  EXPECT_EQ(findHarvestRecipe(*first, {second.get()}), nullptr);
  const RecipeStatic* rift = findRiftRecipe(catalogue().structure(311), pipfrond);
  EXPECT_EQ(idOf(rift), 1401);
  const LootTableStatic* monsters = findRiftLootTable(rift);
  ASSERT_TRUE(monsters);
  const RecipeStatic* failure = findRiftFailRecipe(*monsters);
  EXPECT_TRUE(!failure || !findRiftMonster(*failure));
}

TEST_F(RulesTest, TheLastRecipeOfACaveCounts) {
  StructureStatic& kind = *catalogue().structure(tuning().cave.Id());
  const auto cave = place<Structure>(kind.getDatabaseID());
  const auto explorer = place<Monster>(pipfrond);
  const RecipeStatic* before = findCaveRecipe(*cave, *explorer);
  ASSERT_TRUE(before);
  const auto later = std::make_shared<RecipeStatic>();
  later->databaseId = 99999;
  later->requirements = before->requirements;
  game().getStaticData()->addRecipe(later);
  kind.recipeBook.recipes.emplace_back(later.get());
  EXPECT_EQ(findCaveRecipe(*cave, *explorer), later.get());
}

// --- what things are worth

TEST_F(RulesTest, DiamondsBuyWhatIsMissing) {
  const auto cost = [&](std::int32_t id, std::int64_t count) {
    return entityDiamondCost(player(), *entry(id), count, homeIsland);
  };
  EXPECT_EQ(cost(pipfrond, 0), 999);
  EXPECT_EQ(cost(pipfrond, 1), 99999);
  EXPECT_EQ(cost(pipfrond, 2), 0);
  EXPECT_EQ(cost(castle, 1), 99999);
  EXPECT_EQ(cost(mango, 0), 0);
  const double value = entry(mango)->getCalculatedDiamondValue();
  EXPECT_EQ(cost(mango, 1), std::ceil(static_cast<float>(value)));
  EXPECT_EQ(cost(mango, 5), std::ceil(1 + static_cast<double>(static_cast<float>(value * 5))));
  const EntityStatic* crystal = catalogue().island(homeIsland)->polishedCrystal;
  ASSERT_TRUE(crystal);
  EXPECT_EQ(cost(crystal->getDatabaseID(), 3), 450);
}

TEST_F(RulesTest, WhatIsMissingHasAPriceUnlessItCannotBeBought) {
  player().inventory.internalSetItem({mango, 3});
  const InventoryEntityList wanted = {
      std::make_shared<InventoryEntity>(mango, 8), std::make_shared<InventoryEntity>(coins, 1),
      std::make_shared<InventoryEntity>(pipfrond, 2), std::make_shared<InventoryEntity>(999'999, 1)};
  const InventoryEntityList missing = missingItems(player(), wanted);
  ASSERT_EQ(missing.size(), 3u);
  EXPECT_EQ(missing[0]->count, 5);
  const InventoryEntityList toBuy = missingItemsToBuy(player(), wanted);
  ASSERT_EQ(toBuy.size(), 1u);
  EXPECT_EQ(toBuy[0]->getDatabaseID(), mango);
  const std::int32_t price = entityDiamondCost(*entry(mango), 5);
  EXPECT_EQ(missingDiamondCost(toBuy), price);
  EXPECT_EQ(missingDiamondCost(missing), price + 2 * 99999);
}

TEST_F(RulesTest, TheAirshipDocksWithoutAnOrder) {
  const auto ship = place<Structure>(airship);
  registerDynamicQuests(
      player(),
      {{ship->instanceId, Quest::Create(std::shared_ptr<const QuestStatic>(QuestStatic::Create()))}});
  dockAirship(player(), *ship, game().getTime());
  EXPECT_FALSE(getOrder(*ship));
  EXPECT_EQ(ship->craftingQueue.specializedData, std::vector{1});
  ASSERT_TRUE(ship->craftingQueue.peek());
  EXPECT_EQ(ship->craftingQueue.peek()->totalTime, tuning().boatOrderTimer);
}

TEST_F(RulesTest, MonstersMakeCoinsForADay) {
  const auto monster = place<Monster>(pipfrond);
  EXPECT_TRUE(coinsEarned(*monster, game().getTime()).empty());  // without an order
  registerDynamicQuests(player(), QuestManager::Instance().createQuestOrder(player(), *monster, homeIsland));
  getOrder(*monster)->timer.start = game().getTime();
  const auto after = [&](std::int64_t hours) {
    ServerTime when = game().getTime();
    when.addTime(hours * millisPerHour);
    return coinsEarned(*monster, when).at(0)->count;
  };
  const std::int64_t day = after(24);
  EXPECT_GT(day, 0);
  EXPECT_EQ(after(48), day);
  EXPECT_EQ(after(12), day / 2);
  EXPECT_EQ(after(-5), 0);
  monster->cacheCoins(3);
  EXPECT_EQ(after(-5), 3);
  monster->addLikedItem(mango);
  EXPECT_EQ(after(12), day * 9 / 16 + 3);  // each liked thing counts for an eighth more
}

TEST_F(RulesTest, MenusKnowHowFarAQueueIs) {
  const auto structure = place<Structure>(breedingGround);
  CraftingQueue& queue = structure->craftingQueue;
  const auto after = [&](std::int32_t seconds) {
    ServerTime when = game().getTime();
    when.addSeconds(seconds);
    const CraftingProgress progress = craftingProgress(*structure, when);
    return fmt::format("{} done, {} of {} s since {}", progress.complete, progress.currentRequired,
                       progress.totalRequired, game().getTime().elapsedSeconds(progress.currentStart));
  };
  queue.isSeparateTimer = false;
  queue.addQueue(1, 60, game().getTime());
  queue.addQueue(2, 30, game().getTime());
  EXPECT_EQ(after(0), "0 done, 60 of 90 s since 0");
  EXPECT_EQ(after(60), "1 done, 60 of 90 s since 0");
  EXPECT_EQ(after(70), "1 done, 30 of 90 s since 60");
  queue.isSeparateTimer = true;
  EXPECT_EQ(craftingProgress(*structure, game().getTime()).totalRequired, 0);
  EXPECT_EQ(after(30).substr(0, 6), "1 done");
}

TEST_F(RulesTest, TheOldestOfEachKindStandsForIt) {
  const auto first = place<Monster>(bombu, otherIsland), second = place<Monster>(bombu, otherIsland, 1);
  const auto other = place<Monster>(pipfrond, otherIsland, 2);
  EXPECT_EQ(getEntityCoinCollectionLookup(player(), otherIsland),
            (std::map<std::int32_t, WorldEntityPtr>{{bombu, first}, {pipfrond, other}}));
}

TEST_F(RulesTest, DeconstructingKeepsItsPreviewsWord) {
  const auto structure = place<Structure>(castle);  // any queue will do
  const RecipeStatic* made = nullptr;
  for (const auto& recipe : catalogue().recipes.GetList()) {
    if (recipe->rewards.size() == 2 && recipe->rewards[0]->getDatabaseID() == 54) made = recipe.get();
  }
  ASSERT_TRUE(made);
  structure->craftingQueue.specializedData = {made->getDatabaseID()};
  structure->craftingQueue.useSeed(5);
  const auto draw = [&](bool isReal) {
    return JsonArray(asJson(deconstructorCollect(player(), *structure, isReal).rewards)).toString();
  };
  const RNG before = structure->craftingQueue.rng;
  const auto preview = draw(false);
  EXPECT_EQ(preview, "[[143, 1]]");
  EXPECT_EQ(draw(false), preview);
  EXPECT_EQ(structure->craftingQueue.rng, before);
  EXPECT_EQ(draw(true), preview);
  EXPECT_NE(structure->craftingQueue.rng, before);
  structure->craftingQueue.specializedData = {};
  EXPECT_THROW(deconstructorCollect(player(), *structure, true), RangeError);
}

// --- offers

struct Purchase : ServerCommand {
  std::int32_t commandType() const override { return 77; }
  std::string commandName() const override { return "purchase"; }
  void internalProcess(PlayerState&, MetricsData&) override {}
};

TEST_F(RulesTest, TheOfferThatEndsFirstIsUsedFirst) {
  const auto add = [&](std::int32_t id, std::int64_t end, std::int32_t gold) {
    const auto offer = Offer::Create(-1, getCoupon(1).toJson().build());
    offer->databaseId = id;
    offer->commands = {77};
    offer->validTime = EventTimer({}, end ? ServerTime(start + end) : ServerTime());
    offer->goldMultiplier = gold;
    game().couponList->addCoupon(offer);
    return offer;
  };
  Purchase command;
  command.when = game().getTime();
  const auto best = [&] { return findBestOffer(command, false).getDatabaseID(); };
  const auto strongest = [&] {
    return findStrongestOffer(command, CouponType::GOLD_MULTIPLIER, false).getDatabaseID();
  };
  EXPECT_EQ(best(), 1);
  add(10, 9'000'000, 150);
  add(11, 8'999'300, 200);  // less than a second sooner
  EXPECT_EQ(best(), 10);
  EXPECT_EQ(strongest(), 11);
  add(12, 5'000'000, 120)->manual = true;
  EXPECT_EQ(best(), 10);
  add(13, 4'000'000, 110);
  EXPECT_EQ(best(), 13);
  EXPECT_EQ(strongest(), 11);
  const auto bonus = std::make_shared<InventoryEntity>(mango, 2);
  const InventoryEntityList raised =
      rewardApplyCoupon({std::make_shared<InventoryEntity>(coins, 1000), bonus}, getCoupon(10));
  EXPECT_EQ(raised[0]->count, 1500);
  EXPECT_EQ(raised[1], bonus);
  EXPECT_EQ(costApplyCoupon(raised, getCoupon(10))[0]->count, 1000);
}

TEST_F(RulesTest, OffersAreFoundByTheirToken) {
  const auto& token = requireDefinition<TokenStatic>(483);
  const auto found = [&] { return findActiveOffersForToken(token); };
  const auto offer = game().couponList->coupons.at(4);
  EXPECT_EQ(found(), std::vector<const Offer*>{offer.get()});
  offer->validTime = EventTimer({}, ServerTime(start - 1));
  EXPECT_TRUE(found().empty());
  offer->validTime = {};
  offer->disabled = true;
  EXPECT_TRUE(found().empty());
}

TEST_F(RulesTest, BeforeAnyOffersComeOneChangesNothing) {
  game().couponList = nullptr;
  Purchase command;
  command.when = game().getTime();
  EXPECT_TRUE(command.offer().applies(command));
  EXPECT_EQ(xpForValue(40, command.offer()), 1);
  EXPECT_EQ(xpForValue(250, command.offer()), 2);
}

}  // namespace
}  // namespace quav
