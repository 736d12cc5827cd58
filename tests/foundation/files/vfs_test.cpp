#include "foundation/files/vfs.h"

#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <random>
#include <thread>

#include "engine/assets/plain_assets.h"
#include "engine/platform/disk_of.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "foundation/files/asset_bundle_system_driver.h"
#include "foundation/files/save_container.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

class VfsTest : public FoundationTest {
 public:
  std::filesystem::path older = folder / "data/persistent", newer = folder / "data/saves";

  static std::string read(std::string_view location) {
    const auto bytes = VFS::ReadFile(location);
    return bytes ? std::string(reinterpret_cast<const char*>(bytes->data()), bytes->size()) : "none";
  }
  static void write(std::string_view location, std::string_view text) {
    VFS::WriteFile(location, std::as_bytes(std::span(text)));
  }
};

TEST_F(VfsTest, NewerFilesHideOlderOnes) {
  writeFile(older / "a/one.sav", bytesOf("old"));
  EXPECT_EQ(read("save:a/one.sav"), "old");
  EXPECT_TRUE(VFS::Exists("save:a/one.sav", false));
  EXPECT_TRUE(VFS::Exists("save:a", true));
  write("save:a/one.sav", "new");
  EXPECT_EQ(read("save:a/one.sav"), "new");
  EXPECT_EQ(readFile(older / "a/one.sav"), bytesOf("old"));

  writeFile(older / "a/b/two.sav", bytesOf("2"));
  writeFile(newer / "a/b/three.sav.unfinished", bytesOf("3"));
  write("save:zero.sav", "0");
  using Locations = std::vector<std::string>;
  EXPECT_EQ(VFS::find("save", "", "*.sav", true),
            (Locations{"save:a/one.sav", "save:zero.sav", "save:a/b/two.sav"}));
  EXPECT_EQ(VFS::find("save", "", "*", false), Locations{"save:zero.sav"});
  EXPECT_EQ(VFS::find("save", "a", "?n*.s*v", false), Locations{"save:a/one.sav"});
  EXPECT_EQ(VFS::find("save", "a", "*o", true), Locations{});

  VFS::DeleteFile("save:a/one.sav");
  EXPECT_FALSE(VFS::Exists("save:a/one.sav", false));
  VFS::DeleteDirectory("save:a", false);  // not while it holds something
  EXPECT_TRUE(VFS::Exists("save:a/b/two.sav", false));
  VFS::DeleteDirectory("save:a", true);
  EXPECT_FALSE(VFS::Exists("save:a", true));
}

TEST_F(VfsTest, ServersCannotNameFilesOutsideTheFolder) {
  writeFile(folder / "data/secret", bytesOf("secret"));
  writeFile(newer / "kept", bytesOf("kept"));
  const std::vector<std::string> paths{"../secret", "a/../../secret", "/../secret", "..", {"kept\0x", 6}};
  for (const std::string& path : paths) {
    EXPECT_EQ(read("save:" + path), "none");
    EXPECT_THROW(write("save:" + path, "x"), Error);
    VFS::DeleteFile("save:" + path);
    VFS::DeleteDirectory("save:" + path, true);
    EXPECT_TRUE(VFS::find("save", path, "*", true).empty());
  }
  EXPECT_EQ(readFile(folder / "data/secret"), bytesOf("secret"));
  EXPECT_EQ(read("save:a/../kept"), "kept");
}

TEST_F(VfsTest, FileSystemsByAlias) {
  writeFile(folder / "content/words", bytesOf("packaged"));
  EXPECT_EQ(read("words"), "packaged");
  EXPECT_EQ(read("file:words"), "packaged");

  const auto fileSystem = std::make_shared<FileSystem>();
  EXPECT_EQ(VFS::GetFileSystem("pack"), nullptr);
  VFS::AddFileSystem("pack", fileSystem);
  EXPECT_THROW(write("pack:x", "x"), Error);
  fileSystem->addDriver(RawFileSystemDriver((newer / "pack").string()));
  EXPECT_TRUE(fileSystem->contains(RawFileSystemDriver((newer / "pack").string() + "/")));
  write("pack:a:b", "x");
  EXPECT_EQ(read("save:pack/a:b"), "x");

  VFS::RemoveFileSystem("pack");
  EXPECT_EQ(read("pack:a:b"), "none");
  EXPECT_EQ(log,
            std::vector<std::string>{"KQ.VFS: Cannot open file: a:b => FileSystem \"pack\" does not exist"});
  EXPECT_THROW(VFS::Exists(":x", false), NotFoundError);
  EXPECT_THROW(VFS::RemoveFileSystem("pack"), NotFoundError);
  VFS::AddFileSystem("box", fileSystem);
  for (int i = 0; i < 2; ++i) VFS::RemoveFileSystem(fileSystem);
  EXPECT_EQ(VFS::GetFileSystem("box"), nullptr);
}

TEST_F(VfsTest, ContentAnswersBeforeFiles) {
  restart("words", {{"tips", "{}"}});
  writeFile(folder / "content/words/tips", bytesOf("a file"));
  EXPECT_TRUE(VFS::Exists("words/tips", false));
  EXPECT_TRUE(VFS::OpenAsset<DataAsset>("words/tips"));
  EXPECT_EQ(VFS::OpenAsset<BytesAsset>("words/tips"), nullptr);
  EXPECT_EQ(VFS::OpenAsset<DataAsset>("words/none"), nullptr);
  EXPECT_TRUE(log.empty());

  EXPECT_EQ(read("words/tips"), "none");
  EXPECT_THROW(write("words/tips", "x"), Error);
  write("save:tips", "x");
  EXPECT_EQ(VFS::OpenAsset<DataAsset>("save:tips"), nullptr);
  EXPECT_EQ(VFS::OpenAsset<DataAsset>("nowhere:tips"), nullptr);
  EXPECT_EQ(log,
            (std::vector<std::string>{
                "KQ.VFS: openFile not implemented in Bundle", "KQ.VFS: openFile not implemented in Bundle",
                "KQ.VFS: openAsset not implemented in RawFileSystem",
                "KQ.VFS: Cannot open file: tips => FileSystem \"nowhere\" does not exist"}));

  // One bundle by its address, which comes a little later.
  const AssetBundleSystemDriver words("jar:file://game.apk!/assets/DLC/words.bundle");
  for (int i = 0; i < 1000 && !words.exists("words/tips", false); ++i) frames(1), usleep(1000);
  EXPECT_TRUE(words.openAsset("words/tips", typeOf<DataAsset>()));
}

TEST_F(VfsTest, AFullDiskIsToldWhenSomebodyListens) {
  engine->platform().storage().pretendFreeBytes(9 << 20);
  VFS::SetReservedSpaceMB(10);
  write("save:a", "written");
  std::int64_t heard = 0;
  VFS::OnLowSpace().subscribe(engine.get(), [&](std::int64_t free) { heard = free; });
  std::string error;
  EXPECT_FALSE(VFS::SaveStringToFile("save", "", "b", "refused", &error));
  EXPECT_EQ(heard, 9);
  EXPECT_NE(error, "");
  EXPECT_FALSE(VFS::Exists("save:b", false));

  engine.reset();
  // The folder of the system's own facts is a disk that does not say how large it is.
  engine = std::make_unique<Engine>(EngineOptions{.data = "/proc/nobody"});
  VFS::SetReservedSpaceMB(10);
  VFS::OnLowSpace().subscribe(engine.get(), [](std::int64_t) {});
  EXPECT_TRUE(VFS::HasRoom());
}

TEST_F(VfsTest, MonitorsHearOfTheirLocation) {
  std::vector<std::string> heard;
  const auto hear = [&](const std::string& location) { heard.push_back(location); };
  VFS::AddMonitor("save:a", [&](const std::string&) { VFS::RemoveMonitor("save:a", 0); });
  EXPECT_EQ(VFS::AddMonitor("save:a", hear), 1);
  write("save:a", "");
  write("save:b", "");
  write("save:a", "");
  EXPECT_EQ(heard, std::vector<std::string>{"save:a"});
}

TEST_F(VfsTest, AKilledSaveLeavesTheOldFileOrTheNewOne) {
  // Large and without any pattern, so that writing takes a while.
  std::vector<std::vector<std::byte>> states(2, std::vector<std::byte>(1 << 20));
  std::minstd_rand random;
  for (auto& state : states) {
    for (std::byte& byte : state) byte = static_cast<std::byte>(random() >> 8);
  }
  const std::vector<std::vector<std::byte>> files{packSave(states[0]), packSave(states[1])};
  VFS::WriteFile("save:player/state", files[0]);

  const auto isUnfinished = [&] {
    const std::filesystem::directory_iterator entries(newer / "player");
    return std::ranges::any_of(entries, [](const auto& file) { return file.path().filename() != "state"; });
  };
  int interrupted = 0;
  for (int round = 0; round < 15; ++round) {
    restart();
    EXPECT_FALSE(isUnfinished()) << "what the last game left half written is gone";
    const pid_t saver = fork();
    ASSERT_GE(saver, 0);
    if (saver == 0) {
      for (std::size_t i = 0;; ++i) VFS::WriteFile("save:player/state", files[i % 2]);
    }
    for (int i = 0; i < 100'000 && !isUnfinished(); ++i) usleep(20);
    usleep(static_cast<useconds_t>(50 * round));
    kill(saver, SIGKILL);
    waitpid(saver, nullptr, 0);
    interrupted += isUnfinished();
    const auto found = VFS::LoadBytesFromFile("save", "player", "state");
    ASSERT_TRUE(found == states[0] || found == states[1]);
    ASSERT_EQ(VFS::find("save", "", "*", true), std::vector<std::string>{"save:player/state"});
  }
  EXPECT_GT(interrupted, 0);
}

TEST_F(VfsTest, AFailedSaveLeavesTheOldFileAndSaysWhy) {
  write("save:a", "old");
  const DiskOf room(4);
  std::string error;
  EXPECT_FALSE(VFS::SaveStringToFile("save", "", "a", "new", &error));
  EXPECT_TRUE(error.ends_with("File too large")) << error;
  EXPECT_EQ(read("save:a"), "old");
}

TEST_F(VfsTest, WritersOfOneFileNeverMixAndReadersSeeItWhole) {
  const auto text = [](int i) { return std::string(10'000 * (i + 1), static_cast<char>('a' + i)); };
  write("save:a", text(0));
  std::atomic<int> writing = 4;
  std::vector<std::thread> writers;
  for (int i = 0; i < writing; ++i) {
    writers.emplace_back([&, i] {
      for (int round = 0; round < 50; ++round) write("save:a", text(i));
      --writing;
    });
  }
  while (writing > 0) {
    const std::string found = read("save:a");
    EXPECT_TRUE(!found.empty() && found == text(found[0] - 'a')) << found.size();
  }
  for (std::thread& writer : writers) writer.join();
}

TEST_F(VfsTest, AFileThatIsRemovedMeanwhileIsNone) {
  std::atomic<bool> isDone = false;
  std::thread other([&] {
    for (int round = 0; round < 300; ++round) {
      write("save:a", "text");
      VFS::DeleteFile("save:a");
    }
    isDone = true;
  });
  while (!isDone) {
    std::string found;
    EXPECT_NO_THROW(found = read("save:a"));
    EXPECT_TRUE(found == "text" || found == "none") << found;
  }
  other.join();
}

TEST_F(VfsTest, WithoutFoldersNothingIsKept) {
  engine.reset();
  Engine bare;
  EXPECT_TRUE(VFS::SaveStringToFile("save", "", "a", "text"));
  EXPECT_EQ(VFS::LoadStringFromFile("save", "", "a"), std::nullopt);
  EXPECT_TRUE(VFS::find("save", "", "*", true).empty());
}

}  // namespace
}  // namespace quav
