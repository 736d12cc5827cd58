#include "client/support/support_report.h"

#include "client/game_server_state.h"
#include "client/saves/player_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_addresses.h"
#include "client/server/server_session.h"
#include "client/support/csr_log_monitor.h"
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
      .add("systemInfo", JsonObjectBuilder()
                             .add("deviceModel", device.model)
                             .add("deviceVendor", device.vendor)
                             .add("operatingSystem", device.system + " " + device.release)
                             .add("locale", device.locale)
                             .add("processorCount", device.processors)
                             .add("systemMemorySize", device.memoryMegabytes)
                             .add("appVersion", device.appVersion)
                             .add("appBuild", device.appBuild))
      .build();
}

JsonObjectBuilder object(const char* typeName) {
  JsonObjectBuilder json;
  json.add("___TYPE_NAME___", typeName);
  return json;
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

JsonObject describeGame(const GameServerState& game) {
  const ConnectionStatus& connection = *game.connectionStatus;
  JsonObjectBuilder json = object("GameServerState");
  json.add("clientVersion", game.getClientVersion())
      .add("clientHash", game.getClientHash())
      .add("staticDataVersion", game.getStaticDataVersion())
      .add("couponsVersionId", getCouponsVersionId())
      .add("disableServer", GameServerState::disableServer)
      .add("requiresLogout", game.requiresLogout)
      .add("ready", game.ready())
      .add("currentFrameTime", game.currentFrameTime.getLong())
      .add("currentInternalTime", game.currentInternalTime.getLong())
      .add("currentSessionIndex", game.currentSessionIndex)
      .add("currentSequenceIndex", game.currentSequenceIndex)
      .add("outstandingCommands", game.outstandingCommands())
      .add("connectionStatus", object("ConnectionStatus")
                                   .add("lastLogin", connection.lastLogin.getLong())
                                   .add("lastSend", connection.lastSend.getLong())
                                   .add("lastResponse", connection.lastResponse.getLong())
                                   .add("retryCount", connection.retryCount)
                                   .add("loginAttempts", connection.loginAttempts))
      .add("session", object("ServerSession")
                          .add("userGameID", game.session->userGameID())
                          .add("HasLoginInformation", game.session->HasLoginInformation())
                          .add("isOpen", game.session->isOpen())
                          .add("isAsking", game.session->isAsking())
                          .add("backendPaused", game.session->backendPaused()))
      .add("sender", object("CommandSender")
                         .add("isBusy", game.sender->isBusy())
                         .add("lastCommandTime", game.sender->lastCommandTime.getLong())
                         .add("attemptSyncOutdatedCommands", game.sender->attemptSyncOutdatedCommands))
      .add("playerSync", object("PlayerSync").add("needPlayerSync", game.playerSync->needPlayerSync));
  if (game.activePlayer) json.add("activePlayer", game.activePlayer->toJson());
  if (game.isVisiting() && game.uiPlayer) json.add("visitedUserId", game.uiPlayer->info.userId);
  return json.build();
}

}  // namespace quav
