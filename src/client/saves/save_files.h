#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/saves/command_journal.h"
#include "client/saves/file_set.h"
#include "client/saves/islands_writer.h"
#include "client/saves/whole_saves.h"
#include "engine/assets/background.h"
#include "json/json_object.h"

namespace quav {

class GameServerState;
class PlayerInfo;

// What only this device knows about the player, in a file of its own.
enum class LocalGroup { local, session, ads, permissions, schedules };
struct LocalRecord {
  const char* file;
  LocalGroup group;                   // all of a group are written together
  std::function<JsonObject()> write;  // an object over nothing when there is nothing to keep
  std::function<void(int dataFormat, const JsonObject&)> read;
};

// Keeps the player who is signed in on the device, in a folder named after the account.
//
// The files "*.sav" hold the snapshot that the server has confirmed, and the commands since then. They are
// large, and so they are put together over several frames and written by another thread. A journal beside
// them takes every change at once: nothing is lost, whenever the program ends. A power cut takes the last
// second.
class SaveFiles {
 public:
  explicit SaveFiles(GameServerState& game);

  // --- at once: it is on the device when the call returns
  void recordCommand(const JsonObject& command);  // that has joined the current queue
  void recordState();                             // the queues or the session have changed in another way
  void recordConfirmed(const std::vector<JsonObject>& batches);  // they have become part of the snapshot
  void recordPlayer();                                           // the snapshot is another one
  // All that these changes record reaches the device together.
  void recordTogether(const std::function<void()>& changes);

  // --- by and by
  void saveState();         // every frame
  void setDirtySnapshot();  // when it has changed in a way that nobody recorded
  void setDirty(LocalGroup group) { dirtyGroups_.insert(group); }
  void setDirtyLocal() { setDirty(LocalGroup::local); }
  void setDirtySessionData() { setDirty(LocalGroup::session); }
  void setDirtyAdData() { setDirty(LocalGroup::ads); }
  void setDirtyPermissionData() { setDirty(LocalGroup::permissions); }
  // By the thread that writes; `finish` waits for it too.
  void later(std::function<void()> work) {
    writer_.run(std::move(work), [] {});
  }
  void finish();  // returns when all that is out of date has been written, or cannot be

  void keep(LocalRecord record) { localRecords_.push_back(std::move(record)); }

  // --- reading
  // Goes on where the player was, if need be from the save before the last, or without a mailbox that cannot
  // be read. Without any save it starts a new player, until the server sends the one that it knows.
  void loadStateFile();
  bool hasLostPlayer = false;  // there was a save, which now stands aside, and the player should hear of it
  void bringUpToDate();        // repairs what older versions have left in both players
  // Of what is on the device, before another player replaces it. False when there is no room for a copy.
  bool keepCopyAside();

  // --- accounts
  std::string playerSaveFileName() const;  // the folder; empty when nothing is kept
  bool isOfOtherAccount() const { return folder_ != playerSaveFileName(); }  // what was loaded last
  void saveLastAccountInfo() const;
  std::optional<PlayerInfo> loadAccountInfo(const std::string& userGameId) const;
  std::optional<PlayerInfo> loadLastAccountInfo() const;  // of who was signed in last
  void clearState();                                      // forgets the account
  std::vector<std::string> getSaveStates() const;         // files that belong to no account

 private:
  bool isKeeping();
  void startJournal(const std::string& folder);
  JsonObject stateJson() const;
  void continueFullSave();
  void writeLocalGroups();
  void syncJournal();
  void write(SavedFiles files, std::optional<int> journal, std::function<void()> failed);

  std::optional<JsonObject> readFile(const std::string& folder, const std::string& file) const;
  int numberInState(const std::string& folder, const char* key) const;  // 0 when it cannot be read
  using Source = std::function<SavedFiles()>;
  std::vector<Source> sources(const std::string& folder) const;
  JsonObject readSave(const std::string& folder);
  void readOffersAndTexts(const SavedFiles& files, int dataFormat);
  std::string placeAside(const std::string& folder) const;
  void copyAside(const std::string& folder) const;
  bool setAside(const std::string& folder);  // whether there was a player to lose
  void readState(const JsonObject& state);
  void continueFromLastCommand();
  void readLocalRecords(const std::string& folder, int dataFormat, bool areSchedules);
  void checkVersions();
  void noteWhatWasSpent();

  GameServerState& game_;
  std::shared_ptr<FileSystem> files_;
  std::string folder_;  // of the journal
  CommandJournal journal_;
  bool hasGap_ = false;            // what was read of it, at its end
  std::int32_t aheadOfClock_ = 0;  // as the save has it: the game's time, in seconds

  std::vector<LocalRecord> localRecords_;
  std::set<LocalGroup> dirtyGroups_;
  bool isSnapshotDirty_ = false;
  std::optional<IslandsWriter> islands_;
  SavedFiles gathered_;                              // for the next full save
  std::map<std::int32_t, std::int64_t> spent_;       // by item; comes back once the player is up to date
  std::chrono::steady_clock::time_point retryAt_{};  // after the disk has refused
  std::chrono::steady_clock::time_point syncAt_{};   // what the journal has taken since the last time

  Background writer_;
  bool isWriting_ = false;
  std::shared_ptr<FileSet> fileSet_;  // the writer's
};

}  // namespace quav
