#include "engine/platform/data_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>
#include <vector>

#include "base/error.h"
#include "base/log.h"
#include "engine/assets/files.h"

namespace quav {
namespace {

void removeUnfinished(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> left;
  std::error_code failure;
  std::filesystem::recursive_directory_iterator entry(folder, failure), end;
  for (; !failure && entry != end; entry.increment(failure)) {
    if (entry->path().native().ends_with(unfinishedEnding)) left.push_back(entry->path());
  }
  for (const auto& file : left) std::filesystem::remove(file, failure);
}

}  // namespace

DataFolder::DataFolder(const std::filesystem::path& path) {
  if (path.empty()) return;
  std::error_code ignored;
  std::filesystem::create_directories(path, ignored);
  // The system lets go of it however the program ends.
  lock_ = open((path / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (lock_ >= 0 && flock(lock_, LOCK_EX | LOCK_NB) == 0) {
    removeUnfinished(path);
    return;
  }
  const int reason = errno;
  if (lock_ >= 0) close(lock_);
  if (reason == EWOULDBLOCK) throw Error("the game is running already, with the data in " + path.string());
  Log::warning("{} cannot be kept for this game: {}", path.string(), std::generic_category().message(reason));
  lock_ = -1;
}

DataFolder::~DataFolder() {
  if (lock_ >= 0) close(lock_);
}

}  // namespace quav
