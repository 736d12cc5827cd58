#include "client/support/support_report.h"

#include "client/game_server_state.h"
#include "client/saves/player_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_addresses.h"
#include "client/server/server_session.h"
#include "client/support/csr_log_monitor.h"
#include "client/support/object_dump.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "foundation/files/vfs.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"

namespace quav {
namespace {

constexpr const char* accountsAlias = "accounts";

// Gives how many it has found. Not every game has all file systems.
std::size_t attachFiles(CSRReport& report, const std::string& alias, const std::string& folder,
                        const std::string& pattern) {
  const std::shared_ptr<FileSystem> files = VFS::GetFileSystem(alias);
  if (!files) return 0;
  const std::vector<std::string> found = files->find(folder, pattern, true);
  for (const std::string& path : found) report.fileLocations.emplace_back(alias, path);
  return found.size();
}

// While the secure store fails, the accounts of older versions keep what one signs in with in their file.
bool holdsSecrets(const std::string& accounts) {
  const std::string text = VFS::LoadStringFromFile(accountsAlias, "", accounts).value_or("");
  return text.find("\"password\"") != text.npos || text.find("\"token\"") != text.npos;
}

// A desktop has no second storage, so both are the same.
JsonObject describeDevice() {
  Platform& platform = Engine::current().platform();
  const Storage& storage = platform.storage();
  const Device& device = platform.device();
  return JsonObjectBuilder()
      .add("freeSpaceInternal", storage.freeBytes())
      .add("freeSpaceExternal", storage.freeBytes())
      .add("totalSpaceInternal", storage.totalBytes())
      .add("totalSpaceExternal", storage.totalBytes())
      .add("systemInfo", ObjectDump(typeOf<Device>())
                             .field("deviceModel", device.model)
                             .field("deviceVendor", device.vendor)
                             .field("operatingSystem", device.system + " " + device.release)
                             .field("locale", device.locale)
                             .field("processorCount", device.processors)
                             .field("systemMemorySize", device.memoryMegabytes)
                             .field("appVersion", device.appVersion)
                             .field("appBuild", device.appBuild))
      .build();
}

Value describePlayer(const std::shared_ptr<PlayerState>& player) {
  if (!player) return {};
  const JsonObject saved = player->toJson();
  saved.put("___TYPE_NAME___", typeOf<PlayerState>().fullName());
  return saved;
}

// Nothing in it lets anybody act as the player.
JsonObject describeGame(const GameServerState& game) {
  const ConnectionStatus& connection = *game.connectionStatus;
  const ServerSession& session = *game.session;
  const CommandSender& sender = *game.sender;
  Value activePlayer;  // the same for both who are one, so that the dump knows it
  return ObjectDump(typeOf<GameServerState>())
      .field("clientVersion", game.clientVersion)
      .field("clientHash", game.getClientHash())
      .field("staticDataVersion", game.staticDataVersion)
      .field("couponsVersionId", getCouponsVersionId())
      .field("disableServer", GameServerState::disableServer)
      .field("requiresLogout", game.requiresLogout)
      .field("ready", game.ready())
      .field("currentFrameTime", game.currentFrameTime.getLong())
      .field("currentInternalTime", game.currentInternalTime.getLong())
      .field("currentSessionIndex", game.currentSessionIndex)
      .field("currentSequenceIndex", game.currentSequenceIndex)
      .field("outstandingCommands", game.outstandingCommands())
      .field("connectionStatus", ObjectDump(typeOf<ConnectionStatus>())
                                     .field("lastLogin", connection.lastLogin.getLong())
                                     .field("lastSend", connection.lastSend.getLong())
                                     .field("lastResponse", connection.lastResponse.getLong())
                                     .field("retryCount", connection.retryCount)
                                     .field("loginAttempts", connection.loginAttempts))
      .field("session", ObjectDump(typeOf<ServerSession>())
                            .field("userGameID", session.userGameID())
                            .field("HasLoginInformation", session.HasLoginInformation())
                            .field("isOpen", session.isOpen())
                            .field("isAsking", session.isAsking())
                            .field("backendPaused", session.backendPaused()))
      .field("sender", ObjectDump(typeOf<CommandSender>())
                           .field("lastCommandTime", sender.lastCommandTime.getLong())
                           .field("attemptSyncOutdatedCommands", sender.attemptSyncOutdatedCommands)
                           .field("isBusy", sender.isBusy()))
      .field("playerSync",
             ObjectDump(typeOf<PlayerSync>()).field("needPlayerSync", game.playerSync->needPlayerSync))
      .property("activePlayer", [&] { return activePlayer = describePlayer(game.activePlayer); })
      .property(
          "uiPlayer",
          [&] { return game.uiPlayer == game.activePlayer ? activePlayer : describePlayer(game.uiPlayer); })
      .toJson(1);
}

}  // namespace

void attachFacts(CSRReport& report) {
  attachFiles(report, accountsAlias, "", "account");
  std::erase_if(report.fileLocations, [](const auto& file) { return holdsSecrets(file.second); });
  const bool hasSaves =
      !report.userGameId.empty() && attachFiles(report, playerStateAlias, report.userGameId, "*.sav") > 0;
  if (hasSaves) {
    attachFiles(report, playerStateAlias, fmt::format("{}/{}", asideFolder, report.userGameId), "*.sav");
  } else {
    attachFiles(report, playerStateAlias, "", "*.sav");
  }
  attachFiles(report, "vykStoreBilling", "", "*");

  if (GameServerState::InstanceExists())
    report.manualFiles.add("GameServerState.json", describeGame(GameServerState::Instance()).ToString());
  report.manualFiles.add("ExtraInfo.json", describeDevice().ToString());
  report.manualFiles.add("Logs.json", CSRLogMonitor::toJson().ToString());
}

void SendCSRData(CSRReport report, CSRSupport::CSRResponse onResponse) {
  attachFacts(report);
  report.game = "QUAV2";
  if (report.userGameId.empty()) report.userGameId = "USER_GAME_ID";
  CSRSupport::SendCSRData(report, std::move(onResponse), isServerNamed() ? CSRAddress() : "");
}

}  // namespace quav
