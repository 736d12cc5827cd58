#include "tools/evening/simulated_player.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <set>

#include "base/containers.h"
#include "client/automatic_commands.h"
#include "client/neighbours/made_up_answers.h"
#include "client/neighbours/made_up_market.h"
#include "client/neighbours/made_up_rifts.h"
#include "commands/breeding/breeding.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/crafting/selling.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/collecting.h"
#include "commands/entities/selling.h"
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/exploring/teleporting.h"
#include "commands/inventory/items.h"
#include "commands/islands/land.h"
#include "commands/mail/mail.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/orders/ordering.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/star_chart/star_chart.h"
#include "commands/structures/slots.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/server_command_queue.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/new_player.h"
#include "model/rules/order_completion.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "model/rules/space.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"
#include "tools/evening/wishes.h"

namespace quav {
namespace {

constexpr std::int64_t forSeeds = 20;  // coins that nobody spends on anything else

bool shareGene(const Monster& one, const Monster& other) {
  const auto genes = one.getMonsterStatic()->getGenes();
  return std::ranges::any_of(other.getMonsterStatic()->getGenes(),
                             [&](const MonsterGene* gene) { return contains(genes, gene); });
}

// Goals and the odds in the menu tell which pair may bring somebody whom nobody has heard yet.
bool mayBringNews(const PlayerState& player, const Structure& nest, const Monster& one,
                  const Monster& other) {
  const InventoryEntity* result = product(findBreedRecipe(nest, &one, &other));
  const auto* chances = result ? dynamic_cast<const LootTableStatic*>(result->entity.Object()) : nullptr;
  return chances && std::ranges::any_of(chances->items, [&](const LootItemStatic& row) {
           return row.entity.Object() && countEntities(player, *row.entity.Object(), coreIslandId()) == 0;
         });
}

}  // namespace

SimulatedPlayer::SimulatedPlayer(ManualClock& clock, std::int32_t seed, bool buysAtStalls)
    : clock_(clock), chance_(RNG::create(seed)), pace_(chance_.randd(1, 2.5)), buysAtStalls_(buysAtStalls) {
  const auto newcomer = std::make_shared<PlayerState>();
  newcomer->myGlobalRNG = RNG::create(seed);
  newcomer->questRNG = newcomer->myGlobalRNG.createRNG();
  newcomer->serverRNG = newcomer->myGlobalRNG.createRNG();
  setupServerStateForNewPlayer(newcomer);
  newcomer->info.tutorialComplete = true;
  giveUpgradeOrders(newcomer);
  game().resetPlayerState(newcomer->deepCopy());
}

void SimulatedPlayer::play(double minutes) {
  constexpr double glance = 6;  // seconds, until they look again
  const double end = seconds_ + minutes * 60;
  bool isWaiting = false;
  askForDailyGoals();
  while (seconds_ < end) {
    if (doSomething()) {
      isWaiting = false;
      continue;
    }
    if (!isWaiting) waits_.push_back({minutesPlayed(), 0, whyNothing()});
    isWaiting = true;
    pass(glance);
    waits_.back().length += glance / 60;
  }
}

void SimulatedPlayer::leave(double minutes) {
  const double played = seconds_;
  pass(minutes * 60);
  seconds_ = heardServer_ = played;
}

void SimulatedPlayer::pass(double seconds) {
  clock_.advance(static_cast<std::int64_t>(seconds * 1000));
  seconds_ += seconds;
  game().updateFrameTime(game().internalNowServerTime());
  game().automatics->update();
  if (seconds_ - heardServer_ > 30) hearServer();
  for (int reached = 2; reached <= level(); ++reached) reach(fmt::format("level {:2}", reached));
  noteNews();
}

void SimulatedPlayer::noteNews() {
  const auto note = [&](const EntityStatic* entry, std::int32_t choir = 0) {
    if (entry && known_.emplace(entry->getDatabaseID(), choir).second)
      news_.push_back(
          {minutesPlayed(), choir > 0 ? fmt::format("{}@{}", entry->entityName, choir) : entry->entityName});
  };
  for (const WorldEntityPtr& thing : player().getInstanceItems()) {
    if (thing->inLimbo() || thing->staticData->level > level()) continue;
    const bool sings =
        thing->getObjectType() == EntityType::MONSTER && thing->islandDatabaseId != coreIslandId();
    note(thing->staticData, sings ? thing->islandDatabaseId : 0);
  }
  for (const InventoryEntityPtr& item : player().inventory.getItemList()) {
    const bool isPresent = item->getItemCategory() == EntityType::DECORATION;
    if (item->count > 0 && (isPresent || item->getInventoryVisible())) note(item->entity);
  }
}

int SimulatedPlayer::gestures() const {
  int sum = 0;
  for (const auto& [name, deed] : deeds_) sum += deed.times;
  return sum;
}

std::int64_t SimulatedPlayer::earned() const {
  std::int64_t sum = 0;
  for (const auto& [name, deed] : deeds_) sum += deed.earned;
  return sum;
}

std::int64_t SimulatedPlayer::spent() const {
  std::int64_t sum = 0;
  for (const auto& [name, deed] : deeds_) sum += deed.spent;
  return sum;
}

void SimulatedPlayer::hearServer() {
  heardServer_ = seconds_;
  const auto batch = std::exchange(game().currentQueue, std::make_shared<ServerCommandQueue>());
  game().processCommandQueue(*answerTo(*batch, player()));
}

void SimulatedPlayer::hearOfRifts() {
  const ServerTime now = game().getTime();
  const auto schedules = Schedules::Instance();
  if (const std::int64_t today = now.getLong() / millisPerDay; riftsOfDay_ != today) {
    riftsOfDay_ = today;
    const ResponseScheduleData made = makeRiftSchedules(now);
    schedules->Init(ServerTime(made.nextScheduledRefresh), ServerTime(made.lastUpdated),
                    made.scheduleInstances);
  }
  schedules->UpdateRiftStatus();
}

void SimulatedPlayer::askForDailyGoals() {
  const auto request = game().command<GameRequestQuests>(false);
  if (game().tryCommand(request) == ValidationCode::SUCCESS) hearServer();
}

std::int64_t SimulatedPlayer::coins() const { return player().inventory.count(CoinsID()); }
std::int64_t SimulatedPlayer::pearls() const { return player().inventory.count(DiamondsID()); }
int SimulatedPlayer::level() { return player().info.level; }
std::int64_t SimulatedPlayer::xpEver() {
  return player().inventory.count(XPID()) + tuning().xpTable->tableIntSum(level(), 1);
}
int SimulatedPlayer::voices(std::int32_t islandId) const {
  std::set<std::int32_t> kinds;
  for (const MonsterPtr& monster : getPlayerMonsters(player(), islandId))
    kinds.insert(monster->staticData.Id());
  return static_cast<int>(kinds.size());
}

// --- habits

bool SimulatedPlayer::doSomething() {
  return tapCoins() || takeWhatIsDone() || collectQuests() || readLetters() || fulfilOrders() ||
         buyAtStalls() || upgrade() || spendPearls() || breed() || fillQueues() || settleNextIsland() ||
         sendAcross() || exploreRift() || sewCostume() || mixEssences() || shop() || clearObstacles() ||
         collectCrystals() || exploreCave() || makeAWish() || throwStarDice() || sellSurplus() ||
         cancelHopelessOrder();
}

// The icon with the coin hangs over a monster after an hour.
bool SimulatedPlayer::tapCoins() {
  constexpr std::int64_t hour = 3600;
  for (const MonsterPtr& monster : only<Monster>(player().getInstanceItems())) {
    const QuestPtr order = getOrder(*monster);
    if (order && order->timer.start.elapsedSeconds(game().getTime()) > hour &&
        does<GameEntityCollect>(1, monster->instanceId))
      return true;
  }
  return false;
}

bool SimulatedPlayer::takeWhatIsDone() {
  const std::shared_ptr<Structure> hatchery = player().findHatchery();
  for (const auto& structure : structuresOf(player())) {
    const CraftingQueue& queue = structure->craftingQueue;
    for (std::int32_t i = 0; i < queue.internalQueueCount(); ++i) {
      if (queue.secondsSinceDone(i, game().getTime()) < 0) continue;
      if (isHatchery(*structure)) {
        if (hatch(*structure, i)) return true;
      } else if (isBreedingGround(*structure)) {
        if (does<GameBreederCollect>(4, structure->instanceId, hatchery->instanceId)) return true;
      } else if (does<GameCraftQueueCollect>(1, structure->instanceId, i)) {
        return true;
      }
    }
  }
  return false;
}

bool SimulatedPlayer::hatch(const Structure& hatchery, std::int32_t index) {
  const InventoryEntity* made = product(queuedRecipe(hatchery, index));
  const auto* newcomer = made ? dynamic_cast<const MonsterStatic*>(made->entity.Object()) : nullptr;
  if (!newcomer) return false;
  const auto spot = freeSpot(player(), *newcomer, coreIslandId());
  const bool isDouble = !findEntities(player(), *newcomer, coreIslandId()).empty();
  if (isDouble && freeBeds(player()) < newcomer->beds + fewBeds)
    return does<GameCraftQueueSell>(5, hatchery.instanceId, index);
  if (freeBeds(player()) < newcomer->beds || !spot) return makeRoom();
  if (!does<GameHatcherCollect>(6, hatchery.instanceId, spot->grid, spot->x, spot->y, false, index))
    return false;
  welcomeMonster();
  return true;
}

void SimulatedPlayer::welcomeMonster() {
  reach("first new monster");
  const int singing = voices(coreIslandId());
  if (singing >= 5) reach("five voices");
  if (singing >= 8) reach("eight voices");
  if (singing >= 11) reach("eleven voices");  // all but those that are rare
}

// One of those has to go of whom there are several.
bool SimulatedPlayer::makeRoom() {
  std::set<std::int32_t> kinds;
  for (const MonsterPtr& monster : getPlayerMonsters(player(), coreIslandId())) {
    if (!kinds.insert(monster->staticData.Id()).second && does<GameEntitySell>(6, monster->instanceId))
      return true;
  }
  return false;
}

bool SimulatedPlayer::collectCrystals() {
  for (const auto& structure : structuresOf(player())) {
    if (!isCrystalSpawner(*structure)) continue;
    const auto* island = findDefinition<IslandStatic>(structure->islandDatabaseId);
    if (island && does<GameHiddenObjCollect>(2, island->baseCrystal.Id(), structure->islandDatabaseId,
                                             structure->instanceId))
      return true;
  }
  return false;
}

bool SimulatedPlayer::collectQuests() {
  const std::vector<QuestPtr> quests = player().activeQuests, achievements = player().activeAchievements;
  const auto collect = [&](const QuestPtr& quest) {
    if (!quest->IsDone() || !does<GameQuestCollect>(6, quest->getDatabaseID())) return false;
    if (quest->isGenerated()) {
      askForDailyGoals();  // for the next one
    } else if (quest->data) {
      news_.push_back({minutesPlayed(), quest->data->name()});
    }
    return true;
  };
  return std::ranges::any_of(quests, collect) ||
         std::ranges::any_of(achievements, [&](const QuestPtr& quest) {
           return quest->IsDone() && does<GameAchievementCollect>(6, quest->getDatabaseID());
         });
}

// With all that lies in them.
bool SimulatedPlayer::readLetters() {
  const std::map<std::string, Mail> letters = player().mailbox->mail();
  for (const auto& [id, letter] : letters) {
    if (letters_.insert(letter.subject).second) {
      news_.push_back({minutesPlayed(), letter.subject});
      pass(pace_ * 8);
    }
    for (const auto& [key, gift] : letter.entities) {
      const auto* thing = dynamic_cast<const WorldEntityStatic*>(findDefinition<EntityStatic>(gift.dbId));
      const auto spot = thing ? freeSpot(player(), *thing, coreIslandId()) : std::nullopt;
      const Spot place = spot.value_or(Spot{});
      if (does<GameMailCollect>(2, id, key, coreIslandId(), place.grid, place.x, place.y, false)) return true;
    }
  }
  return false;
}

// On more places to work, and on things that cost nothing else: on whatever is cheapest.
bool SimulatedPlayer::spendPearls() {
  std::int64_t least = pearls() + 1;
  std::shared_ptr<Structure> tight;
  for (const auto& structure : structuresOf(player())) {
    if (!isWorkshop(*structure)) continue;
    const auto command = game().command<GameStructureAddSlot>(structure->instanceId);
    if (command->checkValidity(player()) != ValidationCode::SUCCESS) continue;
    const std::int64_t price = command->cost(player()).front()->count;
    if (price >= least) continue;
    least = price;
    tight = structure;
  }
  const Wish wish = pearlWish(player(), least);
  if (wish.entry)
    return does<GameEntityBuy>(10, wish.entry->databaseId, wish.island, wish.spot.grid, wish.spot.x,
                               wish.spot.y, false);
  return tight && does<GameStructureAddSlot>(6, tight->instanceId);
}

// What somebody waits for or a building needs and the neighbours have, for a part of the purse.
bool SimulatedPlayer::buyAtStalls() {
  if (!buysAtStalls_) return false;
  ItemCounts wishes = orderWishes(player());
  for (const auto& [id, count] : upgradeWishes(player())) wishes[id] += count;
  const ItemCounts missing = missingFor(player(), wishes);
  const auto paper = makeNewsPaper(game().getTime());
  for (const PaperListing& offer : paper->ads) {
    const auto wanted = missing.find(offer.listing.itemId);
    if (wanted == missing.end() || wanted->second <= 0 || offer.listing.price > coins() / 4 ||
        !does<GameMarketBuy_v2>(8, offer.owner.user, offer.listing.marketSlot, offer.listing.itemId,
                                offer.listing.count, offer.listing.price))
      continue;
    hearServer();
    return true;
  }
  return false;
}

// Of monsters and of the airship. Other structures want what they need to grow.
bool SimulatedPlayer::fulfilOrders() {
  const OrderMap orders = player().orderMap;
  for (const auto& [id, order] : orders) {
    const std::shared_ptr<Structure> structure = findStructure(player(), id);
    if ((!structure || isBoat(*structure)) && does<GameOrderComplete>(5, id)) return true;
  }
  return false;
}

// Monsters sometimes want what the player cannot make yet; then they can think of something else.
bool SimulatedPlayer::cancelHopelessOrder() {
  for (const MonsterPtr& monster : getPlayerMonsters(player(), coreIslandId())) {
    const QuestPtr order = getOrder(*monster);
    if (!order || !order->timer.isActiveAt(game().getTime())) continue;
    const InventoryEntityList missing = missingOrderItems(player(), *order);
    const bool isHopeless = std::ranges::any_of(
        missing, [&](const InventoryEntityPtr& item) { return !canBeMade(player(), item->getDatabaseID()); });
    if (isHopeless && does<GameOrderCancel>(5, monster->instanceId)) return true;
  }
  return false;
}

// Two who may have a child of a new kind, or have not been together yet and are different.
bool SimulatedPlayer::breed() {
  std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), coreIslandId());
  std::erase_if(monsters, [](const MonsterPtr& one) { return one->getMonsterStatic()->isLocked; });
  for (const auto& structure : structuresOf(player())) {
    if (!isBreedingGround(*structure) || !hasFreeSlot(*structure)) continue;
    MonsterPtr first, second;
    double best = 1e9;
    for (const MonsterPtr& one : monsters) {
      for (const MonsterPtr& other : monsters) {
        if (one->staticData.Id() >= other->staticData.Id() || one->getLevel() < tuning().minBreedLevel ||
            other->getLevel() < tuning().minBreedLevel)
          continue;
        const double times = pairs_[{one->staticData.Id(), other->staticData.Id()}] +
                             (shareGene(*one, *other) ? 3 : 0) + chance_.randd() -
                             (mayBringNews(player(), *structure, *one, *other) ? 5 : 0);
        if (times >= best) continue;
        best = times;
        first = one;
        second = other;
      }
    }
    if (!first || !does<GameBreederBreed>(8, structure->instanceId, first->instanceId, second->instanceId))
      continue;
    ++pairs_[{first->staticData.Id(), second->staticData.Id()}];
    reach("first breeding");
    return true;
  }
  return false;
}

bool SimulatedPlayer::exploreCave() {
  for (const auto& structure : structuresOf(player())) {
    if (!isCave(*structure) || !hasFreeSlot(*structure)) continue;
    const std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), coreIslandId());
    const MonsterPtr& anybody = monsters[chance_.rand(static_cast<std::int32_t>(monsters.size()))];
    if (does<GameExploreCave>(6, structure->instanceId, anybody->instanceId)) return true;
  }
  return false;
}

// They can spare what it costs, all the more while they save for something.
bool SimulatedPlayer::makeAWish() {
  for (const auto& structure : structuresOf(player())) {
    if (!isWishingWell(*structure) || !hasFreeSlot(*structure)) continue;
    const bool isSaving = dearestWish(player()).entry;
    for (const RecipeStatic* wish :
         structure->getStructureStatic()->recipeBook.recipes | std::views::reverse) {
      const bool isCheap =
          std::ranges::all_of(wish->requirements, [isSaving](const InventoryEntityPtr& item) {
            const int plenty = isSaving && isCoins(*item) ? 20 : 5;
            return player().inventory.count(item->getDatabaseID()) >= plenty * item->count;
          });
      if (isCheap && does<GameMakeAWish>(6, structure->instanceId, wish->databaseId)) return true;
    }
  }
  return false;
}

bool SimulatedPlayer::takeNextChart() {
  if (!does<GameBonusNewBoard>(2, 0)) return false;
  hearServer();
  // Whose dice fall as the seed says.
  if (const auto made = player().getActiveBoardProgress()) {
    const ServerTime end = made->boardExpiry;
    *made = {RNG::create(chance_.rand(1'000'000)), made->currentBoardId};
    made->boardExpiry = end;
  }
  return true;
}

// The free one of the day, and what there is besides. The last prize goes to the stars' own island.
bool SimulatedPlayer::throwStarDice() {
  const IslandStatic& stars = *zodiacIsland();
  if (level() < stars.level) return false;
  const std::shared_ptr<SpinnerBoardProgress> board = player().getActiveBoardProgress();
  const SpinnerBoardStatic* chart = board ? board->getStaticData() : nullptr;
  if (!chart) {
    // Who is still learning may throw as often as they like.
    for (const std::int32_t lesson : {297, 299})
      game().tryCommand(game().command<GameFreeQuestCollect>(lesson, QuestEventName::TUTORIAL_COMPLETE));
    return takeNextChart();
  }
  if (game().getTime().isAfter(board->boardExpiry)) {
    reach("star chart missed");
    return takeNextChart();
  }
  for (std::int32_t slot = board->lastCollected + 1; slot <= board->position; ++slot) {
    const InventoryEntityPtr prize = chart->locationPrize(slot);
    const auto* monster = prize ? dynamic_cast<const MonsterStatic*>(prize->entity.Object()) : nullptr;
    if (monster && !player().hasIsland(stars.databaseId)) does<GameAddIsland>(3, stars.databaseId);
    const auto spot = monster ? freeSpot(player(), *monster, stars.databaseId) : std::nullopt;
    const Spot place = spot.value_or(Spot{0, -1, -1});
    if (!prize || !does<GameBonusCollect>(5, chart->databaseId, slot, spot ? stars.databaseId : 0, place.grid,
                                          place.x, place.y, false))
      continue;
    if (slot + 1 == chart->boardLength) {
      reach(fmt::format("star chart {}", deeds_["bonus_new_Board"].times));
      takeNextChart();
    }
    return true;
  }
  return does<GameBonusSpin>(8, chart->databaseId, GameBonusSpin::FREE) ||
         does<GameBonusSpin>(8, chart->databaseId, GameBonusSpin::PAID);
}

// While beds are scarce, everything is kept for the castle. What else grows takes a quarter of the coins
// while they save for something new, but never much, and nothing of those for an island.
bool SimulatedPlayer::upgrade() {
  constexpr std::int64_t much = 10'000;
  const std::int64_t purse = isSavingForIsland(player())   ? 0
                             : dearestWish(player()).entry ? std::min(coins() / 4, much)
                                                           : coins();
  for (const auto& structure : growingStructures(player())) {
    const RecipeStatic* recipe = findUpgradeRecipe(*structure);
    if (!isCastle(*structure) && coinsOf(upgradePrice(*structure)) > purse) continue;
    if (recipe ? does<GameCraftQueueAdd>(6, structure->instanceId, recipe->databaseId)
               : does<GameOrderComplete>(6, structure->instanceId)) {
      reach("first upgrade");
      return true;
    }
  }
  return false;
}

bool SimulatedPlayer::fillQueues() {
  const ItemCounts forOrders = missingFor(player(), orderWishes(player())),
                   forUpgrades = missingFor(player(), upgradeWishes(player()));
  const bool isForUpgrades = freeBeds(player()) < fewBeds || chance_.rand(3) == 0;
  for (const auto& structure : structuresOf(player())) {
    if (!isWorkshop(*structure) || !hasFreeSlot(*structure)) continue;
    const RecipeStatic* recipe =
        whatToMake(player(), *structure, isForUpgrades ? forUpgrades : forOrders, true);
    if (!recipe) recipe = whatToMake(player(), *structure, isForUpgrades ? forOrders : forUpgrades, false);
    if (recipe && does<GameCraftQueueAdd>(3, structure->instanceId, recipe->databaseId)) return true;
  }
  return false;
}

bool SimulatedPlayer::clearObstacles() {
  for (const auto& structure : structuresOf(player())) {
    for (const RecipeStatic* recipe : structure->getStructureStatic()->recipeBook.recipes) {
      const InventoryEntity* made = product(recipe);
      if (made && made->getDatabaseID() == tuning().structureDestroy.Id() &&
          does<GameCraftQueueAdd>(4, structure->instanceId, recipe->databaseId))
        return true;
    }
  }
  return false;
}

bool SimulatedPlayer::settleNextIsland() {
  const IslandStatic* island = nextIsland(player());
  if (!island || !does<GameAddIsland>(15, island->databaseId)) return false;
  reach("second island");
  return true;
}

// Through the teleporter goes who is not the only one of a kind, and whom the other island lacks.
bool SimulatedPlayer::sendAcross() {
  const std::shared_ptr<Structure> teleporter = player().findTeleporter();
  if (!teleporter) return false;
  if (teleporter->craftingQueue.peek()) {
    const TeleportResults arrival = resultsTeleportCollect(*teleporter);
    const auto* traveller =
        arrival.monster ? dynamic_cast<const MonsterStatic*>(arrival.monster->staticData.Object()) : nullptr;
    const auto spot = traveller ? freeSpot(player(), *traveller, arrival.islandId) : std::nullopt;
    if (!spot || !does<GameTeleportCollect2>(6, teleporter->instanceId, arrival.islandId, spot->grid, spot->x,
                                             spot->y, false))
      return false;
    reach("first crossing");
    return true;
  }
  for (const MonsterPtr& monster : getPlayerMonsters(player(), coreIslandId())) {
    if (countEntities(player(), *monster->getMonsterStatic(), coreIslandId()) < 2) continue;
    for (const auto& island : player().getIslands()) {
      if (island->islandDatabaseId != coreIslandId() &&
          countEntities(player(), *monster->getMonsterStatic(), island->islandDatabaseId) == 0 &&
          does<GameTeleportPrep2>(8, teleporter->instanceId, monster->instanceId, island->islandDatabaseId))
        return true;
    }
  }
  return false;
}

// For the colours that they do not have. The explorer comes back changed, so there have to be two of them.
bool SimulatedPlayer::exploreRift() {
  const std::int32_t home = coreIslandId();
  for (const auto& rift : structuresOf(player())) {
    if (!isRift(*rift)) continue;
    if (rift->craftingQueue.peek()) {
      const MonsterStatic* arrival = resultsRiftCollect(*rift).resultMonster;
      const auto spot = arrival ? freeSpot(player(), *arrival, home) : std::nullopt;
      return spot &&
             does<GameRiftExploreCollect>(8, rift->instanceId, home, spot->grid, spot->x, spot->y, false);
    }
    hearOfRifts();
    for (const MonsterPtr& monster : getPlayerMonsters(player(), home)) {
      const MonsterStatic& kind = *monster->getMonsterStatic();
      const auto opening = Schedules::Instance()->getRiftScheduleInstance(home, kind.databaseId);
      const LootTableStatic* colors = findRiftLootTable(findRiftRecipe(*rift, *monster));
      if (!opening || !colors) continue;
      const bool isComplete =
          std::ranges::all_of(colors->GetEntityStatic(true), [&](const EntityStatic* recipe) {
            const MonsterStatic* colored = findRiftMonster(dynamic_cast<const RecipeStatic&>(*recipe));
            return !colored || countEntities(player(), *colored, home) > 0;
          });
      if (isComplete) continue;
      if (countEntities(player(), kind, home) < 2) {
        const auto spot = freeSpot(player(), kind, home);
        if (spot && does<GameEntityBuy>(10, kind.databaseId, home, spot->grid, spot->x, spot->y, false))
          return true;
      } else if (does<GameRiftExplorePrep>(12, rift->instanceId, monster->instanceId, home, -1,
                                           std::int64_t{0}, -1, std::int64_t{0}, opening->id)) {
        return true;
      }
    }
  }
  return false;
}

bool SimulatedPlayer::sewCostume() {
  for (const auto& trunk : structuresOf(player())) {
    if (tuning().costumeTrunk.Id() != trunk->staticData.Id() || !hasFreeSlot(*trunk)) continue;
    for (const RecipeStatic* recipe : trunk->getStructureStatic()->recipeBook.recipes) {
      const InventoryEntity* costume = product(recipe);
      if (costume && player().inventory.count(costume->getDatabaseID()) == 0 &&
          does<GameCraftQueueAdd>(6, trunk->instanceId, recipe->databaseId))
        return true;
    }
  }
  return false;
}

// A few of everything that the whirlpool can make.
bool SimulatedPlayer::mixEssences() {
  constexpr int stock = 8;
  for (const auto& whirlpool : structuresOf(player())) {
    if (!isWhirlPool(*whirlpool) || !hasFreeSlot(*whirlpool)) continue;
    for (const RecipeStatic* recipe : whirlpool->getStructureStatic()->recipeBook.recipes) {
      const InventoryEntity* made = product(recipe);
      const bool isThing = made && made->getItemCategory() == EntityType::DECORATION;
      if (made && player().inventory.count(made->getDatabaseID()) < (isThing ? 1 : stock) &&
          does<GameCraftQueueAddPair>(5, whirlpool->instanceId, recipe->requirements[0]->getDatabaseID(),
                                      recipe->requirements[1]->getDatabaseID()))
        return true;
    }
  }
  return false;
}

bool SimulatedPlayer::shop() {
  const Wish wish = dearestWish(player());
  if (!wish.entry && freeBeds(player()) == 0) return makeRoom();  // for somebody new
  if (!wish.entry || !does<GameEntityBuy>(10, wish.entry->databaseId, wish.island, wish.spot.grid,
                                          wish.spot.x, wish.spot.y, false))
    return false;
  if (wish.entry->getType() == EntityType::MONSTER) welcomeMonster();
  return true;
}

// Of what lies there in plenty and nobody wants, or the last of it when there is no coin for seeds.
bool SimulatedPlayer::sellSurplus() {
  const bool isPoor = coins() < forSeeds;
  const bool isFull = getPlayerInventoryUsed(player()) + 2 >= getPlayerInventoryLimit(player());
  const std::int64_t kept = isPoor ? 0 : isFull ? 2 : 10;
  ItemCounts wanted;
  if (!isPoor && !isFull) {
    wanted = withParts(player(), orderWishes(player()));
    if (!dearestWish(player()).entry) {
      for (const auto& [id, count] : upgradeWishes(player())) wanted[id] += count;
    }
  }
  std::int32_t id = 0;
  std::int64_t most = isPoor || isFull ? 0 : 4;  // fewer are not worth the way
  for (const InventoryEntityPtr& item : player().inventory.getItemList()) {
    if (!item->getInventoryVisible() || item->getItemCategory() != EntityType::GENERIC) continue;
    const std::int64_t surplus = item->count - kept - wanted[item->getDatabaseID()];
    if (surplus <= most) continue;
    most = surplus;
    id = item->getDatabaseID();
  }
  const auto count = static_cast<std::int32_t>((most + 1) / 2);
  return id != 0 && does<GameInventorySell>(5, id, count, GameInventorySell::maxSellPrice(id, count));
}

std::string SimulatedPlayer::whyNothing() const {
  const std::shared_ptr<Structure> hatchery = player().findHatchery();
  const bool isEggDone =
      hatchery->craftingQueue.peek() && hatchery->craftingQueue.secondsSinceDone(0, game().getTime()) >= 0;
  if (isEggDone) return "a bed";
  if (coins() < forSeeds) return "coins for seeds";
  const bool isIdle = std::ranges::any_of(structuresOf(player()), [](const auto& structure) {
    return isWorkshop(*structure) && structure->craftingQueue.slotCount > 0 && hasFreeSlot(*structure) &&
           !isCastle(*structure);
  });
  return isIdle ? "something to want" : "work to be done";
}

}  // namespace quav
