#include "commands/entities/favorites.h"

#include <algorithm>

#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

void unmark(Monster& monster) {
  monster.favoriteMonster(false);
  if (monster.favoriteLockout) monster.favoriteLockout = EventTimer();
}

}  // namespace

// --- GameEntityFavorite

bool GameEntityFavorite::CanFavoriteMonster(const Monster& monster) {
  const auto favorites = GameServerStateBase::Instance().activePlayer->getFavoriteMonsters();
  const auto picked = std::ranges::count_if(favorites, [](const std::shared_ptr<Monster>& one) {
    const auto& lockout = one->favoriteLockout;  // which those that are drawn don't have
    return lockout && lockout->start.isValid();
  });
  return !monster.getFavorite() && picked < tuning().favoriteMonsterState.maxPlayerFavorites;
}

bool GameEntityFavorite::CanUnfavoriteMonster(const Monster& monster) const {
  const auto& lockout = monster.favoriteLockout;
  return monster.getFavorite() && lockout && !lockout->isActiveAt(when);
}

ValidationCode GameEntityFavorite::checkValidity(PlayerState& player) {
  if (GameServerStateBase::Instance().isVisiting()) return ValidationCode::IS_VISITING;
  if (getStaticDataVersion() < dataSince::favorites || !player.findItemInstance(instanceId))
    return ValidationCode::NO_ITEMS_FOUND;
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  if (!monster) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (favorite)
    return CanFavoriteMonster(*monster) ? ValidationCode::SUCCESS : ValidationCode::LIMIT_EXCEEDED;
  return CanUnfavoriteMonster(*monster) ? ValidationCode::SUCCESS : ValidationCode::INVALID_TIME;
}

void GameEntityFavorite::internalProcess(PlayerState& player, MetricsData&) {
  if (getStaticDataVersion() < dataSince::favorites) return;
  const std::shared_ptr<Monster> monster = requireMonster(player, instanceId);
  if (!favorite) return unmark(*monster);
  monster->favoriteMonster();
  ServerTime end = when;
  end.addSeconds(tuning().favoriteMonsterState.lockoutTimer);
  monster->favoriteLockout = EventTimer(when, end);
}

// --- GameEntityRefreshFavorite

ValidationCode GameEntityRefreshFavorite::checkValidity(PlayerState& player) {
  if (instanceId < 1) return ValidationCode::SUCCESS;
  if (!player.findItemInstance(instanceId)) return ValidationCode::NO_ITEMS_FOUND;
  return findMonster(player, instanceId) ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

void GameEntityRefreshFavorite::internalProcess(PlayerState& player, MetricsData&) {
  if (getStaticDataVersion() < dataSince::drawnFavorites) return;
  std::vector<std::int32_t> removed;
  for (const std::shared_ptr<Monster>& monster : player.getFavoriteMonsters()) {
    if (monster->instanceId == instanceId) removed.push_back(instanceId);
  }
  const std::vector<std::int32_t> drawn = player.selectRandomFavoriteMonsters(removed);
  for (const std::int32_t id : removed) unmark(*requireMonster(player, id));
  for (const std::int32_t id : drawn) {
    const std::shared_ptr<Monster> monster = requireMonster(player, id);
    monster->favoriteMonster();
    triggerEvent(player, {{QuestEventName::MONSTER_BONUS_ASSIGNED, monster->staticData.Id()}});
  }
}

}  // namespace quav
