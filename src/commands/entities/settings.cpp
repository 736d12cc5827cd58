#include "commands/entities/settings.h"

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/versions.h"

namespace quav {

// --- GameEntityMute

ValidationCode GameEntityMute::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const bool isSo = mute < 0        ? entity->volume == wrappingSubtract(0, mute)
                    : settingVolume ? entity->volume == mute
                                    : entity->getMuted() == (mute > 0);
  return isSo ? ValidationCode::LIMIT_EXCEEDED : ValidationCode::SUCCESS;
}

void GameEntityMute::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  if (mute < 0) {
    entity->volume = wrappingSubtract(0, mute);
  } else if (settingVolume) {
    entity->volume = mute;
  } else {
    entity->setMuted(mute > 0);
  }
  metrics.add("entity", entity.get());
}

// --- GameEntityRename

ValidationCode GameEntityRename::checkValidity(PlayerState& player) {
  return findMonster(player, instanceId) ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

void GameEntityRename::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Monster> monster = requireMonster(player, instanceId);
  const MonsterStatic& definition = *monster->getMonsterStatic();
  if (!name) {
    monster->name = definition.getDefaultName(player.myGlobalRNG);
  } else {
    RNG afterDraw = player.myGlobalRNG;
    if (getClientVersion() < clientSince::drawnNames && definition.getDefaultName(afterDraw) == name) {
      player.myGlobalRNG = afterDraw;
    } else {
      triggerEvent(player, {{QuestEventName::MONSTER_RENAME, 0}});
    }
    monster->name = *name;
  }
  metrics.add("entity", monster.get());
}

// --- costumes

namespace {

// What both commands ask first.
ValidationCode checkCostumes(const PlayerState& player, std::int32_t instanceId) {
  if (GameServerStateBase::Instance().isVisiting()) return ValidationCode::IS_VISITING;
  if (getStaticDataVersion() < dataSince::costumes || !player.findItemInstance(instanceId))
    return ValidationCode::NO_ITEMS_FOUND;
  return findMonster(player, instanceId) ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

}  // namespace

ValidationCode GameEntityCostumeChange::checkValidity(PlayerState& player) {
  const ValidationCode code = checkCostumes(player, instanceId);
  if (code != ValidationCode::SUCCESS) return code;
  return findMonster(player, instanceId)->costumeEquipped == equipped ? ValidationCode::REQUIREMENTS_NOT_MET
                                                                      : ValidationCode::SUCCESS;
}

void GameEntityCostumeChange::internalProcess(PlayerState& player, MetricsData&) {
  requireMonster(player, instanceId)->costumeEquipped = equipped;
}

ValidationCode GameEntityUnlockCostume::checkValidity(PlayerState& player) {
  const ValidationCode code = checkCostumes(player, instanceId);
  if (code != ValidationCode::SUCCESS) return code;
  if (player.inventory.count(itemId) < 1) return ValidationCode::NO_ITEMS_FOUND;
  return findMonster(player, instanceId)->getCostumeUnlocked() ? ValidationCode::REQUIREMENTS_NOT_MET
                                                               : ValidationCode::SUCCESS;
}

void GameEntityUnlockCostume::internalProcess(PlayerState& player, MetricsData& metrics) {
  if (getStaticDataVersion() < dataSince::costumes) return;
  requireMonster(player, instanceId)->unlockCostume();
  const InventoryEntity item(itemId, 1);
  metrics.add("item", &item);
  player.addItem(PlayerState::InventoryType::Default, itemId, -1);
}

}  // namespace quav
