#include "base/numbers.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

// --- items

void PlayerState::raiseItemEvent(std::int32_t itemId, std::int32_t count) {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  game.getQuestManager().triggerEvent(*this, game.getTime(), {{QuestEventName::IN_INVENTORY, itemId, count}});
}

void PlayerState::addItem(InventoryType which, std::int32_t itemId, std::int64_t count) {
  raiseItemEvent(itemId, cut32(count));
  getInventory(which).internalFindItem(itemId)->internalAddCount(count);
}

void PlayerState::addItem(InventoryType which, const InventoryEntity& entry) {
  addItem(which, entry.getDatabaseID(), cut32(entry.count));
}

void PlayerState::addItems(InventoryType which, const InventoryEntityList& entries) {
  for (const InventoryEntityPtr& entry : entries) addItem(which, *entry);
}

void PlayerState::removeItem(InventoryType which, const InventoryEntity& entry) {
  const std::int64_t count = entry.count;  // the entry may be the very one that changes
  if (entry.getInventoryVisible()) raiseItemEvent(entry.getDatabaseID(), wrappingSubtract(0, cut32(count)));
  getInventory(which)
      .internalFindItem(entry.getDatabaseID())
      ->internalAddCount(wrappingSubtract(std::int64_t{0}, count));
}

void PlayerState::removeItems(InventoryType which, const InventoryEntityList& entries) {
  for (const InventoryEntityPtr& entry : entries) removeItem(which, *entry);
}

void PlayerState::refundItem(InventoryType which, const InventoryEntity& entry) {
  getInventory(which).internalFindItem(entry.getDatabaseID())->internalAddCount(entry.count);
}

void PlayerState::addPiggybank(CommandXPEnum commandType, std::int32_t count) {
  const EntityStatic* coin = tuning().piggybankCoin;
  const XPTable* coins = coin ? tuning().getCommandPiggybankXP(commandType) : nullptr;
  if (!coins) return;
  const std::int32_t id = coin->getDatabaseID();
  addItem(InventoryType::Default, id, coins->tableLong(count));
  if (GameServerStateBase::isForFrontEnd) InterfacePort::current().showGained({id, inventory.count(id)});
}

void PlayerState::updateRecipeList(const RecipeStatic& recipe) {
  inventory.internalSetItem({recipe.getDatabaseID(), 1});
}

void PlayerState::updateRecipeList(std::int32_t monsterId) {
  if (const RecipeStatic* recipe = findMonsterRecipe(monsterId)) updateRecipeList(*recipe);
}

// --- tokens

std::int32_t PlayerState::tokenCollectTimerId() const {
  const TimeStampStatic* timer = tuning().lastTokenCollected;
  return timer ? timer->getDatabaseID() : 0;
}

ServerTime PlayerState::latestTokenCollected() const {
  const TimeStampEntity* stamp = inventory.hasTimeStamp(tokenCollectTimerId());
  return stamp ? stamp->time : ServerTime();
}

void PlayerState::setLatestTokenCollected(ServerTime time) {
  inventory.addTimeStamp({tokenCollectTimerId(), time});
}

// --- favourites

void PlayerState::favoriteMonster(WorldEntity* entity, bool favorite) const {
  if (auto* monster = dynamic_cast<Monster*>(entity)) monster->favoriteMonster(favorite);
}

std::vector<std::shared_ptr<Monster>> PlayerState::storedMonsters() const {
  std::vector<std::shared_ptr<Monster>> monsters;
  for (const auto& [instanceId, stored] : storage) {
    if (auto monster = std::dynamic_pointer_cast<Monster>(findItemInstance(instanceId)))
      monsters.push_back(monster);
  }
  return monsters;
}

std::vector<std::shared_ptr<Monster>> PlayerState::getFavoriteMonsters() const {
  std::vector<std::shared_ptr<Monster>> favorites;
  for (const std::shared_ptr<Monster>& monster : only<Monster>(getIslandItems(coreIslandId()))) {
    if (monster->getFavorite()) favorites.push_back(monster);
  }
  for (const std::shared_ptr<Monster>& monster : storedMonsters()) {
    if (monster->getFavorite()) favorites.push_back(monster);
  }
  return favorites;
}

std::vector<std::int32_t> PlayerState::selectRandomFavoriteMonsters(
    const std::vector<std::int32_t>& removedFavorites) {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  const int version = game.getStaticDataVersion();
  if (version < dataSince::drawnFavorites || !questRNG) return {};

  // Only free monsters on the core island can be picked, but favourites in storage count too.
  std::vector<std::int32_t> candidates;
  std::int32_t castleLevel = 0, favoriteCount = 0;
  const auto isFavorite = [&](const Monster& monster) {
    return monster.getFavorite() || std::ranges::count(removedFavorites, monster.instanceId);
  };
  for (const WorldEntityPtr& entity : getIslandItems(coreIslandId())) {
    if (isCastle(*entity)) castleLevel = std::max(castleLevel, wrappingSubtract(entity->getLevel(), 1));
    const auto* monster = dynamic_cast<const Monster*>(entity.get());
    if (!monster) continue;
    if (isFavorite(*monster)) {
      ++favoriteCount;
    } else if (version < dataSince::busyMonsters || !monster->isBusy()) {
      candidates.push_back(monster->instanceId);
    }
  }
  for (const std::shared_ptr<Monster>& monster : storedMonsters()) favoriteCount += isFavorite(*monster);

  const std::int32_t allowed = static_cast<std::int32_t>(removedFavorites.size()) +
                               std::min(castleLevel, tuning().favoriteMonsterState.maxRandomFavorites) -
                               favoriteCount;
  if (allowed < 1) return {};
  while (candidates.size() > static_cast<std::size_t>(allowed)) {
    candidates.erase(candidates.begin() + questRNG->rand(static_cast<std::int32_t>(candidates.size())));
  }
  return candidates;
}

}  // namespace quav
