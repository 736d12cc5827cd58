#include <limits>

#include "base/log.h"
#include "base/text.h"
#include "client/accounts/account_info.h"
#include "client/automatic_commands.h"
#include "client/game_server_state.h"
#include "client/saves/player_files.h"
#include "client/saves/save_files.h"
#include "client/server/command_sender.h"
#include "client/server/player_sync.h"
#include "client/server/server_response.h"
#include "client/server/server_session.h"
#include "foundation/files/file_system.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "json/json_reader.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/replies/vyk_server_master_text.h"

namespace quav {
namespace {

constexpr int oldestClient = 10000;  // whose saves can still be read

bool isSet(const JsonObject& json) { return !Value(json).isNull(); }

// A save and what the journal adds to it.
struct SavedGame {
  JsonObject state, playerData;
  std::vector<JsonObject> confirmed;  // batches that the player's pieces do not contain yet
  List unsent;

  void setState(const JsonObject& newState) {
    state = newState;
    unsent.clear();
    if (state.containsKey("currentQueue")) {
      unsent = state.getJsonObject("currentQueue").getJsonArray("commands").elements();
    }
  }
  void add(const JsonObject& record) {
    if (record.containsKey("playerData")) {
      playerData = record.getJsonObject("playerData");
      confirmed.clear();
    }
    if (record.containsKey("confirmed")) {
      for (const JsonObject& batch : record.getJsonArray("confirmed").objects()) confirmed.push_back(batch);
    }
    if (record.containsKey("state")) setState(record.getJsonObject("state"));
    if (record.containsKey("command")) unsent.push_back(record.get("command"));
  }
  JsonObject toJson() const {
    JsonObjectBuilder whole;
    for (const std::string& key : state.keySet()) {
      if (key != "currentQueue") whole.add(key, state.get(key));
    }
    whole.add("currentQueue", JsonObjectBuilder().add("commands", unsent));
    return JsonObjectBuilder()
        .add("state", whole)
        .add("playerData", playerData)
        .add("confirmed", asJson(confirmed))
        .build();
  }
};

}  // namespace

std::optional<JsonObject> SaveFiles::readFile(const std::string& folder, const std::string& file) const {
  if (const auto newer = unfinished_.find(folder + "/" + file); newer != unfinished_.end())
    return newer->second;
  const std::string location = VFS::CreateFilePath(playerStateAlias, folder, file);
  if (!VFS::Exists(location, false)) return {};
  std::string failure = "it is damaged";
  try {
    const auto bytes = VFS::LoadBytesFromFile(playerStateAlias, folder, file);
    if (bytes && bytes->empty()) return {};
    const Value json = bytes ? JsonSerializer::Decode(decodeUtf8(*bytes)) : Value();
    if (json.isTable()) return JsonObject(json);
  } catch (const Error& error) {
    failure = error.what();
  }
  game_.SendMetricEvent("file_load_fail", {{"filename", location}, {"exception", failure}});
  return {};
}

// An object over nothing when there is no save that this version can read.
JsonObject SaveFiles::readSave(const std::string& folder) {
  if (!files_->exists(folder, true)) return {};
  unfinished_ = FileSet::finish(*files_, folder);
  *fileSet_ = {};  // it does not know of these
  SavedGame saved;
  int firstJournal = 0;
  if (const auto state = readFile(folder, stateFile)) {
    firstJournal = state->getInt(journalKey);
    saved.setState(*state);
    JsonObjectBuilder player;
    bool isWhole = true;
    for (const PlayerFile& file : playerFiles) {
      const auto piece = readFile(folder, file.name);
      if (piece) player.add(file.key, *piece);
      if (piece || !file.isRequired) continue;
      Log::error("The save of {} has no {}", folder, file.name);
      isWhole = false;  // but the journal may hold a newer player
    }
    if (const auto collection = readFile(folder, "monsterCollection.sav")) {
      player.add("monster_collection", *collection);
    }
    if (isWhole) saved.playerData = player.build();
  }
  for (const JsonObject& record : CommandJournal::read(*files_, folder, firstJournal)) saved.add(record);
  if (!isSet(saved.state) || !isSet(saved.playerData)) return {};

  const int client = saved.state.getInt("clientVersion");
  const bool isReadable =
      GameServerState::disableServer || (client >= oldestClient && client <= game_.getClientVersion());
  if (!isReadable) return {};
  if (const auto coupons = readFile(folder, couponFile)) {
    game_.couponList = std::make_shared<CouponList>(saved.state.getInt("dataFormatVersion"), *coupons);
  }
  if (const auto texts = readFile(folder, textsFile)) {
    setMTF(game_, std::make_shared<VykServerMasterText>(saved.state.getInt("dataFormatVersion"), *texts));
  }
  return saved.toJson();
}

void SaveFiles::loadStateFile() {
  finish();
  const std::string folder = game_.session->userGameID();
  JsonObject save;
  try {
    save = readSave(folder);
    if (isSet(save)) game_.fromJson(save.getJsonObject("state").getInt("clientVersion"), save);
  } catch (const std::exception&) {
    Log::currentException("loading the save of " + folder);
    save = {};
  }
  const bool isNew = !isSet(save);
  if (isNew) game_.fromJson(game_.getClientVersion(), {});
  game_.playerSync->needPlayerSync = isNew && !GameServerState::disableServer;

  startJournal(playerSaveFileName());
  if (isNew) {
    recordPlayer();
  } else {
    readState(save.getJsonObject("state"));
    // The player may have paid for something that only the server can give.
    if (!game_.currentQueue->isEmpty()) game_.sender->internalForceCommandsNow();
  }
  readLocalRecords(folder);
  checkVersions();
}

void SaveFiles::readState(const JsonObject& state) {
  if (state.containsKey("loadedSessionIndex")) {
    for (PlayerInfo* info : {&game_.activePlayer->info, &game_.lastSaveSnapshot->info}) {
      info->loadedSessionIndex = state.getInt("loadedSessionIndex");
      info->loadedSequenceIndex = state.getInt("loadedSequenceIndex");
    }
  }
  if (state.containsKey("defaultAttributes")) {
    game_.internalSetDefaultAttributes(CommandAttributes(0, state.getJsonObject("defaultAttributes")));
    game_.sender->combinedCommandAttribute = game_.getDefaultAttributes();
  }
  if (state.containsKey("launches")) game_.automatics->launchesFromJson(state.getJsonArray("launches"));
}

void SaveFiles::readLocalRecords(const std::string& folder) {
  const int dataFormat = game_.lastSaveSnapshot->info.clientVersion;
  for (const LocalRecord& record : localRecords_) {
    try {
      if (const auto json = readFile(folder, record.file)) record.read(dataFormat, *json);
    } catch (const Error&) {
      Log::currentException(record.file);
    }
  }
}

// --- versions

void SaveFiles::checkVersions() {
  game_.sender->lastCommandTime = game_.now();
  const PlayerInfo& info = game_.activePlayer->info;
  const ServerSession::Versions saved{info.clientVersion, info.staticDataVersion, info.clientHash};
  const ServerSession::Versions current = game_.session->currentVersions();
  if (saved == current) return;
  // The server must run these commands by the rules under which the player gave them.
  if (saved.staticData != current.staticData && game_.outstandingCommands() > 0) {
    game_.sender->attemptSyncOutdatedCommands = true;
    game_.session->loadedVersions = saved;
  } else {
    bringUpToDate();
  }
}

void SaveFiles::bringUpToDate() {
  const ServerSession::Versions current = game_.session->currentVersions();
  for (const auto& player : {game_.activePlayer, game_.lastSaveSnapshot}) {
    updateStaticDataVersion(player, game_.getTime(), current.client, current.staticData);
    player->info.staticDataVersion = current.staticData;
    player->info.clientVersion = current.client;
    player->info.clientHash = current.clientHash;
  }
  recordPlayer();
}

// --- accounts

void SaveFiles::saveLastAccountInfo() const {
  const std::string& id = game_.session->loginInformation.userGameId;
  VFS::SaveStringToFile(playerStateAlias, "", lastAccountFile,
                        JsonObjectBuilder().add("user_game_id", id).build().ToString());
}

std::optional<PlayerInfo> SaveFiles::loadAccountInfo(const std::string& userGameId) const {
  const auto info = readFile(userGameId, "playerInfo.sav");
  if (!info) return {};
  return PlayerInfo(game_.getClientVersion(), *info);
}

std::optional<PlayerInfo> SaveFiles::loadLastAccountInfo() const {
  const auto account = readFile("", lastAccountFile);
  if (!account) return {};
  return loadAccountInfo(account->getString("user_game_id").value_or(""));
}

void SaveFiles::clearState() {
  isSnapshotDirty_ = false;
  dirtyGroups_.clear();
  finish();
  if (game_.activePlayer) game_.activePlayer->accountDeleted = true;  // nothing of it may come back
  std::string folder = std::exchange(folder_, "");
  if (folder.empty()) folder = playerSaveFileName();  // it has not been read yet
  if (!folder.empty()) files_->deleteDirectory(folder, true);
  unfinished_.clear();
  *fileSet_ = {};
  // Versions before the login overlay have left the account's login there.
  files_->deleteFile(accountInfoFile);
  if (SecureStorage::hasProperties(accountInfoSet)) SecureStorage::removeProperties(accountInfoSet);
}

}  // namespace quav
