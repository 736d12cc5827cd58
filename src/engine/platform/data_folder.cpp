#include "engine/platform/data_folder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <optional>
#include <system_error>
#include <utility>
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

// A socket, and the address of the one that stands beside the lock. That may only be short, which the
// folder's path need not be.
struct Door {
  explicit Door(const std::filesystem::path& path)
      : folder(open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)),
        socket(::socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    address.sun_family = AF_UNIX;
    fmt::format_to_n(address.sun_path, sizeof(address.sun_path) - 1, "/proc/self/fd/{}/door", folder);
  }
  Door(const Door&) = delete;
  ~Door() {
    if (folder >= 0) close(folder);
    if (socket >= 0) close(socket);
  }
  const sockaddr* place() const { return reinterpret_cast<const sockaddr*>(&address); }

  int folder, socket;
  sockaddr_un address{};
};

}  // namespace

DataFolder::DataFolder(const std::filesystem::path& path) {
  if (path.empty()) return;
  makeFolder(path);
  // The system lets go of it however the program ends.
  lock_ = open((path / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (lock_ >= 0 && flock(lock_, LOCK_EX | LOCK_NB) == 0) {
    removeUnfinished(path);
    listen(path);
    return;
  }
  const int reason = errno;
  if (lock_ >= 0) close(lock_);
  if (reason == EWOULDBLOCK) throw Error("the game is running already, with the data in " + path.string());
  Log::warning("{} cannot be kept for this game: {}", path.string(), std::generic_category().message(reason));
  lock_ = -1;
}

DataFolder::~DataFolder() {
  if (ear_ >= 0) close(ear_);
  if (lock_ >= 0) close(lock_);
}

// --- from one start to another

void DataFolder::listen(const std::filesystem::path& path) {
  Door door(path);
  unlink(door.address.sun_path);  // of a game that has ended
  if (bind(door.socket, door.place(), sizeof(door.address)) != 0 || chmod(door.address.sun_path, 0600) != 0) {
    return Log::warning("Links cannot reach this game: {}", std::generic_category().message(errno));
  }
  ear_ = std::exchange(door.socket, -1);
}

bool DataFolder::tell(const std::filesystem::path& path, const std::string& text) {
  const Door door(path);
  const auto sent = sendto(door.socket, text.data(), text.size(), 0, door.place(), sizeof(door.address));
  return sent == std::ssize(text);
}

std::vector<std::string> DataFolder::hear() {
  std::vector<std::string> heard;
  std::array<char, 4096> text;  // no link is longer
  while (ear_ >= 0) {
    const auto size = recv(ear_, text.data(), text.size(), MSG_TRUNC);
    if (size < 0) break;
    if (size <= std::ssize(text)) heard.emplace_back(text.data(), static_cast<std::size_t>(size));
  }
  return heard;
}

}  // namespace quav
