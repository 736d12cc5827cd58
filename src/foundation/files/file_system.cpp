#include "foundation/files/file_system.h"

#include <algorithm>
#include <ranges>

#include "base/containers.h"
#include "base/error.h"
#include "engine/assets/files.h"
#include "foundation/files/vfs.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

bool fits(std::string_view name, std::string_view pattern) {
  std::size_t at = 0, next = 0, star = pattern.npos, retry = 0;
  while (at < name.size()) {
    if (next < pattern.size() && (pattern[next] == '?' || pattern[next] == name[at]) &&
        pattern[next] != '*') {
      ++at, ++next;
    } else if (next < pattern.size() && pattern[next] == '*') {
      star = next++;
      retry = at;
    } else if (star != pattern.npos) {
      at = ++retry;  // the last star takes one character more
      next = star + 1;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of('*', next) == pattern.npos;
}

auto isSameAs(const RawFileSystemDriver& driver) {
  return [&driver](const auto& other) {
    const auto* folder = dynamic_cast<const RawFileSystemDriver*>(other.get());
    return folder && *folder == driver;
  };
}

}  // namespace

// --- one folder

RawFileSystemDriver::RawFileSystemDriver(std::string root) : root_(std::move(root)) {
  if (!root_.empty() && !root_.ends_with('/')) root_ += '/';
}

std::optional<std::filesystem::path> RawFileSystemDriver::inside(std::string_view file) const {
  if (root_.empty()) return std::nullopt;
  const auto path = std::filesystem::path(file).relative_path().lexically_normal();
  if (file.find('\0') == file.npos && (path.empty() || *path.begin() != "..")) return root_ / path;
  Output::LogWarning(VFS::LOG_TAG, "{} leads out of its folder", file);
  return std::nullopt;
}

bool RawFileSystemDriver::exists(std::string_view file, bool isDir) const {
  const auto path = inside(file);
  std::error_code ignored;
  return path && (isDir ? std::filesystem::is_directory(*path, ignored)
                        : std::filesystem::is_regular_file(*path, ignored));
}

std::optional<std::vector<std::byte>> RawFileSystemDriver::read(std::string_view file) const {
  if (!exists(file, false)) return std::nullopt;
  try {
    return readFile(*inside(file));
  } catch (const NotFoundError&) {
    return std::nullopt;  // another thread has just removed it
  }
}

std::shared_ptr<Asset> RawFileSystemDriver::openAsset(std::string_view, const Type&) const {
  Output::LogWarning(VFS::LOG_TAG, "openAsset not implemented in RawFileSystem");
  return nullptr;
}

std::filesystem::path RawFileSystemDriver::placeFor(std::string_view file) const {
  const auto path = inside(file);
  if (!path) throw Error(std::string(file) + " leads out of its folder");
  return *path;
}
void RawFileSystemDriver::write(std::string_view file, std::span<const std::byte> bytes) const {
  if (!root_.empty()) writeFile(placeFor(file), bytes);
}
void RawFileSystemDriver::append(std::string_view file, std::span<const std::byte> bytes) const {
  if (!root_.empty()) appendToFile(placeFor(file), bytes);
}
void RawFileSystemDriver::sync(std::string_view file) const {
  if (exists(file, false)) syncFile(*inside(file));
}

void RawFileSystemDriver::deleteFile(std::string_view file) const {
  std::error_code ignored;
  if (exists(file, false)) std::filesystem::remove(*inside(file), ignored);
}

void RawFileSystemDriver::deleteDirectory(std::string_view file, bool recursive) const {
  if (!exists(file, true)) return;
  std::error_code ignored;
  if (recursive)
    std::filesystem::remove_all(*inside(file), ignored);
  else
    std::filesystem::remove(*inside(file), ignored);
}

void RawFileSystemDriver::moveDirectory(std::string_view from, std::string_view to) const {
  if (!exists(from, true)) return;
  const auto place = placeFor(to);
  std::error_code failure;
  std::filesystem::create_directories(place.parent_path(), failure);
  if (!failure) std::filesystem::rename(*inside(from), place, failure);
  if (failure) throw Error(fmt::format("{} cannot be moved to {}: {}", from, to, failure.message()));
}
void RawFileSystemDriver::copyDirectory(std::string_view from, std::string_view to) const {
  if (!exists(from, true)) return;
  const auto place = placeFor(to);
  std::error_code failure;
  std::filesystem::create_directories(place.parent_path(), failure);
  if (!failure) {
    std::filesystem::copy(*inside(from), place, std::filesystem::copy_options::recursive, failure);
  }
  if (failure) throw Error(fmt::format("{} cannot be copied to {}: {}", from, to, failure.message()));
}

std::vector<std::string> RawFileSystemDriver::find(std::string_view folder, std::string_view pattern,
                                                   bool recursive) const {
  std::vector<std::string> files;
  if (!exists(folder, true)) return files;
  const auto add = [&](const std::filesystem::directory_entry& entry) {
    const std::string name = entry.path().filename().string();
    std::error_code ignored;
    if (!fits(name, pattern) || name.ends_with(unfinishedEnding) || !entry.is_regular_file(ignored)) return;
    files.push_back(entry.path().lexically_relative(root_).string());
  };
  std::error_code failure;
  if (recursive) {
    std::filesystem::recursive_directory_iterator entry(*inside(folder), failure), end;
    for (; !failure && entry != end; entry.increment(failure)) add(*entry);
  } else {
    std::filesystem::directory_iterator entry(*inside(folder), failure), end;
    for (; !failure && entry != end; entry.increment(failure)) add(*entry);
  }
  if (failure)
    Output::LogWarning(VFS::LOG_TAG, "{}{} cannot be listed: {}", root_, folder, failure.message());
  std::ranges::sort(files);
  return files;
}

// --- several places as one

// A copy, so that nobody waits while somebody else writes.
std::vector<FileSystem::Driver> FileSystem::drivers() const {
  const std::scoped_lock lock(mutex_);
  return drivers_;
}

void FileSystem::removeDriver(const RawFileSystemDriver& driver) {
  const std::scoped_lock lock(mutex_);
  const auto found = std::ranges::find_if(drivers_, isSameAs(driver));
  if (found != drivers_.end()) drivers_.erase(found);
}
bool FileSystem::contains(const RawFileSystemDriver& driver) const {
  return std::ranges::any_of(drivers(), isSameAs(driver));
}

bool FileSystem::exists(std::string_view file, bool isDir) const {
  return std::ranges::any_of(drivers(), [&](const auto& driver) { return driver->exists(file, isDir); });
}
FileSystem::Driver FileSystem::holderOf(std::string_view file) const {
  for (const auto& driver : drivers() | std::views::reverse) {
    if (driver->exists(file, false)) return driver;
  }
  return nullptr;
}
std::optional<std::vector<std::byte>> FileSystem::read(std::string_view file) const {
  const auto holder = holderOf(file);
  return holder ? holder->read(file) : std::nullopt;
}
std::shared_ptr<Asset> FileSystem::openAsset(std::string_view file, const Type& kind) const {
  const auto holder = holderOf(file);
  return holder ? holder->openAsset(file, kind) : nullptr;
}
FileSystem::Driver FileSystem::newest(std::string_view file) const {
  const auto all = drivers();
  if (all.empty()) throw Error("there is no folder for " + std::string(file));
  return all.back();
}
void FileSystem::write(std::string_view file, std::span<const std::byte> bytes) const {
  newest(file)->write(file, bytes);
}
void FileSystem::append(std::string_view file, std::span<const std::byte> bytes) const {
  newest(file)->append(file, bytes);
}
void FileSystem::sync(std::string_view file) const { newest(file)->sync(file); }

void FileSystem::deleteFile(std::string_view file) const {
  for (const auto& driver : drivers()) driver->deleteFile(file);
}
void FileSystem::deleteDirectory(std::string_view file, bool recursive) const {
  for (const auto& driver : drivers()) driver->deleteDirectory(file, recursive);
}
void FileSystem::moveDirectory(std::string_view from, std::string_view to) const {
  for (const auto& driver : drivers()) driver->moveDirectory(from, to);
}
void FileSystem::copyDirectory(std::string_view from, std::string_view to) const {
  for (const auto& driver : drivers()) driver->copyDirectory(from, to);
}
std::vector<std::string> FileSystem::find(std::string_view folder, std::string_view pattern,
                                          bool recursive) const {
  std::vector<std::string> all;
  for (const auto& driver : drivers() | std::views::reverse) {
    for (auto& file : driver->find(folder, pattern, recursive)) {
      if (!quav::contains(all, file)) all.push_back(std::move(file));
    }
  }
  return all;
}

}  // namespace quav
