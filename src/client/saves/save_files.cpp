#include "client/saves/save_files.h"

#include <array>

#include "base/log.h"
#include "client/automatic_commands.h"
#include "client/game_server_state.h"
#include "client/saves/player_files.h"
#include "client/server/server_session.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "foundation/device/client_version.h"
#include "foundation/files/file_system.h"
#include "foundation/files/vfs.h"
#include "foundation/util/utils.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/ports/login_port.h"
#include "model/rules/replies/vyk_server_master_text.h"

namespace quav {
namespace {

using namespace std::chrono_literals;

constexpr auto frameShare = 2ms;  // what putting a save together may take of a frame
constexpr auto pauseAfterFailure = 10s;
constexpr auto pauseAfterSync = 1s;

// Older versions saved elsewhere, and their files are still found.
std::shared_ptr<FileSystem> playerStateFiles() {
  auto files = VFS::GetFileSystem(playerStateAlias);
  if (!files) VFS::AddFileSystem(playerStateAlias, files = std::make_shared<FileSystem>());
  for (const bool isOlder : {true, false}) {
    const RawFileSystemDriver driver(Utils::GetSavePath(playerStateAlias, false, isOlder));
    if (!files->contains(driver)) files->addDriver(driver);
  }
  return files;
}

// What the login overlay shows beside the account.
void tellOverlay(const PlayerState& player) {
  const PlayerInfo& info = player.info;
  const std::string version = fmt::format("{}({}-{})", ClientVersion::GetClientVersionString(),
                                          ClientVersion::Revision(), info.staticDataVersion);
  const std::string name = info.displayName.empty() ? "New Player" : info.displayName;
  LoginPort::current().SetUserGameData({info.userGameId,
                                        {{"Version", version, false},
                                         {"Display Name", name, true},
                                         {"Level", std::to_string(player.info.level), true}}});
}

}  // namespace

SaveFiles::SaveFiles(GameServerState& game)
    : game_(game), files_(playerStateFiles()), fileSet_(std::make_shared<FileSet>()) {}

std::string SaveFiles::playerSaveFileName() const {
  const ServerSession& session = *game_.session;
  if (!session.HasLoginInformation()) {
    return GameServerState::disableServer ? ServerSession::STATIC_USER_ID : "";
  }
  // It comes from outside and names a folder that may be deleted one day.
  const std::string& id = session.loginInformation.userGameId;
  const bool isPlain = id.find_first_of("/\\:\0", 0, 4) == id.npos && id != "." && id != "..";
  return isPlain ? id : "";
}

bool SaveFiles::isKeeping() {
  if (!game_.lastSaveSnapshot || game_.activePlayer->accountDeleted) return false;
  // This player stays in one folder, also while the account signs in again or gives way to another.
  if (!folder_.empty()) return true;
  // Whoever signs in late has a folder only from then on.
  const std::string folder = playerSaveFileName();
  if (folder.empty()) return false;
  startJournal(folder);
  recordPlayer();
  return true;
}

// In a file of its own, which neither the last save nor the last program has used.
void SaveFiles::startJournal(const std::string& folder) {
  folder_ = folder;
  const int next = std::max({numberInState(folder, journalKey), WholeSaves::files.last(*files_, folder),
                             CommandJournal::lastNumber(*files_, folder) + 1});
  journal_ = CommandJournal(files_, folder, next);
}

// --- at once

JsonObject SaveFiles::stateJson() const {
  const PlayerInfo& confirmed = game_.lastSaveSnapshot->info;
  JsonObjectBuilder json = game_.toJsonBuilder();
  json.add("loadedSessionIndex", confirmed.loadedSessionIndex);
  json.add("loadedSequenceIndex", confirmed.loadedSequenceIndex);
  json.add("defaultAttributes", game_.getDefaultAttributes().toJson());
  json.add("launches", game_.automatics->launchesToJson());
  json.add(aheadOfClockKey, game_.internalNowCalanderTime().elapsedSeconds(game_.internalNowServerTime()));
  return json.build();
}

void SaveFiles::recordCommand(const JsonObject& command) {
  if (isKeeping()) journal_.append(JsonObjectBuilder().add("command", command).build());
}
void SaveFiles::recordState() {
  if (isKeeping()) journal_.append(JsonObjectBuilder().add("state", stateJson()).build());
}
void SaveFiles::recordConfirmed(const std::vector<JsonObject>& batches) {
  if (!isKeeping()) return;
  journal_.append(JsonObjectBuilder().add("confirmed", asJson(batches)).add("state", stateJson()).build());
  setDirtySnapshot();
}
void SaveFiles::recordPlayer() {
  if (!isKeeping()) return;
  journal_.append(
      JsonObjectBuilder().add("playerData", game_.expectedServerState()).add("state", stateJson()).build());
  setDirtySnapshot();
}

void SaveFiles::recordTogether(const std::function<void()>& changes) {
  journal_.hold();
  try {
    changes();
  } catch (...) {
    journal_.release();
    throw;
  }
  journal_.release();
}

// --- by and by

void SaveFiles::setDirtySnapshot() {
  isSnapshotDirty_ = true;
  // Its parts must be of one moment.
  islands_.reset();
  gathered_.clear();
}

void SaveFiles::saveState() {
  writer_.step(Background::Unfinished::leave);
  if (!isKeeping()) return;
  journal_.retry();
  if (journal_.isRefused()) VFS::OnLowSpace()(Engine::current().platform().storage().freeMegabytes());
  if (std::chrono::steady_clock::now() >= syncAt_) syncJournal();
  if (isWriting_ || std::chrono::steady_clock::now() < retryAt_) return;
  if (isSnapshotDirty_) {
    if (!islands_) VFS::HasRoom();  // the player hears of it while there is still some for what they do
    continueFullSave();
  } else {
    writeLocalGroups();
  }
}

void SaveFiles::finish() {
  while (isKeeping() && std::chrono::steady_clock::now() >= retryAt_ &&
         (isSnapshotDirty_ || !dirtyGroups_.empty())) {
    saveState();
    writer_.step(Background::Unfinished::wait);
  }
  syncJournal();
  writer_.step(Background::Unfinished::wait);
}

// On the writer's thread, because a disk may take longer than a frame.
void SaveFiles::syncJournal() {
  const std::vector<std::string> grown = journal_.takeUnsynced();
  if (grown.empty()) return;
  syncAt_ = std::chrono::steady_clock::time_point::max();
  const auto work = [grown, disk = files_] {
    for (const std::string& file : grown) disk->sync(file);
  };
  writer_.run(work, [this] { syncAt_ = std::chrono::steady_clock::now() + pauseAfterSync; });
}

void SaveFiles::continueFullSave() {
  const auto start = std::chrono::steady_clock::now();
  const auto hasTime = [&] { return std::chrono::steady_clock::now() - start < frameShare; };
  const PlayerState& snapshot = *game_.lastSaveSnapshot;
  if (!islands_) islands_.emplace(snapshot);
  while (islands_->writeNext()) {
    if (!hasTime()) return;
  }
  while (gathered_.size() < playerFiles.size()) {
    const PlayerFile& file = playerFiles[gathered_.size()];
    gathered_.emplace_back(file.name, file.write ? (snapshot.*file.write)() : islands_->toJson());
    if (!hasTime()) return;
  }
  tellOverlay(snapshot);
  if (game_.couponList) gathered_.emplace_back(couponFile, game_.couponList->toJson());
  if (game_.serverMTF) gathered_.emplace_back(textsFile, game_.serverMTF->toJson());
  // From here on the journal goes on in the next file, and the state says in which.
  journal_.startNext();
  const JsonObject state = stateJson();
  state.put(journalKey, journal_.number());
  gathered_.emplace_back(stateFile, state);
  isSnapshotDirty_ = false;
  islands_.reset();
  write(std::exchange(gathered_, {}), journal_.number(), [this] { setDirtySnapshot(); });
}

void SaveFiles::writeLocalGroups() {
  if (dirtyGroups_.empty()) return;
  SavedFiles files;
  for (const LocalRecord& record : localRecords_) {
    if (!dirtyGroups_.contains(record.group)) continue;
    const JsonObject json = record.write();
    if (!Value(json).isNull()) files.emplace_back(record.file, json);
  }
  write(std::move(files), {}, [this, groups = std::exchange(dirtyGroups_, {})] {
    dirtyGroups_.insert(groups.begin(), groups.end());
  });
}

void SaveFiles::write(SavedFiles files, std::optional<int> journal, std::function<void()> failed) {
  isWriting_ = true;
  const auto isDone = std::make_shared<bool>(false);
  const auto work = [=, disk = files_, folder = folder_, set = fileSet_,
                     given = std::make_shared<SavedFiles>(std::move(files))] {
    const SavedFiles files = std::move(*given);  // to take them apart takes a while too
    if (journal) WholeSaves::write(*disk, folder, *journal, files);
    // Before the pieces, which may need the room.
    const int firstJournal = journal ? WholeSaves::removeOld(*disk, folder) : 0;
    set->write(*disk, folder, files);
    CommandJournal::removeBefore(*disk, folder, firstJournal);
    *isDone = true;
  };
  writer_.run(work, [this, isDone, failed = std::move(failed)] {
    isWriting_ = false;
    if (*isDone) return;
    retryAt_ = std::chrono::steady_clock::now() + pauseAfterFailure;
    failed();
  });
}

}  // namespace quav
