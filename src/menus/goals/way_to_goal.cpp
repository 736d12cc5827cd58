#include "menus/goals/way_to_goal.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/orders/ordering.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/entities/ui_hidden_object.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/scene_object_selection.h"
#include "island/structures/ui_structure.h"
#include "island/travelling.h"
#include "menus/context/contextbar_functions.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_index.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// The first part that is still to be done.
const QuestGoal* openPart(const QuestGoal& goal, const QuestLog* log) {
  if (log && log->result) return nullptr;
  if (goal.isEvent()) return &goal;
  for (std::size_t i = 0; i < goal.goals.size(); ++i) {
    const QuestLog* progress = log && i < log->goals.size() ? &log->goals[i] : nullptr;
    if (const QuestGoal* part = openPart(goal.goals[i], progress)) return part;
  }
  return nullptr;
}

bool isBeingCleared(const WorldEntityPtr& entity) {
  const auto obstacle = std::dynamic_pointer_cast<Structure>(entity);
  const RecipeStatic* recipe = obstacle ? queuedRecipe(*obstacle) : nullptr;
  return recipe && std::ranges::any_of(recipe->rewards, [](const InventoryEntityPtr& reward) {
           return reward->getDatabaseID() == tuning().structureDestroy.Id();
         });
}

// Where somebody can be seen: an island's inn for those who sleep there.
WorldEntityPtr whereaboutsOf(const WorldEntityPtr& entity) {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const StorageMeta* stored = player.getStorageItem(entity->instanceId);
  if (!stored) return entity;
  const EntityStatic* inn = tuning().getHotel(stored->islandId);
  const auto inns = inn ? findEntities(player, *inn, stored->islandId) : std::vector<WorldEntityPtr>();
  return inns.empty() ? nullptr : inns.front();
}

// At home, where alone monsters have wishes and buildings grow, or else on the island that is shown. What is
// about to vanish comes last, but before who sleeps.
WorldEntityPtr placed(const EntityStatic& entry) {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const std::int32_t home = coreIslandId(), shown = GameStateManager::Instance().GetCurrentIslandId();
  for (const std::int32_t island : {home, entry.getType() == EntityType::MONSTER ? home : shown}) {
    const auto found = findEntities(player, entry, island);
    if (found.empty()) continue;
    const auto lasting = std::ranges::find_if_not(found, isBeingCleared);
    return lasting == found.end() ? found.front() : *lasting;
  }
  for (const auto& monster : player.getStorageMonsters(home)) {
    if (monster->staticData.Id() == entry.getDatabaseID()) return whereaboutsOf(monster);
  }
  return nullptr;
}

// Where new monsters come from. An egg that the player has already goes first, if the wanted one is in it.
const EntityStatic* nursery(const EntityStatic* wanted) {
  const StructureStatic* hatchery = tuning().hatchery;
  const auto nest = hatchery ? std::dynamic_pointer_cast<Structure>(placed(*hatchery)) : nullptr;
  const auto isWanted = [&](const InventoryEntityPtr& monster) {
    return !wanted || monster->getDatabaseID() == wanted->getDatabaseID();
  };
  for (std::int32_t egg = 0; nest && egg < nest->craftingQueue.internalQueueCount(); ++egg) {
    const RecipeStatic* recipe = queuedRecipe(*nest, egg);
    if (recipe && std::ranges::any_of(recipe->rewards, isWanted)) return hatchery;
  }
  return tuning().breedingGround.Object();
}

const EntityStatic* anyMonster() {
  const auto monsters = getPlayerMonsters(*GameServerState::Instance().activePlayer, coreIslandId());
  return monsters.empty() ? nullptr : monsters.front()->getMonsterStatic();
}

// Something that can be built: what is cleared away yields it only once.
const EntityStatic* makerOf(std::int32_t item) {
  const RecipeIndex& index = GameServerState::Instance().getStaticData()->recipeIndex();
  for (const RecipeStatic* recipe : index.makers(item)) {
    for (const StructureStatic* structure : index.workshops(recipe->getDatabaseID())) {
      if (structure->storeVisible) return structure;
    }
  }
  return nullptr;
}

// What a goal has the player build is also where they are to do the rest of it.
const EntityStatic* buildingOf(const QuestGoal& goal) {
  if (goal.isEvent()) return goal.eventName == QuestEventName::STRUCTURE_OWNED ? goal.countable() : nullptr;
  for (const QuestGoal& part : goal.goals) {
    if (const EntityStatic* building = buildingOf(part)) return building;
  }
  return nullptr;
}

const EntityStatic* placeFor(const QuestGoal& goal) {
  const PlayerStateStatic& roles = tuning();
  switch (goal.eventName) {
    case QuestEventName::CRAFT_ITEM:
    case QuestEventName::IN_INVENTORY:
      return makerOf(cut32(goal.value));
    case QuestEventName::MONSTER_FEED_QUEST:
    case QuestEventName::MONSTER_FEED_ORDER:
      return anyMonster();
    case QuestEventName::MONSTER_ENTER_CAVE:
    case QuestEventName::CAVE_COLLECT_ITEM:
      return roles.cave;
    case QuestEventName::TELEPORT:
    case QuestEventName::TELEPORT_ISLAND_STATIC:
    case QuestEventName::TELEPORT_MONSTER_STATIC:
      return roles.teleporter;
    case QuestEventName::BOAT_FEED:
    case QuestEventName::BOAT_ORDER_COMPLETE:
      return roles.boat;
    case QuestEventName::CHROMATIC_RIFT:
      return roles.rift;
    case QuestEventName::MONSTER_HATCH:
    case QuestEventName::MONSTER_STATIC: {
      const EntityStatic* monster = goal.countable();
      return monster && (monster->storeVisible || placed(*monster)) ? monster : nursery(monster);
    }
    default:
      return goal.countable();
  }
}

void lookAt(const UIGameEntity& view) {
  if (CameraScroller* camera = CameraScroller::main(view.scene())) camera->lookAt(view.object());
}

void select(std::int32_t instanceId) {
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  UIGameEntity* view = grid ? grid->view(instanceId) : nullptr;
  if (!view) return;
  view = SceneObjectSelection::viewOf(&view->object());  // or what stands in for who is away
  lookAt(*view);
  if (view->staticData == tuning().breedingGround.Object()) {  // its egg is what the player has come for
    grid->AttemptSelectEntity(view);
    return;
  }
  // Each tap takes out one thing that is ready. The goal goes on behind them.
  const auto* workshop = dynamic_cast<const UIStructure*>(view);
  const auto queued = [&] {
    return workshop && workshop->structure() ? workshop->structure()->craftingQueue.internalQueueCount() : 0;
  };
  for (std::int32_t before = -1; before != queued();) {
    before = queued();
    grid->AttemptSelectEntity(view);
  }
  if (!workshop && !grid->SelectedEntity) grid->AttemptSelectEntity(view);  // a monster's coins came first
}

void selectOn(std::int32_t island, std::int32_t instanceId) {
  UIManager::Instance()->PopAll();
  if (GameStateManager::Instance().GetCurrentIslandId() == island) return select(instanceId);
  travelTo(island, true, [instanceId] { select(instanceId); });
}

bool isSold(std::int32_t entityId) {
  const auto* entry = findDefinition<EntityStatic>(entityId);
  return entry && entry->storeVisible;
}

// To somebody in particular, or to what is neither a thing of the player's nor one in the shop.
std::function<void()> wayWithoutPlace(const QuestGoal& goal) {
  switch (goal.eventName) {
    case QuestEventName::TELEPORT_ISLAND_STATIC: {
      const auto* island = findDefinition<IslandStatic>(cut32(goal.value));
      // Nobody hops up to the stars: who is to sing there is bought there.
      if (island && island == zodiacIsland()) {
        const auto singer = std::ranges::find_if(island->monsterSort, isSold);
        if (singer == island->monsterSort.end()) return {};
        return [there = island->databaseId, id = *singer] { BuyMonster(there, id); };
      }
      // Who is nearest to it has to grow first.
      const auto travellers = island ? travellersTo(*island) : std::vector<std::shared_ptr<Monster>>();
      const bool isTooSmall = !travellers.empty() && travellers.front()->getLevel() < island->teleportLevel;
      if (!isTooSmall || !placed(*tuning().teleporter)) return {};
      const WorldEntityPtr there = whereaboutsOf(travellers.front());
      if (!there) return {};
      return [id = there->instanceId] { selectOn(coreIslandId(), id); };
    }
    case QuestEventName::MONSTER_FEED_QUEST:
    case QuestEventName::MONSTER_FEED_ORDER: {
      // Whoever can have their wish at once goes first.
      if (goal.countable()) return {};
      GameServerState& game = GameServerState::Instance();
      const auto monsters = getPlayerMonsters(*game.activePlayer, coreIslandId());
      const auto ready = std::ranges::find_if(monsters, [&](const auto& monster) {
        return !monster->isBusy() &&
               game.isValidCommand(*game.command<GameOrderComplete>(monster->instanceId), false);
      });
      if (ready == monsters.end()) return {};
      return [id = (*ready)->instanceId] { selectOn(coreIslandId(), id); };
    }
    case QuestEventName::MONSTER_LEVEL: {
      // Whoever is nearest to that level.
      auto monsters = getPlayerMonsters(*GameServerState::Instance().activePlayer, coreIslandId());
      std::erase_if(monsters, [&](const auto& monster) { return monster->getLevel() >= goal.value; });
      const auto nearest = std::ranges::max_element(monsters, {}, &Monster::getLevel);
      if (nearest == monsters.end()) return {};
      return [id = (*nearest)->instanceId] { selectOn(coreIslandId(), id); };
    }
    case QuestEventName::MARKET_AD_CREATE:
    case QuestEventName::MARKET_AD_SELL:
      return [] {
        UIManager::Instance()->PopAll();
        openMenu("menu_market_selection");
      };
    case QuestEventName::STARCHART_THROW:
    case QuestEventName::STARCHART_ACQUIRED:
      return [] {
        UIManager::Instance()->PopAll();
        const IslandStatic* stars = zodiacIsland();
        const bool isOpen = stars && GameServerState::Instance().activePlayer->hasIsland(stars->databaseId);
        isOpen ? travelTo(stars->databaseId) : runContextAction("ShowMap");
      };
    case QuestEventName::FIND_HIDDEN_ITEM: {
      const Ref<Grid>& grid = GameStateManager::Instance().grid;
      const Ref<UIHiddenObject> crystal = grid ? grid->first<UIHiddenObject>() : nullptr;
      if (!crystal) return {};
      return [crystal] {
        UIManager::Instance()->PopAll();
        if (crystal) lookAt(*crystal);
      };
    }
    case QuestEventName::ENTITY_BUY:
      if (goal.countable()) return {};
      return [] {
        UIManager::Instance()->PopAll();
        auto* shop = UIManager::Instance()->PushMenu<BladeMenuScript>("menu_blade");
        if (shop) shop->InitToType(EntityType::DECORATION);
      };
    default:
      return {};
  }
}

}  // namespace

std::function<void()> wayTo(const Quest& quest) {
  if (!quest.data || GameServerState::Instance().isVisiting()) return {};
  const QuestGoal* part = openPart(quest.data->goals, quest.log ? &*quest.log : nullptr);
  if (!part) return {};
  if (auto way = wayWithoutPlace(*part)) return way;
  const bool isMade = part->eventName == QuestEventName::CRAFT_ITEM;
  const EntityStatic* place = isMade ? buildingOf(quest.data->goals) : nullptr;
  if (!place) place = placeFor(*part);
  if (!place) return {};
  if (const WorldEntityPtr there = placed(*place)) {
    return [id = there->instanceId, island = there->islandDatabaseId] { selectOn(island, id); };
  }
  if (!place->storeVisible) return {};
  return [id = place->getDatabaseID()] { BuyMonster(coreIslandId(), id); };
}

std::shared_ptr<Quest> goalForDuet() {
  const auto goals = goalsInOrder(GameServerState::Instance().activePlayer->activeQuests);
  const auto found = std::ranges::find_if(goals, [](const QuestPtr& quest) {
    const QuestGoal* part = openPart(quest->data->goals, quest->log ? &*quest->log : nullptr);
    return part && placeFor(*part) == tuning().breedingGround.Object();
  });
  return found == goals.end() ? nullptr : *found;
}

}  // namespace quav
