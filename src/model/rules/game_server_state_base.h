#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/json_builder_factory.h"
#include "model/player/server_time.h"

namespace quav {

class Clock;
class CommandAttributes;
class EntityStatic;
class CouponList;
class Friend;
class GameStaticState;
class IslandStatic;
class LeaderboardData;
class Mailbox;
class MetricsData;
class NewsPaper;
class Offer;
class PlayerMarket;
class PlayerState;
class QuestManager;
class ServerCommand;
class ServerCommandQueue;
class TimeStampStatic;
class TokenStatic;
class VykServerMasterText;
class WorldEntity;

// The game as the shared rules see it: the catalogue, the players, the commands on their way, and the time.
// The client and a server each derive their own from it; rules reach it through GameServerState::Instance().
//
// Its operations stand in one source file for each subject, named after it.
class GameServerStateBase {
 public:
  static inline const JsonBuilderFactory JsonFactory;
  static constexpr int DATA_FORMAT_VERSION = -1;  // that of data which the client makes itself

  // True but for the moments in which confirmed commands are replayed onto the snapshot. Effects that a
  // player sees run only then. Switch it with ReplayScope, never by hand.
  static inline bool isForFrontEnd = true;

  GameServerStateBase();
  GameServerStateBase(const GameServerStateBase&) = delete;
  virtual ~GameServerStateBase();

  // --- versions, which decide which rules hold
  virtual int getClientVersion() const = 0;
  virtual int getStaticDataVersion() const = 0;
  virtual int getDataFormatVersion() const = 0;
  virtual std::optional<std::string> getPlatform() const { return {}; }

  // --- time
  // The clocks of the device; the system's until set.
  const Clock& clock() const { return *clock_; }
  void setClock(const Clock& clock);
  ServerTime internalNowCalanderTime() const;
  ServerTime internalNowServerTime() const;  // the last time the server told, and what has passed since
  void internalupdateServerSync(ServerTime serverTime);
  void updateFrameTime(ServerTime newTime);
  ServerTime now() const { return currentInternalTime; }  // without the player's shifted clock
  ServerTime internalNow() const { return currentInternalTime; }
  ServerTime getTime() const { return currentFrameTime; }  // what commands are stamped with

  // --- the catalogue and the coupons
  GameStaticState* getStaticData() const { return staticData.get(); }
  virtual const Offer* getCoupon(int couponId) const = 0;
  // None without a coupon list.
  const std::map<std::int32_t, std::shared_ptr<TokenStatic>>* getTokens() const;
  const std::map<std::int32_t, std::shared_ptr<TimeStampStatic>>* getTimeStamps() const;

  // --- the definitions that play fixed roles; 0 or none without a catalogue
  static std::int32_t CoinsID();
  static std::int32_t DiamondsID();
  static const IslandStatic* coreIsland();
  static const IslandStatic* limboIsland();
  static const IslandStatic* island(std::int32_t islandId);

  // --- what the player has placed of one kind
  std::vector<std::shared_ptr<WorldEntity>> findEntities(const EntityStatic& entry, std::int32_t islandId) const;
  std::int32_t countEntities(const EntityStatic& entry, std::int32_t islandId) const;

  ServerTime currentFrameTime, currentInternalTime;
  std::shared_ptr<GameStaticState> staticData;
  std::shared_ptr<CouponList> couponList;
  std::shared_ptr<PlayerState> activePlayer;  // on whom the rules act

 private:
  const Clock* clock_;
  ServerTime lastSyncedServerTime, lastSyncedClientTime;
};

}  // namespace quav
