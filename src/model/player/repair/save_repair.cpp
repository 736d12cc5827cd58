#include "model/player/repair/save_repair.h"

#include "base/log.h"
#include "model/game/game_server_state_base.h"
#include "model/game/player_scope.h"
#include "model/player/repair/upgrade_and_repair.h"
#include "model/rules/versions.h"

namespace quav {

bool updateStaticDataVersion(const std::shared_ptr<PlayerState>& player, ServerTime when,
                             std::int32_t targetClientVersion, std::int32_t targetStaticDataVersion) {
  if (player->info.staticDataVersion > targetStaticDataVersion) return false;
  const std::shared_ptr<PlayerState> before = player->deepCopy();
  const ActivePlayerScope scope(player);  // the rules look things up in the active player
  try {
    return SaveRepair(*player, when, targetClientVersion, targetStaticDataVersion).run();
  } catch (...) {
    *player = std::move(*before);
    throw;
  }
}

void addNewPlacements(const std::shared_ptr<PlayerState>& player, ServerTime when) {
  const ActivePlayerScope scope(player);
  SaveRepair(*player, when, getClientVersion(), getStaticDataVersion()).addNewPlacements();
}

bool SaveRepair::run() {
  const std::int32_t loaded = GameServerStateBase::Instance().getStaticDataVersion();
  Log::info("Update Static Data START: {} => {} - Loaded: {}", from, to, loaded);

  if (concerns(serverUnbreakCastleValue)) remapCastleLevels();
  if (concerns(serverGeneratedQuests)) splitQuestIds();
  reattachIslands();
  if (serverUnbreakZodiacIsland.brokenIn(from)) handOutZodiacIsland();
  if (serverUnbreakBoats_pt2.brokenIn(from) && serverUnbreakBoats.fixedIn(to)) replaceAirships();
  sweepEntities();
  if (concerns(serverDeletestrayOrders)) removeStrayOrders();
  if (serverFixMarket.brokenIn(from)) resetMarketSize();
  if (concerns(serverGiveFavorites)) handOutFavorites();
  if (concerns(serverTeleportTutorialBroken)) finishTeleporterTutorial();
  if (concerns(serverNovemberBroken)) moveTokenOntoBoard();
  if (concerns(serverDailyStreak)) payOutStreak();
  if (serverDailyStreak.brokenIn(from)) cutStreak();
  if (serverDiceTutorialBroken.brokenIn(targetClientVersion)) finishDiceTutorial();
  if (concerns(serverSyncPlayer_14479)) {
    raiseHatcherySlots();
    addMissingGridsAndRifts();
  }
  if (concerns(serverSyncPlayer_14593)) addMissingGrids();
  if (concerns(serverSyncPlayer_15240)) {
    restoreAchievements();
    changed = true;
  }
  const bool result = changed;  // what follows does not count
  if (result) Log::routineWarning("Update Static Data DONE: {} => {} - Loaded: {}", from, to, loaded);

  if (concerns(serverAddWishingWell)) addWishingWell();
  if (concerns(serverAddDeconstructor)) addDeconstructor();
  return result;
}

bool SaveRepair::concerns(const UpgradeAndRepair& repair) const {
  return repair.requiresFix(from, to, player.info.lastLogin);
}

void SaveRepair::log(std::string_view what) const { Log::warning("{}: {}", what, player.info.userGameId); }

}  // namespace quav
