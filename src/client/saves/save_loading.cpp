#include <fmt/chrono.h>

#include <algorithm>
#include <chrono>
#include <ranges>
#include <set>
#include <utility>

#include "base/log.h"
#include "base/text.h"
#include "client/accounts/account_info.h"
#include "client/automatic_commands.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/saves/player_files.h"
#include "client/saves/save_files.h"
#include "client/saves/seal.h"
#include "client/server/command_sender.h"
#include "client/server/player_sync.h"
#include "client/server/server_response.h"
#include "client/server/server_session.h"
#include "foundation/files/file_system.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "json/json_reader.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/quests/quest_validation.h"
#include "model/rules/replies/vyk_server_master_text.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr int oldestClient = 10000;  // whose saves can still be read

bool isSet(const JsonObject& json) { return !Value(json).isNull(); }

// Those pieces of a player without which the rest still is an island. Each by itself, and all of them.
std::vector<std::set<std::string_view>> whatMayBeMissing() {
  std::vector<std::set<std::string_view>> missing{{}};
  std::set<std::string_view> all;
  for (const PlayerFile& file : playerFiles) {
    if (!file.isRequired) all.insert(file.key);
  }
  for (const std::string_view key : all) missing.push_back({key});
  missing.push_back(all);
  return missing;
}

// A save and what the journal adds to it.
struct SavedGame {
  JsonObject state, playerData;
  std::vector<JsonObject> confirmed;  // batches that the player's pieces do not contain yet
  List unsent;
  bool hasGap = false;  // what came later has never happened without what was there

  explicit SavedGame(const SavedFiles& files) {
    JsonObjectBuilder player;
    std::size_t required = 0;
    for (const auto& [name, json] : files) {
      if (name == stateFile) setState(json);
      if (name == monsterCollectionFile) player.add("monster_collection", json);
      const auto piece = std::ranges::find(playerFiles, name, &PlayerFile::name);
      if (piece == playerFiles.end()) continue;
      player.add(piece->key, json);
      if (piece->isRequired) ++required;
    }
    // If not, the journal may still hold a newer player.
    const bool isWhole =
        std::cmp_equal(required, std::ranges::count(playerFiles, true, &PlayerFile::isRequired));
    if (isWhole) playerData = player.build();
  }
  bool isComplete() const { return isSet(state) && isSet(playerData); }

  void setState(const JsonObject& newState) {
    state = newState;
    unsent.clear();
    if (state.containsKey("currentQueue")) {
      unsent = state.getJsonObject("currentQueue").getJsonArray("commands").elements();
    }
  }
  void add(const JsonObject& record) {
    // Only a whole player needs nothing of that.
    hasGap = !isSet(record) || (hasGap && !record.containsKey("playerData"));
    if (hasGap) return;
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
  JsonObject toJson(const std::set<std::string_view>& withoutPieces) const {
    JsonObjectBuilder player;
    for (const std::string& key : playerData.keySet()) {
      if (!withoutPieces.contains(key)) player.add(key, playerData.get(key));
    }
    JsonObjectBuilder whole;
    for (const std::string& key : state.keySet()) {
      if (key != "currentQueue") whole.add(key, state.get(key));
    }
    whole.add("currentQueue", JsonObjectBuilder().add("commands", unsent));
    return JsonObjectBuilder()
        .add("state", whole)
        .add("playerData", player)
        .add("confirmed", asJson(confirmed))
        .build();
  }
};

}  // namespace

std::optional<JsonObject> SaveFiles::readFile(const std::string& folder, const std::string& file) const {
  const std::string location = VFS::CreateFilePath(playerStateAlias, folder, file);
  if (!VFS::Exists(location, false)) return {};
  std::string failure = "it is damaged";
  try {
    const auto bytes = VFS::LoadBytesFromFile(playerStateAlias, folder, file);
    if (bytes && bytes->empty()) return {};
    const std::string text = bytes ? decodeUtf8(*bytes) : "";
    const Value json = sealOf(text) == Seal::broken ? Value() : JsonSerializer::Decode(text);
    if (json.isTable()) return JsonObject(json);
  } catch (const Error& error) {
    failure = error.what();
  }
  game_.SendMetricEvent("file_load_fail", {{"filename", location}, {"exception", failure}});
  return {};
}

int SaveFiles::numberInState(const std::string& folder, const char* key) const {
  try {
    const auto state = readFile(folder, stateFile);
    return state ? state->getInt(key) : 0;
  } catch (const Error&) {
    return 0;
  }
}

// The newest first. One that stands in a single file is whole; the pieces may be of two moments.
std::vector<SaveFiles::Source> SaveFiles::sources(const std::string& folder) const {
  std::vector<Source> found;
  for (const int number : WholeSaves::files.numbers(*files_, folder) | std::views::reverse) {
    found.push_back([=, this] { return WholeSaves::read(*files_, WholeSaves::files.path(folder, number)); });
  }
  const auto readPieces = [=, this] {
    SavedFiles pieces;
    for (const char* name : {stateFile, couponFile, textsFile, monsterCollectionFile}) {
      if (const auto json = readFile(folder, name)) pieces.emplace_back(name, *json);
    }
    for (const PlayerFile& file : playerFiles) {
      if (const auto json = readFile(folder, file.name)) pieces.emplace_back(file.name, *json);
    }
    return pieces;
  };
  // An older version may have gone on with the pieces alone.
  const bool isNewest = numberInState(folder, journalKey) > WholeSaves::files.last(*files_, folder);
  found.insert(isNewest ? found.begin() : found.end(), readPieces);
  if (files_->exists(folder + WholeSaves::former, false)) {
    found.insert(found.begin(), [=, this] { return WholeSaves::read(*files_, folder + WholeSaves::former); });
  }
  return found;
}

// The state of what it has read; an object over nothing when there is nothing that this version can read.
JsonObject SaveFiles::readSave(const std::string& folder) {
  *fileSet_ = {};  // it does not know of these
  if (!files_->exists(folder, true)) return {};
  const auto all = sources(folder);
  for (const std::set<std::string_view>& missing : whatMayBeMissing()) {
    for (const Source& source : all) {
      try {
        const SavedFiles files = source();
        SavedGame saved(files);
        const int journal = isSet(saved.state) ? saved.state.getInt(journalKey) : 0;
        for (const JsonObject& record : CommandJournal::read(*files_, folder, journal)) saved.add(record);
        if (!saved.isComplete()) continue;
        const int client = saved.state.getInt("clientVersion");
        const bool isNewer = client > game_.getClientVersion();
        if (!GameServerState::disableServer && (isNewer || client < oldestClient)) continue;
        readOffersAndTexts(files, saved.state.getInt("dataFormatVersion"));
        game_.fromJson(client, saved.toJson(missing));
        if (isNewer) copyAside(folder);
        if (&source != &all.front() || !missing.empty()) setDirtySnapshot();
        hasGap_ = saved.hasGap;
        return saved.state;
      } catch (const std::exception&) {
        Log::currentException("loading the save of " + folder);
      }
    }
  }
  return {};
}

void SaveFiles::readOffersAndTexts(const SavedFiles& files, int dataFormat) {
  for (const auto& [name, json] : files) {
    try {
      if (name == couponFile) {
        const auto saved = std::make_shared<CouponList>(dataFormat, json);
        // Without one, the content may have newer ones.
        const bool isOfServer = !GameServerState::disableServer || saved->couponsVersionId != 0;
        game_.couponList = isOfServer ? saved : std::make_shared<CouponList>(*AllData::Instance()->Coupons);
      }
      if (name == textsFile) setMTF(game_, std::make_shared<VykServerMasterText>(dataFormat, json));
    } catch (const std::exception&) {
      Log::currentException(name);
    }
  }
}

std::string SaveFiles::placeAside(const std::string& folder) const {
  const std::chrono::sys_time now{std::chrono::milliseconds(game_.internalNowCalanderTime().getLong())};
  std::string place = fmt::format("{}/{}/{:%Y-%m-%d}", asideFolder, folder, now);
  while (files_->exists(place, true)) place += '+';
  return place;
}

// What this version does not know is gone with its next save.
void SaveFiles::copyAside(const std::string& folder) const {
  try {
    files_->copyDirectory(folder, placeAside(folder));
  } catch (const Error&) {
    Log::currentException("the save of a newer version");
  }
}

// The last few stay: whoever plays on two servers in turn leaves one each time.
bool SaveFiles::keepCopyAside() {
  constexpr int most = 5;
  if (!isKeeping()) return false;
  const auto place = [this](int age) { return fmt::format("{}/{}/copy {}", asideFolder, folder_, age); };
  constexpr int unfinished = 0;
  writer_.step(Background::Unfinished::wait);  // or files might go while they are copied
  files_->deleteDirectory(place(unfinished), true);
  try {
    files_->copyDirectory(folder_, place(unfinished));
    files_->deleteDirectory(place(most), true);
    for (int age = most; age > unfinished; --age) files_->moveDirectory(place(age - 1), place(age));
    return true;
  } catch (const Error&) {
    Log::currentException("a copy of the save");
    files_->deleteDirectory(place(unfinished), true);
    return false;
  }
}

// What nobody can read may still be mended, and so the next player must not write over it. A journal alone is
// what a power cut leaves of the first moments of a new player, who has lost nothing.
bool SaveFiles::setAside(const std::string& folder) {
  const bool isPlayer =
      files_->exists(folder + "/" + stateFile, false) || WholeSaves::files.last(*files_, folder) >= 0;
  if (!isPlayer && CommandJournal::lastNumber(*files_, folder) < 0) return false;
  try {
    files_->moveDirectory(folder, placeAside(folder));
  } catch (const Error&) {
    if (GameServerState::disableServer) throw;  // rather no game than one that writes over the only copy
    Log::currentException("a save that cannot be read");
  }
  return isPlayer;
}

void SaveFiles::loadStateFile() {
  finish();
  const std::string folder = game_.session->userGameID();
  // Before any command runs again: what a monster finds in the rift, and when, depends on them.
  readLocalRecords(folder, numberInState(folder, "clientVersion"), true);

  const JsonObject state = readSave(folder);
  const bool isNew = !isSet(state);
  if (isNew) {
    const bool isLost = setAside(folder);
    hasLostPlayer = isLost && GameServerState::disableServer;  // a server still knows them
    game_.fromJson(game_.getClientVersion(), {});
  }
  game_.playerSync->needPlayerSync = isNew && !GameServerState::disableServer;

  startJournal(playerSaveFileName());
  if (isNew) {
    recordPlayer();
  } else {
    try {
      readState(state);
    } catch (const Error&) {
      Log::currentException("the session of the save");  // the next one makes up for it
    }
    if (hasGap_) recordPlayer();  // or the next start would miss what comes now
    if (GameServerState::disableServer) continueFromLastCommand();
    // The player may have paid for something that only the server can give.
    if (!game_.currentQueue->isEmpty()) game_.sender->internalForceCommandsNow();
  }
  readLocalRecords(folder, game_.lastSaveSnapshot->info.clientVersion, false);
  checkVersions();
}

// The device's clock may have been ahead for a while. Nothing would happen until that time came again, and so
// the game stays ahead of it. When a clock that was behind is put right, that looks the same as years away,
// hence the bound: within a week everything gets ready.
void SaveFiles::continueFromLastCommand() {
  ServerTime time = game_.activePlayer->info.lastBatch;
  time.addSeconds(-game_.activePlayer->cheatTime);
  ServerTime expected = game_.internalNowCalanderTime();
  expected.addSeconds(aheadOfClock_);
  time.addTime(std::clamp<std::int64_t>(time.elapsedTime(expected), 0, millisPerWeek));
  if (!time.isAfter(game_.internalNowServerTime())) return;
  game_.internalupdateServerSync(time);
  game_.updateFrameTime(time);
  setDirtySnapshot();  // to keep how far ahead that is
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
  aheadOfClock_ = state.getInt(aheadOfClockKey);
}

void SaveFiles::readLocalRecords(const std::string& folder, int dataFormat, bool areSchedules) {
  for (const LocalRecord& record : localRecords_) {
    if ((record.group == LocalGroup::schedules) != areSchedules) continue;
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
    if (GameServerState::disableServer && saved.staticData < current.staticData) noteWhatWasSpent();
  } else {
    bringUpToDate();
  }
}

// These commands have just run again at today's prices, and nobody knows what the player has paid. So what
// was bought last is a present.
void SaveFiles::noteWhatWasSpent() {
  for (const std::int32_t id : {CoinsID(), DiamondsID()}) {
    const std::int64_t spent =
        game_.lastSaveSnapshot->inventory.count(id) - game_.activePlayer->inventory.count(id);
    if (spent > 0) spent_[id] = spent;
  }
}

namespace {

// The shop points out what an update has brought. What is for later levels is marked when they come.
void markNews(const GameServerState& game, std::int32_t formerVersion) {
  for (const auto& [id, entry] : game.getStaticData()->itemList()) {
    if (entry->minVersion > formerVersion && entry->storeVisible && !entry->isLocked &&
        entry->level <= game.activePlayer->info.level)
      game.local->playerOptions.SetEntityNew(*entry, true);
  }
}

// The shop counts only monsters whose recipe the player knows. Newcomers now begin with some.
void learnFirstRecipes(PlayerState& player) {
  for (const InventoryEntityPtr& item : tuning().StartingInventory) {
    if (const auto* recipe = findDefinition<RecipeStatic>(item->getDatabaseID()))
      player.updateRecipeList(*recipe);
  }
}

// What was bought last may have become dearer than the player could pay.
void forgiveDebts(const Inventory& inventory) {
  for (const InventoryEntityPtr& entry : inventory.getItemList()) {
    entry->count = std::max<std::int64_t>(entry->count, 0);
  }
}

}  // namespace

void SaveFiles::bringUpToDate() {
  const ServerSession::Versions current = game_.session->currentVersions();
  const std::int32_t before = game_.activePlayer->info.staticDataVersion;
  for (const auto& player : {game_.activePlayer, game_.lastSaveSnapshot}) {
    try {
      // A server hands out what is new itself. And a version that is older than the save knows too little.
      const bool addsNews =
          GameServerState::disableServer && player->info.staticDataVersion < current.staticData;
      if (addsNews) addNewPlacements(player, game_.getTime());
      updateStaticDataVersion(player, game_.getTime(), current.client, current.staticData);
      if (addsNews) {
        validateQuests(player, game_.getTime());
        learnFirstRecipes(*player);
      }
    } catch (const Error&) {
      Log::currentException("the repair of a save");  // which goes on as it is, and is tried again next time
      continue;
    }
    for (const auto& [id, count] : spent_)
      player->refundItem(PlayerState::InventoryType::Default, {id, count});
    if (GameServerState::disableServer) forgiveDebts(player->inventory);
    player->info.staticDataVersion = current.staticData;
    player->info.clientVersion = current.client;
    player->info.clientHash = current.clientHash;
  }
  spent_.clear();
  recordPlayer();
  markNews(game_, before);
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

std::vector<std::string> SaveFiles::getSaveStates() const { return files_->find("", "*.sav", false); }

void SaveFiles::clearState() {
  isSnapshotDirty_ = false;
  dirtyGroups_.clear();
  finish();
  if (game_.activePlayer) game_.activePlayer->accountDeleted = true;  // nothing of it may come back
  std::string folder = std::exchange(folder_, "");
  if (folder.empty()) folder = playerSaveFileName();  // it has not been read yet
  if (!folder.empty()) {
    files_->deleteDirectory(folder, true);
    files_->deleteDirectory(fmt::format("{}/{}", asideFolder, folder), true);
  }
  *fileSet_ = {};
  // Versions before the login overlay have left the account's login there.
  files_->deleteFile(accountInfoFile);
  if (SecureStorage::hasProperties(accountInfoSet)) SecureStorage::removeProperties(accountInfoSet);
}

}  // namespace quav
