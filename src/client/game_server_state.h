#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "foundation/singletons/reset_helper.h"
#include "model/game/game_server_state_base.h"

namespace quav {

class AutomaticCommands;
class CommandSender;
class ConnectionStatus;
class LocalData;
class PlayerSync;
class SaveFiles;
class ServerSession;
enum class ValidationCode : std::int32_t;
struct ResponseDLCSync;

// The client's one game. What the player does is checked and run here at once; the parts below keep it on the
// device and come to an agreement with the server. A menu acts in the player's name like this:
//
//   GameServerState& game = GameServerState::Instance();
//   const auto favorite = game.command<GameEntityFavorite>(monster.instanceId, true);
//   if (game.isValidCommand(*favorite, true)) game.commandExecute(favorite);
class GameServerState final : public GameServerStateBase, private IResettable {
 public:
  // --- the one instance, which lives until the next game reset
  static GameServerState& Instance();  // made on first use and never absent
  static bool InstanceExists();
  static void install();       // for the rules, which know only the base
  static void Initialize();    // forgets it; the next use makes another
  static void finishSaving();  // before the program ends, while the engine still stands
  ~GameServerState() override;

  // Without a server the game agrees with itself. Set it before the game starts.
  static inline bool disableServer = false;

  // --- what the player does
  void applyBestOffer(ServerCommand& command) const;  // of those that may lower its cost or raise its reward

  // May the player do it? While visiting a friend hardly anything is allowed.
  ValidationCode commandValidate(ServerCommand& command);
  bool isValidCommand(ServerCommand& command, bool showError);

  // Does it, whether or not it is valid: ask first. Afterwards it is on the device, and waits for the server.
  void commandExecute(const std::shared_ptr<ServerCommand>& command);  // nothing that is forbidden on a visit
  void enqueueCommand(const std::shared_ptr<ServerCommand>& command);
  // All of that at once: with the best offer, and only when it is valid. Says why not, and shows nothing.
  ValidationCode tryCommand(const std::shared_ptr<ServerCommand>& command);

  Event<const ServerCommand&> CommandExecuted;

  // --- from the start of the program to its end
  void Init();                                           // once somebody may be signed in
  void gatherStaticData(int newStaticDataVersion);       // the catalogue; throws when it cannot be built
  void AllDataReady(int newStaticDataVersion) override;  // the same, and then the player's save
  void saveStaticData() const;                           // keeps the catalogue on the device, as JSON
  void loadStaticData();  // that one becomes the game's; throws when it cannot be read
  void Login();           // the save of whoever is signed in
  void update();          // every frame. What it throws costs only the rest of that frame.
  bool ready() const;     // to play
  void returnHome();      // from a visit
  void OnAppPause();
  void doLogout();
  bool requiresLogout = false;  // the server has agreed to it
  // Leaves the session and starts the scenes afresh. A message is the key of what the player is told then.
  void resetState();
  void kickUser(const std::string& message = "");
  static bool isGameResetting();

  Event<> StateLoaded;
  Event<const std::string&, int, int> OnStatusUpdate;  // a text's key, and how much of how much is done

  // --- which content is current, as the server says; none until it has
  std::shared_ptr<ResponseDLCSync> dlcAvailability;
  Event<const ResponseDLCSync&> OnNewDLC;

  // --- its parts
  const std::unique_ptr<ConnectionStatus> connectionStatus;
  const std::unique_ptr<ServerSession> session;         // who plays, and the login at the game server
  const std::unique_ptr<CommandSender> sender;          // when commands leave, and what becomes of them
  const std::unique_ptr<PlayerSync> playerSync;         // the server's player in place of this one
  const std::unique_ptr<SaveFiles> saves;               // what is kept on the device
  const std::unique_ptr<LocalData> local;               // what only this device knows about the player
  const std::unique_ptr<AutomaticCommands> automatics;  // what happens without the player

  // --- what the rules ask
  int getClientVersion() const override { return clientVersion; }
  int getStaticDataVersion() const override { return staticDataVersion; }
  int getDataFormatVersion() const override { return clientVersion; }
  std::string getClientHash() const override;
  std::optional<std::string> getPlatform() const override { return "android"; }
  void checkPlayerLevel() override;
  void internalSetDefaultAttributes(const CommandAttributes& attributes) override;
  void saveScheduleData() override;
  void logOut(bool forgetsPlayer) override;
  void takePlayer(const std::shared_ptr<PlayerState>& player) override;
  void launch(const ResponseLaunchCommands& commands) override;
  // An event of the player who is signed in.
  void SendMetricEvent(std::string_view name, const std::map<std::string, std::string>& data) override;

  // Rules changed with both versions; these select today's. Content that names its build sets the client's.
  int clientVersion = 17796;
  int staticDataVersion = 17831;

 protected:
  MetricsData& processGameCommandInternal(ServerCommand& command) override;

 private:
  GameServerState();
  void useStaticData(std::shared_ptr<GameStaticState> catalogue);
  void OnReset() override { Initialize(); }
  void postprocessEnqueueCommand(const std::shared_ptr<ServerCommand>& command);
  void restoreActivePlayer();
  static void resetComplete();

  bool isActivePlayerBroken_ = false;
};

}  // namespace quav
