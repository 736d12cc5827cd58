#include "engine/assets/files.h"

#include <set>

#include "engine/platform/temporary_folder.h"

// The folders whose names a power cut would leave, as far as this thread has seen to it.
static thread_local std::set<std::filesystem::path> syncedFolders;
extern "C" int fsync(int file) {
  syncedFolders.insert(std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file)));
  return 0;
}

namespace quav {
namespace {

TEST(FilesTest, APowerCutTakesNoNewFolder) {
  const TemporaryFolder folder;
  appendToFile(folder.path / "player/aside/journal", {});
  EXPECT_TRUE(syncedFolders.contains(folder.path));
  EXPECT_TRUE(syncedFolders.contains(folder.path / "player"));
}

}  // namespace
}  // namespace quav
