#pragma once

#include "model/player/server_time.h"

namespace quav {

// Which saves a repair concerns: those from before the version in which the fault was mended and, where there
// is a date, also newer ones that were last used before it.
struct UpgradeAndRepair {
  std::int32_t versionFixed;
  ServerTime dateFixed{};

  bool fixedIn(std::int32_t version) const { return version >= versionFixed; }
  bool brokenIn(std::int32_t version) const { return version < versionFixed; }
  bool requiresFix(std::int32_t from, std::int32_t to, ServerTime lastLogin) const {
    return fixedIn(to) && (brokenIn(from) || dateFixed.isAfter(lastLogin));
  }
};

inline constexpr UpgradeAndRepair serverDeletestrayOrders{7700, ServerTime(1476576000111)};
inline constexpr UpgradeAndRepair serverFixMarket{7700};
inline constexpr UpgradeAndRepair serverGeneratedQuests{8628};
inline constexpr UpgradeAndRepair serverUnbreakBoats{9123};
inline constexpr UpgradeAndRepair serverUnbreakBoats_pt2{9294};
inline constexpr UpgradeAndRepair serverGiveFavorites{9912};
inline constexpr UpgradeAndRepair serverUnbreakZodiacIsland{11592};
inline constexpr UpgradeAndRepair serverUnbreakCastleValue{11592};
inline constexpr UpgradeAndRepair serverCreateStructureUpgrades{11592, ServerTime(1476576000111)};
inline constexpr UpgradeAndRepair serverTeleportTutorialBroken{11592};
inline constexpr UpgradeAndRepair serverDiceTutorialBroken{11800};  // a client version
inline constexpr UpgradeAndRepair serverNovemberBroken{11954};
inline constexpr UpgradeAndRepair serverDailyStreak{12104};
inline constexpr UpgradeAndRepair serverBrokenVolumes{12511, ServerTime(1485973800000)};
inline constexpr UpgradeAndRepair serverSyncPlayer_14479{14479};
inline constexpr UpgradeAndRepair serverSyncPlayer_14593{14593};
inline constexpr UpgradeAndRepair serverSyncPlayer_15240{15241};
inline constexpr UpgradeAndRepair serverAddWishingWell{17709};
inline constexpr UpgradeAndRepair serverAddDeconstructor{17831};

}  // namespace quav
