#include "engine/assets/files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <system_error>
#include <utility>

#include "base/error.h"

namespace quav {
namespace {

class OpenFile {
 public:
  OpenFile(const std::filesystem::path& path, int flags)
      : number_(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() { close(); }

  explicit operator bool() const { return number_ >= 0; }
  int number() const { return number_; }
  bool close() { return number_ < 0 || ::close(std::exchange(number_, -1)) == 0; }

 private:
  int number_;
};

// With the system's reason for the last call that failed.
Error failed(const std::filesystem::path& path, const char* what) {
  return Error(fmt::format("{} {}: {}", path.string(), what, std::generic_category().message(errno)));
}

bool writeAll(int file, std::span<const std::byte> bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) bytes = bytes.subspan(static_cast<std::size_t>(written));
  }
  return true;
}

// The new name must not reach the disk before the bytes do, or a power cut leaves an empty file.
bool fill(OpenFile& file, std::span<const std::byte> bytes) {
  return writeAll(file.number(), bytes) && fsync(file.number()) == 0 && file.close();
}

// The name of a file is its folder's. Some file systems cannot be asked for it, and need not be.
bool syncName(const std::filesystem::path& path) {
  const OpenFile names(path.has_parent_path() ? path.parent_path() : ".", O_RDONLY | O_DIRECTORY);
  return !names || fsync(names.number()) == 0 || errno == EINVAL;
}

// Two that write the same file at once must not share the one beside it.
std::filesystem::path nameBeside(const std::filesystem::path& path) {
  static std::atomic<unsigned> count = 0;
  std::filesystem::path beside = path;
  return beside += fmt::format(".{}-{}{}", getpid(), ++count, unfinishedEnding);
}

}  // namespace

void makeFolder(const std::filesystem::path& folder) {
  std::error_code ignored;
  if (folder.empty() || std::filesystem::is_directory(folder, ignored)) return;
  makeFolder(folder.parent_path());
  if (std::filesystem::create_directory(folder, ignored)) syncName(folder);
}

bool makePrivateFolder(const std::filesystem::path& folder) {
  std::error_code failure;
  makeFolder(folder);
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, failure);
  return !failure;
}

std::vector<std::byte> readFile(const std::filesystem::path& path) {
  const OpenFile file(path, O_RDONLY);
  if (!file && errno == ENOENT) throw NotFoundError(failed(path, "cannot be read").what());
  struct stat facts;
  // Asked of the open file: another one may take its name meanwhile.
  if (!file || fstat(file.number(), &facts) != 0) throw failed(path, "cannot be read");
  std::vector<std::byte> bytes(static_cast<std::size_t>(facts.st_size));
  for (std::size_t done = 0; done < bytes.size();) {
    const ssize_t size = read(file.number(), bytes.data() + done, bytes.size() - done);
    if (size == 0) throw Error(path.string() + " cannot be read to its end");
    if (size < 0 && errno != EINTR) throw failed(path, "cannot be read");
    if (size > 0) done += static_cast<std::size_t>(size);
  }
  return bytes;
}

void writeFile(const std::filesystem::path& path, std::span<const std::byte> bytes) {
  makeFolder(path.parent_path());
  const std::filesystem::path beside = nameBeside(path);
  OpenFile file(beside, O_WRONLY | O_CREAT | O_TRUNC);
  if (!file) throw failed(path, "cannot be written");
  if (!fill(file, bytes) || rename(beside.c_str(), path.c_str()) != 0) {
    const Error failure = failed(path, "cannot be written");
    std::error_code ignored;
    std::filesystem::remove(beside, ignored);
    throw failure;
  }
  if (!syncName(path)) throw failed(path, "may be lost");
}

void appendToFile(const std::filesystem::path& path, std::span<const std::byte> bytes) {
  makeFolder(path.parent_path());
  const OpenFile file(path, O_WRONLY | O_CREAT | O_APPEND);
  const off_t before = file ? lseek(file.number(), 0, SEEK_END) : -1;
  if (before < 0) throw failed(path, "cannot be written");
  if (writeAll(file.number(), bytes)) return;
  const Error failure = failed(path, "cannot be written");
  if (ftruncate(file.number(), before) != 0) throw failed(path, "has been left damaged");
  throw failure;
}

void syncFile(const std::filesystem::path& path) {
  const OpenFile file(path, O_RDONLY);
  if (!file || fdatasync(file.number()) != 0 || !syncName(path)) throw failed(path, "may be lost");
}

}  // namespace quav
