#include "model/player/entities/monster.h"

#include <algorithm>
#include <limits>
#include <set>

#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"

namespace quav {

void Monster::jsonKeys(JsonKeys& json) {
  WorldEntity::jsonKeys(json);
  json.key("name", name);
  json.key("level", level);
  json.key("xp", xp);
  json.key("costume", costume, 0);
  json.key("costume_equipped", costumeEquipped, false);
  optionalFlagKey(json, "favorite", FAVORITE_FLAG);
  constexpr const char* lockoutKey = "favorite_lockout";
  if (json.reading()) favoriteLockout.emplace();
  if (json.reading() ? json.reading()->containsKey(lockoutKey) : favoriteLockout.has_value()) {
    json.key(lockoutKey, *favoriteLockout);
  }
  json.key("cached_coins", cachedCoins, 0);
  json.key("likes", currentLikes, {});
  if (JsonObjectBuilder* writing =
          json.writing()) {  // nobody reads these any more, but they are part of the format
    writing->add("request", 0);
    writing->add("cave", false);
  }
}

const MonsterStatic* Monster::getMonsterStatic() const {
  return dynamic_cast<const MonsterStatic*>(staticData.Object());
}

const EntityStatic* Monster::OriginalMonster() const {
  const MonsterStatic* definition = getMonsterStatic();
  return definition ? dynamic_cast<const MonsterStatic*>(definition->originalMonsterRef.Object()) : nullptr;
}

std::int32_t Monster::OriginalMonsterDatabaseId() const {
  const MonsterStatic* definition = getMonsterStatic();
  return definition ? definition->originalId() : 0;
}

// --- experience

std::int32_t Monster::nextLevel() const {
  const MonsterStatic* definition = getMonsterStatic();
  const XPTable* table = definition ? definition->xpTable : nullptr;
  return table ? table->tableInt(level) : 0;
}

bool Monster::isMaxLevel() const {
  return level >= tuning().maxMonsterLevel || level == std::numeric_limits<std::uint8_t>::max();
}

void Monster::addXp(PlayerState& player, std::int32_t amount) {
  if (isMaxLevel() || !getMonsterStatic()) return;
  xp = wrappingAdd(xp, amount);
  const GameServerStateBase& game = GameServerStateBase::Instance();
  while (xp >= nextLevel()) {
    xp = wrappingSubtract(xp, nextLevel());
    ++level;
    game.getQuestManager().triggerEvent(player, game.getTime(),
                                        {{QuestEventName::MONSTER_STATIC, staticData.Id()},
                                         {QuestEventName::MONSTER_LEVEL, level},
                                         {QuestEventName::ISLAND_STATIC, islandDatabaseId}});
    if (isMaxLevel()) {
      xp = 0;
      return;
    }
  }
}

void Monster::upgradeToLevel(PlayerState& player, std::int32_t newLevel) {
  while (level < newLevel && !isMaxLevel()) {
    const std::int32_t before = level;
    addXp(player, nextLevel());
    xp = 0;
    if (level == before) return;
  }
}

// --- likes

bool Monster::likes(std::int32_t databaseId) const {
  const MonsterStatic* definition = getMonsterStatic();
  return definition && contains(definition->monsterLikes, databaseId, &EntityStaticDbRef::Id);
}

void Monster::removeLikedItem(std::int32_t databaseId) {
  const auto found = std::ranges::find(currentLikes, databaseId);
  if (found != currentLikes.end()) currentLikes.erase(found);
}

std::int32_t Monster::likedItemCount(std::int32_t databaseId) const {
  return static_cast<std::int32_t>(std::ranges::count(currentLikes, databaseId));
}

std::int32_t Monster::uniqueLikes() const {
  return static_cast<std::int32_t>(std::set(currentLikes.begin(), currentLikes.end()).size());
}

// --- costume and coins

const EntityStatic* Monster::CostumeUnlockRequirement() const {
  const MonsterStatic* definition = getMonsterStatic();
  return definition ? definition->costumeUnlockRequirement : nullptr;
}

void Monster::cacheCoins(std::int32_t amount) { cachedCoins = wrappingAdd(cachedCoins, amount); }

void Monster::ResetCoinProduction(ServerTime time) {
  if (const QuestPtr order = getOrder(instanceId)) {
    order->timer.start = time;
  }
}

void Monster::reset(PlayerState& /*player*/, ServerTime time) { ResetCoinProduction(time); }

}  // namespace quav
