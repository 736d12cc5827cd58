#include "tools/evening/simulated_player.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "client/automatic_commands.h"
#include "client/server/server_answers.h"
#include "commands/breeding/breeding.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/crafting/selling.h"
#include "commands/entities/buying.h"
#include "commands/entities/collecting.h"
#include "commands/entities/selling.h"
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/missions.h"
#include "commands/framework/server_command_queue.h"
#include "commands/inventory/items.h"
#include "commands/islands/land.h"
#include "commands/orders/ordering.h"
#include "commands/quests/collecting.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipe_static.h"
#include "model/catalogue/structure_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/island.h"
#include "model/player/monster.h"
#include "model/player/player_state.h"
#include "model/player/structure.h"
#include "model/rules/entities.h"
#include "model/rules/new_player.h"
#include "model/rules/order_completion.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/work.h"

namespace quav {
namespace {

constexpr std::int64_t forSeeds = 20;  // coins that nobody spends on anything else
constexpr std::int32_t fewBeds = 3;

// Where food and materials are made, and not a place for errands.
bool isWorkshop(const Structure& structure) {
  return !isBreedingGround(structure) && !isHatchery(structure) && !isCave(structure) &&
         !isWishingWell(structure) && !isDeconstructor(structure) && !isWhirlPool(structure) &&
         !isTeleporter(structure) && !isRift(structure) && !isBoat(structure) &&
         tuning().costumeTrunk.Id() != structure.staticData.Id();
}

const InventoryEntity* product(const RecipeStatic* recipe) {
  return recipe && !recipe->rewards.empty() ? recipe->rewards.front().get() : nullptr;
}
bool makesItem(const RecipeStatic* recipe) {
  const InventoryEntity* made = product(recipe);
  return made && made->getItemCategory() == EntityType::GENERIC && made->getInventoryVisible();
}

// The recipe for its next level; none when it grows by an order.
const RecipeStatic* upgradeRecipe(const Structure& structure) {
  for (const RecipeStatic* recipe : structure.getStructureStatic()->recipeBook.recipes) {
    const InventoryEntity* made = product(recipe);
    if (made && made->getDatabaseID() == tuning().structureUpgrade.Id() &&
        made->count == structure.getLevel() + 1)
      return recipe;
  }
  return nullptr;
}

bool isQueued(const Structure& structure, const RecipeStatic& recipe) {
  return std::ranges::any_of(
      structure.craftingQueue.internalQueuedItems(),
      [&](const CraftingQueuedItem& item) { return item.recipeId == recipe.databaseId; });
}

std::vector<std::shared_ptr<Structure>> structuresOf(const PlayerState& player) {
  auto all = only<Structure>(player.getInstanceItems());
  std::erase_if(all, [](const auto& one) { return one->inLimbo() || !one->getStructureStatic(); });
  return all;
}

std::int64_t coinsOf(const InventoryEntityList& cost) {
  std::int64_t coins = 0;
  for (const InventoryEntityPtr& item : cost) {
    if (isCoins(*item)) coins += item->count;
  }
  return coins;
}

bool shareGene(const Monster& one, const Monster& other) {
  const auto genes = one.getMonsterStatic()->getGenes();
  return std::ranges::any_of(other.getMonsterStatic()->getGenes(),
                             [&](const MonsterGene* gene) { return std::ranges::count(genes, gene) > 0; });
}

void addTo(std::map<std::int32_t, std::int64_t>& counts, const InventoryEntityList& items) {
  for (const InventoryEntityPtr& item : items) counts[item->getDatabaseID()] += item->count;
}

InventoryEntityList upgradePrice(const Structure& structure) {
  if (const RecipeStatic* recipe = upgradeRecipe(structure)) return recipe->requirements;
  const QuestPtr order = getOrder(structure);
  return order ? orderCost(*order) : InventoryEntityList();
}

std::int32_t freeBeds(const PlayerState& player) {
  return bedCount(player, coreIslandId()) - usedBeds(player, coreIslandId());
}

}  // namespace

SimulatedPlayer::SimulatedPlayer(ManualClock& clock, std::int32_t seed)
    : clock_(clock), chance_(RNG::create(seed)), pace_(chance_.randd(1, 2.5)) {
  const auto newcomer = std::make_shared<PlayerState>();
  newcomer->myGlobalRNG = RNG::create(seed);
  newcomer->questRNG = newcomer->myGlobalRNG.createRNG();
  newcomer->serverRNG = newcomer->myGlobalRNG.createRNG();
  setupServerStateForNewPlayer(newcomer);
  giveUpgradeOrders(newcomer);
  game().resetPlayerState(newcomer->deepCopy());
}

void SimulatedPlayer::play(double minutes) {
  constexpr double glance = 3;  // seconds, until they look again
  const double end = seconds_ + minutes * 60;
  bool isWaiting = false;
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
}

void SimulatedPlayer::hearServer() {
  heardServer_ = seconds_;
  const auto batch = std::exchange(game().currentQueue, std::make_shared<ServerCommandQueue>());
  game().processCommandQueue(*answerTo(*batch, player()));
}

std::int64_t SimulatedPlayer::coins() const { return player().inventory.count(CoinsID()); }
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
  return tapCoins() || takeWhatIsDone() || collectQuests() || fulfilOrders() || upgrade() || breed() ||
         fillQueues() || settleNextIsland() || shop() || clearObstacles() || collectCrystals() ||
         exploreCave() || sellSurplus() || cancelHopelessOrder();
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
  const auto spot = freeSpot(*newcomer, coreIslandId());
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
  return std::ranges::any_of(quests,
                             [&](const QuestPtr& quest) {
                               return quest->IsDone() && does<GameQuestCollect>(6, quest->getDatabaseID());
                             }) ||
         std::ranges::any_of(achievements, [&](const QuestPtr& quest) {
           return quest->IsDone() && does<GameAchievementCollect>(6, quest->getDatabaseID());
         });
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
        missing, [&](const InventoryEntityPtr& item) { return !canBeMade(item->getDatabaseID()); });
    if (isHopeless && does<GameOrderCancel>(5, monster->instanceId)) return true;
  }
  return false;
}

// Two that have not been together yet and are different, if possible.
bool SimulatedPlayer::breed() {
  const std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), coreIslandId());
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
                             (shareGene(*one, *other) ? 3 : 0) + chance_.randd();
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
    for (const MonsterPtr& monster : getPlayerMonsters(player(), coreIslandId())) {
      if (does<GameExploreCave>(6, structure->instanceId, monster->instanceId)) return true;
    }
  }
  return false;
}

// While beds are scarce, everything is kept for the castle. What else grows takes no more than half of the
// coins, and nothing of those for an island.
bool SimulatedPlayer::upgrade() {
  const std::int64_t purse = isSavingForIsland() ? 0 : coins() / 2;
  for (const auto& structure : growingStructures()) {
    const RecipeStatic* recipe = upgradeRecipe(*structure);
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
  const Counts forOrders = missingFor(orderWishes()), forUpgrades = missingFor(upgradeWishes());
  const bool isForUpgrades = freeBeds(player()) < fewBeds || chance_.rand(3) == 0;
  for (const auto& structure : structuresOf(player())) {
    if (!isWorkshop(*structure) || !hasFreeSlot(*structure)) continue;
    const RecipeStatic* recipe = whatToMake(*structure, isForUpgrades ? forUpgrades : forOrders, true);
    if (!recipe) recipe = whatToMake(*structure, isForUpgrades ? forOrders : forUpgrades, false);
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
  const IslandStatic* island = nextIsland();
  if (!island || !does<GameAddIsland>(15, island->databaseId)) return false;
  reach("second island");
  return true;
}

bool SimulatedPlayer::shop() {
  const Wish wish = dearestWish();
  if (!wish.entry || !does<GameEntityBuy>(10, wish.entry->databaseId, wish.island, wish.spot.grid,
                                          wish.spot.x, wish.spot.y, false))
    return false;
  if (wish.entry->getType() == EntityType::MONSTER) welcomeMonster();
  return true;
}

// Of what lies there in plenty, or the last of it when there is no coin for seeds.
bool SimulatedPlayer::sellSurplus() {
  const bool isPoor = coins() < forSeeds;
  const bool isFull = getPlayerInventoryUsed(player()) + 2 >= getPlayerInventoryLimit(player());
  const std::int64_t kept = isPoor ? 0 : isFull ? 2 : 10;
  const InventoryEntityList items = player().inventory.getItemList();
  const auto most = std::ranges::max_element(items, {}, [](const InventoryEntityPtr& item) {
    return item->getInventoryVisible() && item->getItemCategory() == EntityType::GENERIC ? item->count : 0;
  });
  if (most == items.end() || (*most)->count <= kept || !(*most)->getInventoryVisible()) return false;
  const std::int32_t id = (*most)->getDatabaseID(),
                     count = static_cast<std::int32_t>(((*most)->count - kept + 1) / 2);
  return does<GameInventorySell>(5, id, count, GameInventorySell::maxSellPrice(id, count));
}

// --- what they think of

const IslandStatic* SimulatedPlayer::nextIsland() const {
  for (const auto& island : game().getStaticData()->islands.GetList()) {
    const bool isForCoins =
        island->coinCost > 0;  // the others belong to something else, such as the star chart
    if (isForCoins && island->level <= level() && !player().hasIsland(island->databaseId))
      return island.get();
  }
  return nullptr;
}

bool SimulatedPlayer::isSavingForIsland() const { return nextIsland() && !dearestWish().entry; }

// Something in the shop that they do not have yet, and for which they save. What is cheap tempts them, and a
// new monster or an island twice as much as a building; a decoration has to be very cheap. Other islands are
// for singers. None while they save for an island.
SimulatedPlayer::Wish SimulatedPlayer::dearestWish() const {
  const std::int32_t home = coreIslandId();
  Wish wish;
  double least = std::numeric_limits<double>::max();
  if (const IslandStatic* island = nextIsland()) least = island->coinCost / 2.0;
  for (const auto& [id, entry] : game().getStaticData()->itemList()) {
    const auto* thing = dynamic_cast<const WorldEntityStatic*>(entry.get());
    if (!thing || !thing->storeVisible || thing->level > level()) continue;
    const auto* structure = dynamic_cast<const StructureStatic*>(thing);
    const bool isMonster = thing->getType() == EntityType::MONSTER;
    const double charm = isMonster ? 2 : structure ? 1 : 0.25;
    const int most = structure ? structure->maxPerIsland : 1;
    for (const auto& island : player().getIslands()) {
      const std::int32_t where = island->islandDatabaseId;
      if ((where != home && !isMonster) || countEntities(player(), *thing, where) >= most) continue;
      const auto price = static_cast<double>(coinsOf(GameEntityBuy::buyCost(player(), *thing, where, true)));
      if (price == 0 || price / charm >= least) continue;
      const auto spot = freeSpot(*thing, where);
      if (!spot || IsEntityValidOnIsland(thing, where) != ValidationCode::SUCCESS ||
          HasEnoughBed(player(), thing, where) != ValidationCode::SUCCESS)
        continue;
      least = price / charm;
      wish = {thing, where, *spot};
    }
  }
  return wish;
}

// Those that can have another level now, as far as the level goes.
std::vector<std::shared_ptr<Structure>> SimulatedPlayer::growingStructures() const {
  std::vector<std::shared_ptr<Structure>> growing;
  for (const auto& structure : structuresOf(player())) {
    const RecipeStatic* recipe = upgradeRecipe(*structure);
    if (isBoat(*structure) || !structure->getStructureStatic()->canUpgrade()) continue;
    if (recipe && (isQueued(*structure, *recipe) || recipe->level > level())) continue;
    if (structure->islandDatabaseId != coreIslandId()) continue;
    if (isCastle(*structure) && freeBeds(player()) < fewBeds) return {structure};
    growing.push_back(structure);
  }
  return growing;
}

SimulatedPlayer::Counts SimulatedPlayer::orderWishes() const {
  Counts wishes;
  for (const auto& [id, order] : player().orderMap) {
    const std::shared_ptr<Structure> structure = findStructure(player(), id);
    if (!structure || isBoat(*structure)) addTo(wishes, orderCost(*order));
  }
  return wishes;
}

SimulatedPlayer::Counts SimulatedPlayer::upgradeWishes() const {
  Counts wishes;
  for (const auto& structure : growingStructures()) addTo(wishes, upgradePrice(*structure));
  return wishes;
}

// What is not there and not being made yet, with all that it is made of.
SimulatedPlayer::Counts SimulatedPlayer::missingFor(Counts total) const {
  // Nothing in the catalogue is made in more than four steps.
  Counts missing;
  for (int step = 0; step < 4; ++step) {
    missing.clear();
    Counts parts;
    for (const auto& [id, count] : total) {
      const std::int64_t lacking = count - player().inventory.count(id);
      if (lacking <= 0) continue;
      missing[id] = lacking;
      const EntityStatic* item = findDefinition<EntityStatic>(id);
      const RecipeStatic* recipe = item ? item->getRecipe() : nullptr;
      if (!recipe) continue;
      for (const InventoryEntityPtr& part : recipe->requirements)
        parts[part->getDatabaseID()] += part->count * lacking;
    }
    bool isNew = false;
    for (const auto& [id, count] : parts) {
      if (total[id] >= count) continue;
      total[id] = count;
      isNew = true;
    }
    if (!isNew) break;
  }
  for (const auto& structure : structuresOf(player())) {
    for (const CraftingQueuedItem& item : structure->craftingQueue.internalQueuedItems()) {
      const InventoryEntity* made = product(findDefinition<RecipeStatic>(item.recipeId));
      if (made && missing.contains(made->getDatabaseID())) missing[made->getDatabaseID()] -= made->count;
    }
  }
  return missing;
}

// What is wanted most. Without wishes it can be what there is least of, so that there is a little of
// everything.
const RecipeStatic* SimulatedPlayer::whatToMake(const Structure& structure, const Counts& wanted,
                                                bool onlyWanted) const {
  constexpr std::int64_t stock = 8;
  const RecipeStatic* best = nullptr;
  std::int64_t bestNeed = 0;
  for (const RecipeStatic* recipe : structure.getStructureStatic()->recipeBook.recipes) {
    if (!makesItem(recipe) || canWorkOn(player(), structure, *recipe) != ValidationCode::SUCCESS ||
        !missingItems(player(), recipe->requirements).empty())
      continue;
    const std::int32_t id = product(recipe)->getDatabaseID();
    const auto found = wanted.find(id);
    const bool isWanted = found != wanted.end() && found->second > 0;
    if (onlyWanted && !isWanted) continue;
    std::int64_t queued = 0;
    for (const auto& one : structuresOf(player())) {
      for (const CraftingQueuedItem& item : one->craftingQueue.internalQueuedItems())
        queued += item.recipeId == recipe->databaseId;
    }
    const std::int64_t need = isWanted ? 100 + found->second : stock - player().inventory.count(id) - queued;
    if (need <= bestNeed) continue;
    best = recipe;
    bestNeed = need;
  }
  return best;
}

bool SimulatedPlayer::canBeMade(std::int32_t itemId) const {
  const EntityStatic* item = findDefinition<EntityStatic>(itemId);
  const RecipeStatic* recipe = item ? item->getRecipe() : nullptr;
  const StructureStatic* workshop = recipe ? item->getStructureForRecipe(recipe) : nullptr;
  return workshop && recipe->level <= level() && countEntities(player(), *workshop) > 0 &&
         std::ranges::all_of(recipe->requirements, [&](const InventoryEntityPtr& part) {
           return isCoins(*part) || player().inventory.count(part->getDatabaseID()) >= part->count ||
                  canBeMade(part->getDatabaseID());
         });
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

std::optional<SimulatedPlayer::Spot> SimulatedPlayer::freeSpot(const WorldEntityStatic& entry,
                                                               std::int32_t islandId) const {
  for (const auto& [id, grid] : player().getIslandByID(islandId)->getGrids()) {
    if (!IsGridUnlocked(player(), islandId, id)) continue;
    for (std::int32_t y = 0; y < grid->getHeight(); ++y) {
      for (std::int32_t x = 0; x < grid->getWidth(); ++x) {
        if (grid->isOpen(x, y, entry.getWidth(islandId), entry.getHeight(islandId), false, 0))
          return Spot{id, x, y};
      }
    }
  }
  return {};
}

}  // namespace quav
