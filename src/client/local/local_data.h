#pragma once

#include <map>
#include <set>

#include "client/local/bulletin_list.h"
#include "client/local/local_ad_data.h"
#include "client/local/permission_manager.h"
#include "client/local/player_options.h"
#include "client/local/reliable_login_info.h"
#include "client/local/session_metrics.h"

namespace quav {

class GameServerState;

// What only this device knows about the player. Whatever changes here is saved by and by.
class LocalData : public Tracked {
 public:
  explicit LocalData(GameServerState& game);
  void update();  // every frame, also before there is a player

  PlayerOptions playerOptions;
  BulletinList bulletinNews{BulletinListType::LIST_TYPE_NEWS};
  BulletinList socialLinks{BulletinListType::LIST_TYPE_SOCIAL_LINKS};
  LocalAdData localAdData;
  SessionMetrics sessions;
  ReliableLoginInfo loginInfo;
  PermissionManager permissions;

  // --- the originals of the chromatic monsters that the player has seen on an island
  bool IsChromaticsSeen(std::int32_t islandId, std::int32_t monsterId) const;
  void UpdateChromaticsSeen(std::int32_t islandId, std::int32_t monsterId);
  // "2/7": how many kinds the player on the screen has there, of how many there are. Variants count once for
  // their original, and only once one was seen; those that stand there are seen by this.
  std::string OwnedOfTotalMonsterString(std::int32_t islandId);

 private:
  void keepFiles();
  JsonObject chromaticsSeenToJson() const;
  void readChromaticsSeen(const JsonObject& json);

  GameServerState& game_;
  std::map<std::int32_t, std::set<std::int32_t>> chromaticsSeen;  // by island
};

}  // namespace quav
