#include "commands/account/account_sync.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/versions.h"

namespace quav {

// --- AccountSyncState

void AccountSyncState::ownKeys(JsonKeys& json) {
  json.key("newStatic", newStaticVersion);
  json.key("oldStatic", oldStaticVersion);
}

ValidationCode AccountSyncState::checkValidity(PlayerState&) {
  const std::int32_t current = getStaticDataVersion();
  return newStaticVersion >= current && oldStaticVersion == current ? ValidationCode::SUCCESS
                                                                    : ValidationCode::UNKNOWN_FAILURE;
}

void AccountSyncState::internalProcess(PlayerState&, MetricsData&) {
  updateStaticDataVersion(GameServerStateBase::Instance().activePlayer, when, getClientVersion(),
                          newStaticVersion);
}

// --- AccountUpgradeStaticData

void AccountUpgradeStaticData::ownKeys(JsonKeys& json) {
  json.key("newStatic", newStaticVersion);
  json.key("oldStatic", oldStaticVersion);
}

ValidationCode AccountUpgradeStaticData::checkValidity(PlayerState&) {
  return oldStaticVersion < newStaticVersion && newStaticVersion == getStaticDataVersion()
             ? ValidationCode::SUCCESS
             : ValidationCode::UNKNOWN_FAILURE;
}

// --- ResponseAccountSyncState

void ResponseAccountSyncState::ownKeys(JsonKeys& json) {
  if (json.writing() && newSelf) json.writing()->add("player_state", newSelf->toJson());
  if (json.reading() && json.reading()->containsKey("player_state")) {
    newSelf =
        std::make_shared<PlayerState>(getClientVersion(), json.reading()->getJsonObject("player_state"));
  }
}

// Once is enough: in a replay the player is there already.
void ResponseAccountSyncState::internalProcess(PlayerState&, MetricsData&) {
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().takePlayer(newSelf);
}

}  // namespace quav
