/*
 * Checks what must outlast a run or stay private: secrets, preferences, the data folder, disk
 * space, the device's id and the event log. Cases that need files work on real ones in a
 * TemporaryFolder, declared first so that it is deleted only after the objects using it are gone.
 * Whether something was kept is judged by opening a second object on the same path, which can know
 * only what the first left on disk.
 */
#include <fstream>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/platform/data_folder.h"
#include "engine/platform/device.h"
#include "engine/platform/disk_of.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
#include "engine/platform/secure_store.h"
#include "engine/platform/storage.h"
#include "engine/platform/temporary_folder.h"

namespace quav {
namespace {

namespace fs = std::filesystem;
using State = SecureStore::State;

TEST(SecureStore, KeepsSecretsFromOthers) {
  const TemporaryFolder folder;
  // The length is given because the text begins with a null byte, where a plain C string would
  // end: 1 + 1 + 1 + 1 + 4 = 8 bytes.
  const std::string secret("\0 \xFF pass", 8), name = "../an account/@home";
  SecureStore store(folder.path / "secure");
  EXPECT_EQ(store.get(name).state, State::absent);
  EXPECT_TRUE(store.set(name, "old"));
  EXPECT_TRUE(store.set(name, secret));
  EXPECT_TRUE(store.set("empty", ""));

  EXPECT_EQ(fs::status(folder.path / "secure").permissions(), fs::perms::owner_all);
  int files = 0;
  // The walk starts above "secure", so a file that the "../" in the name had led outside would be
  // examined, too.
  for (const auto& entry : fs::recursive_directory_iterator(folder.path)) {
    if (!entry.is_regular_file()) continue;
    ++files;
    EXPECT_EQ(entry.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << entry.path();
  }
  EXPECT_EQ(files, 2);

  SecureStore again(folder.path / "secure");
  EXPECT_EQ(again.get(name).text, secret);
  EXPECT_EQ(again.get("empty").state, State::found);
  EXPECT_TRUE(again.remove(name));
  EXPECT_FALSE(again.remove(name));
  EXPECT_EQ(again.get(name).state, State::absent);
}

TEST(SecureStore, TellsUnreadableFromAbsentAndLogsNoSecret) {
  const TemporaryFolder folder;
  std::string logged;
  Tracked listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { logged += record.text; });
  SecureStore store(folder.path);
  store.set("account", "hunter2");
  const fs::path file = fs::directory_iterator(folder.path)->path();
  fs::remove(file);
  // A folder with something in it can be neither read as a file nor replaced by one, and unlike
  // withdrawn permissions it stops root as well.
  fs::create_directories(file / "in the way");
  EXPECT_EQ(store.get("account").state, State::unreadable);
  EXPECT_FALSE(store.set("account", "hunter2"));
  EXPECT_NE(logged, "");
  EXPECT_EQ(logged.find("hunter2"), std::string::npos) << logged;
}

TEST(SecureStore, LastsAsLongAsTheProgramWithoutAFolder) {
  SecureStore store({});
  EXPECT_TRUE(store.set("a", "1"));
  EXPECT_EQ(store.get("a").text, "1");
  EXPECT_TRUE(store.remove("a"));
  EXPECT_EQ(store.get("a").state, State::absent);
}

TEST(Preferences, AreThereInTheNextRun) {
  const TemporaryFolder folder;
  {
    // This engine must be gone before the next one opens the same folder, because a folder in use
    // is refused to a second holder.
    Engine engine({.data = folder.path});
    Preferences& preferences = engine.platform().preferences();
    preferences.set("volume", 0.25);
    preferences.set("name", "Zoë");
    preferences.set("gone", true);
    engine.frame(0.1);
    EXPECT_TRUE(fs::exists(folder.path / "preferences.json"));
    // No frame follows this, so the erasure has to reach the file by the time the engine is gone.
    preferences.erase("gone");
  }
  Engine engine({.data = folder.path});
  const Preferences& preferences = engine.platform().preferences();
  EXPECT_EQ(preferences.get("volume", 1.0).number(), 0.25);
  EXPECT_EQ(preferences.get("name", "").text(), "Zoë");
  EXPECT_FALSE(preferences.has("gone"));
  // A setting of another kind than the caller reads is as good as none.
  EXPECT_EQ(preferences.get("name", 7).integer(), 7);
  // 0.25 is not cut down to 0: a fraction read with a whole default gives that default, 7.
  EXPECT_EQ(preferences.get("volume", 7).integer(), 7);
}

TEST(Preferences, AreWrittenOnceThereIsRoomAgain) {
  const TemporaryFolder folder;
  const fs::path file = folder.path / "preferences.json";
  Preferences preferences(file);
  preferences.set("volume", 3);
  {
    const DiskOf room(0);
    preferences.save();
    // A limit of 0 bytes still lets an empty file be created, so a failed save must not leave one
    // under the final name.
    EXPECT_FALSE(fs::exists(file));
  }
  // Nothing is set in between, so after the failed save the value must still have counted as
  // unsaved.
  preferences.save();
  EXPECT_EQ(Preferences(file).get("volume", 0).integer(), 3);
}

TEST(DataFolder, BelongsToOneGameAndOnePlayer) {
  const TemporaryFolder folder;
  const fs::path saves = folder.path / "saves";
  fs::create_directory(saves);
  // mkdtemp gives its folder to the owner alone, so both are opened explicitly; otherwise the
  // checks below would see no change.
  for (const fs::path& open : {folder.path, saves}) fs::permissions(open, fs::perms(0755));
  {
    Engine engine({.data = folder.path});
    EXPECT_THROW(DataFolder{folder.path}, Error);
    EXPECT_EQ(fs::status(saves).permissions(), fs::perms::owner_all) << "older versions have left it open";
    EXPECT_EQ(fs::status(folder.path).permissions(), fs::perms(0755)) << "others may use it, too";
  }
  EXPECT_NO_THROW(DataFolder{folder.path});
}

TEST(Preferences, StartAnewWhenTheirFileIsBroken) {
  const TemporaryFolder folder;
  const fs::path file = folder.path / "preferences.json";
  for (const char* broken : {"", "{\"volume\": ", "[1, 2]", "\xFF\xFE"}) {
    // The temporary stream closes at the end of this statement, so the bytes are in the file
    // before Preferences reads it. It also truncates what the round before has saved.
    std::ofstream(file) << broken;
    Preferences preferences(file);
    EXPECT_FALSE(preferences.has("volume")) << broken;
    preferences.set("volume", 3);
    preferences.save();
    EXPECT_EQ(Preferences(file).get("volume", 0).integer(), 3) << broken;
  }
}

TEST(Storage, MeasuresTheDiskThatWillHoldTheData) {
  const TemporaryFolder folder;
  // Neither folder exists, so the sizes have to come from the nearest parent that does.
  Storage storage("content", folder.path / "not" / "made");
  EXPECT_EQ(storage.totalBytes(), static_cast<std::int64_t>(fs::space(folder.path).capacity));
  EXPECT_GT(storage.freeBytes(), 0);
  EXPECT_LE(storage.freeBytes(), storage.totalBytes());
  EXPECT_NE(storage.saves(), storage.persistent());
  storage.pretendFreeBytes(5 << 20);
  EXPECT_EQ(storage.freeMegabytes(), 5);
  EXPECT_TRUE(Storage("content", {}).saves().empty());
}

TEST(Device, StaysTheSame) {
  const Device device = Device::ofThisSystem();
  EXPECT_EQ(device.id.size(), 32u);
  EXPECT_EQ(device.id, Device::ofThisSystem().id);
  EXPECT_EQ(device.system, "Linux");
  EXPECT_GT(device.memoryMegabytes, 0);
  EXPECT_FALSE(device.model.empty());
}

TEST(Metrics, WritesEventsWithoutSecrets) {
  const TemporaryFolder folder;
  Engine engine;
  Metrics& metrics = engine.platform().metrics();
  // Logged before there is a file, this event stays in entries() alone: three entries, but two
  // lines.
  metrics.log("before");
  metrics.writeTo(folder.path / "metrics.log");
  metrics.setDefault("level", "3");
  metrics.log("level_up", {{"level", "4"}, {"authToken", "hunter2"}});
  metrics.logAnonymous("started");

  ASSERT_EQ(metrics.entries().size(), 3u);
  EXPECT_EQ(metrics.entries()[1].data.at("authToken"), "hunter2");
  EXPECT_TRUE(metrics.entries()[2].data.empty());
  std::ifstream file(folder.path / "metrics.log");
  std::string first, second, third;
  std::getline(file, first);
  std::getline(file, second);
  EXPECT_NE(first.find(R"("level":"4")"), std::string::npos) << first;
  EXPECT_EQ(first.find("hunter2"), std::string::npos) << first;
  EXPECT_NE(second.find("started"), std::string::npos) << second;
  EXPECT_FALSE(std::getline(file, third));
}

}  // namespace
}  // namespace quav
