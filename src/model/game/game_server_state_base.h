#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "json/json_builders.h"
#include "model/game/command_attributes.h"
#include "model/game/command_registry.h"
#include "model/player/server_time.h"

namespace quav {

class Clock;
class CouponList;
class Friend;
class GameStaticState;
class LeaderboardData;
class MetricsData;
class PlayerState;
class QuestManagerBase;
class ServerCommand;
class ServerCommandQueue;
class VykServerMasterText;
struct GameMakePurchase;
struct LastViewed;
struct ResponseLaunchCommands;

// The game as the shared rules see it: the time, the players, the commands on their way, the session, and the
// snapshot that the server has confirmed. Rules and commands need no more than this. The client and a server
// each derive their own from it.
class GameServerStateBase : public Tracked {
 public:
  // The one game. Whoever derives it says where it is, before any rule asks.
  static GameServerStateBase& Instance() { return find_(); }
  static void setInstance(GameServerStateBase& (*find)()) { find_ = find; }

  static constexpr int DATA_FORMAT_VERSION = -1;  // that of data which the client makes itself

  // A request to the game server is an object with a name and its data.
  static constexpr const char* REQUEST_KEY = "request";
  static constexpr const char* REQUEST_DATA_KEY = "data";
  static constexpr const char* REQUEST_SUBMIT_COMMANDS = "submitCommand";
  static constexpr const char* REQUEST_PLAYER_UPDATE = "playerUpdate";
  static constexpr const char* REQUEST_PLAYER_SYNC = "playerSync";
  static constexpr const char* REQUEST_DAILY_QUEST = "dailyQuest";
  static constexpr const char* REQUEST_SESSION_DATA = "session";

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
  virtual std::string getClientHash() const { return ""; }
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

  // --- players
  void setPlayer(std::shared_ptr<PlayerState> player);  // as both
  bool isVisiting() const { return activePlayer != uiPlayer; }
  static constexpr std::int32_t maxPlayerNameLength = 15;
  static constexpr std::int32_t maxPlayerMessageLength = 35;

  QuestManagerBase& getQuestManager() const { return *questManager; }

  // --- the catalogue
  GameStaticState* getStaticData() const { return staticData.get(); }
  std::int32_t getMTFTimestamp() const;  // of the server's texts

  // --- commands
  // One as of now. It has no offer yet.
  template <class Command, class... Fields>
  std::shared_ptr<Command> command(const Fields&... fields) const {
    auto made = std::make_shared<Command>();
    made->when = getTime();
    if constexpr (sizeof...(fields) > 0) made->fields() = std::tie(fields...);
    return made;
  }
  // Runs a command, takes the token that its offer costs, and raises the player's level. Check it first: it
  // runs whatever `valid` would say.
  MetricsData& processGameCommand(ServerCommand& command);
  virtual void processCommandQueue(ServerCommandQueue& queue);  // skips what this client does not know
  std::int32_t outstandingCommands() const;                     // that the server has not confirmed
  bool isCommandInFlight(const ServerCommand& command) const;   // this very object is one of them
  virtual void checkPlayerLevel();
  std::shared_ptr<ServerCommand> internalCreateCommand(const JsonObject& json) const {
    return commandClasses.create(json);
  }
  // How they are gathered, where they do not say otherwise.
  const CommandAttributes& getDefaultAttributes() const { return currentDefaultAttributes; }
  virtual void internalSetDefaultAttributes(const CommandAttributes& attributes) {
    currentDefaultAttributes = attributes;
  }

  // --- the confirmed snapshot and the saved engine state
  virtual JsonObjectBuilder toJsonBuilder() const;
  JsonObject toJson() const { return toJsonBuilder().build(); }
  // Goes on from {"state": engine state, "playerData": player}, with all commands that the server has not
  // confirmed run again; or, from an object over nothing, makes a new player. Batches under "confirmed"
  // become part of the player first. When it throws, the game is as it was.
  virtual void fromJson(int dataFormat, const JsonObject& json);
  void resetPlayerState(int dataFormat, const JsonObject& json);
  void resetPlayerState(std::shared_ptr<PlayerState> stateData);
  // What the server has confirmed, and then what it has added, becomes part of the snapshot. False when some
  // of it fails, which costs nothing else: ask the server for a player then.
  bool replayOntoSnapshot(const std::vector<JsonObject>& batches);
  void startNextSession(std::string sessionId, std::int32_t sessionIndex);
  JsonObject expectedServerState() const;
  // A copy of the snapshot that has done all that the server has not confirmed, as the server's will.
  std::shared_ptr<PlayerState> expectedPlayer();

  // --- news for the screens, raised once the player has what the server sent
  Event<> marketupdated;
  Event<> friendsupdated;
  Event<> mailboxUpdated;
  Event<> mailboxUIUpdated;  // there is new mail, which has not come yet
  Event<> BulletinUpdated;
  Event<const std::shared_ptr<Friend>&> friendAdded;  // none when that failed
  Event<> AdSegmentDataUpdated;
  Event<bool> visitUpdate;  // whether the visit takes place
  Event<const ServerCommand&> MarketPurchaseResponseReceived;
  Event<> SkyboatHelpResponseReceived;
  Event<> TokenDataUpdated;
  Event<> StarChartBoardUpdated;
  Event<const LeaderboardData&> IslandLeaderboardResponseReceived;

  // --- hooks; nobody listens here
  virtual void AllDataReady(int /*newStaticDataVersion*/) {}  // the catalogue has been read
  // What the server has the client do.
  virtual void logOut(bool /*forgetsPlayer*/) {}
  virtual void takePlayer(const std::shared_ptr<PlayerState>& /*player*/) {}
  virtual void launch(const ResponseLaunchCommands& /*commands*/) {}
  virtual void saveScheduleData() {}
  virtual void debugPrintWarningCommand(std::string_view /*text*/) const {}
  virtual void SendMetricEvent(std::string_view /*name*/,
                               const std::map<std::string, std::string>& /*data*/) {}

  ServerTime currentFrameTime, currentInternalTime;
  std::shared_ptr<GameStaticState> staticData;
  std::shared_ptr<CouponList> couponList;
  std::shared_ptr<VykServerMasterText> serverMTF;
  CommandRegistry commandClasses;

  // On whom commands act: who signed in, or the snapshot in a replay.
  std::shared_ptr<PlayerState> activePlayer;
  std::shared_ptr<PlayerState> uiPlayer;               // whom the screens show: who signed in, or a friend
  std::shared_ptr<PlayerState> lastSaveSnapshot;       // as the server has last confirmed it
  std::shared_ptr<ServerCommandQueue> currentQueue;    // commands that have not been sent
  std::shared_ptr<ServerCommandQueue> lastSavedQueue;  // those sent and not yet confirmed, or none
  std::string currentSessionId;
  std::int32_t currentSessionIndex = 0;
  std::int32_t currentSequenceIndex = 0;  // of the next batch

  std::unique_ptr<LastViewed> lastViewed;
  std::shared_ptr<GameMakePurchase> delayedPurchase;  // with which the store goes on in the next frame

 protected:
  // Runs the command's own part on the active player.
  virtual MetricsData& processGameCommandInternal(ServerCommand& command) = 0;
  // A copy of the snapshot does all that the server has not confirmed.
  void runUnconfirmedAgain(const std::shared_ptr<PlayerState>& player);

 private:
  static GameServerStateBase& nobody();
  static inline GameServerStateBase& (*find_)() = nobody;

  bool runAgain(ServerCommandQueue& queue, const std::shared_ptr<PlayerState>& player);
  void consumeToken(const ServerCommand& command);

  const Clock* clock_;
  ServerTime lastSyncedServerTime, lastSyncedClientTime;
  std::unique_ptr<QuestManagerBase> questManager;
  CommandAttributes currentDefaultAttributes;
};

}  // namespace quav
