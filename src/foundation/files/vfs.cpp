#include "foundation/files/vfs.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "base/log.h"
#include "base/ordered_map.h"
#include "base/text.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "foundation/files/asset_bundle_system_driver.h"
#include "foundation/files/save_container.h"
#include "foundation/log/output.h"
#include "foundation/settings/project_settings.h"
#include "foundation/singletons/per_engine.h"
#include "foundation/util/utils.h"

namespace quav {
namespace {

std::shared_ptr<FileSystem> fileSystemOf(const std::vector<std::string>& roots) {
  auto fileSystem = std::make_shared<FileSystem>();
  for (const std::string& root : roots) fileSystem->addDriver(RawFileSystemDriver(root));
  return fileSystem;
}

struct State {
  State() {
    const std::string older = Utils::GetSavePath("", false, true),
                      newer = Utils::GetSavePath("", false, false);
    fileSystems.add("file", fileSystemOf({Utils::GetResourceDir()}))->addDriver(AssetBundleSystemDriver());
    fileSystems.add("save", fileSystemOf({older, newer}));
    fileSystems.add("cache", fileSystemOf({older, newer}));
  }

  OrderedMap<std::string, std::shared_ptr<FileSystem>> fileSystems;
  OrderedMap<std::string, std::vector<VFS::FileMonitor>> monitors;
  const std::string password = ProjectSettings::GlobalSettings().getSetting("VFS.savePassword", "");
  std::int64_t reservedMegabytes = 0;
  Event<std::int64_t> onLowSpace;
};

// Held while the state is used. Listeners may come back for more on the same thread.
struct Locked {
  static std::recursive_mutex& mutex() {
    static auto& mutex = *new std::recursive_mutex;
    return mutex;
  }
  static PerEngine<State>& state() {
    static auto& state = *new PerEngine<State>;
    return state;
  }
  std::unique_lock<std::recursive_mutex> lock{mutex()};
  State* operator->() { return &*state(); }
};

struct Location {
  std::string_view alias = "file", path;

  explicit Location(std::string_view text) : path(text) {
    const auto colon = text.find(':');
    if (colon == text.npos) return;
    alias = text.substr(0, colon);
    path = text.substr(colon + 1);
  }
  std::shared_ptr<FileSystem> fileSystem() const { return Locked()->fileSystems.at(alias); }
  std::string unknown() const {
    return fmt::format("Cannot open file: {} => FileSystem \"{}\" does not exist", path, alias);
  }
};

void tellMonitors(const std::string& location) {
  Locked state;
  std::string key = location;
  if (const Location parts(location); !state->monitors.contains(key) && parts.alias == "file")
    key = parts.path;
  // They may add and remove others.
  for (std::size_t i = 0; state->monitors.contains(key) && i < state->monitors.at(key).size(); ++i) {
    const VFS::FileMonitor monitor = state->monitors.at(key)[i];
    monitor(key);
  }
}

}  // namespace

// --- file systems

void VFS::AddFileSystem(const std::string& alias, std::shared_ptr<FileSystem> fileSystem) {
  Locked()->fileSystems[alias] = std::move(fileSystem);
}
std::shared_ptr<FileSystem> VFS::GetFileSystem(std::string_view alias) {
  Locked state;
  const auto* found = state->fileSystems.find(alias);
  return found ? *found : nullptr;
}
void VFS::RemoveFileSystem(std::string_view alias) {
  if (!Locked()->fileSystems.erase(alias))
    throw NotFoundError(fmt::format("there is no file system {}", alias));
}
void VFS::RemoveFileSystem(const std::shared_ptr<FileSystem>& fileSystem) {
  Locked state;
  const auto found =
      std::ranges::find(state->fileSystems, fileSystem, [](const auto& entry) { return entry.second; });
  if (found != state->fileSystems.end()) state->fileSystems.erase(found);
}
std::string VFS::CreateFilePath(std::string_view alias, std::string_view folder, std::string_view file) {
  return folder.empty() ? fmt::format("{}:{}", alias, file) : fmt::format("{}:{}/{}", alias, folder, file);
}

// --- whole files

bool VFS::Exists(std::string_view location, bool isDir) {
  const Location parts(location);
  return parts.fileSystem()->exists(parts.path, isDir);
}

std::optional<std::vector<std::byte>> VFS::ReadFile(std::string_view location) {
  const Location parts(location);
  if (const auto fileSystem = GetFileSystem(parts.alias)) return fileSystem->read(parts.path);
  Output::LogError(LOG_TAG, "{}", parts.unknown());
  return std::nullopt;
}

std::shared_ptr<Asset> VFS::OpenAsset(std::string_view location, const Type& kind) {
  const Location parts(location);
  if (const auto fileSystem = GetFileSystem(parts.alias)) return fileSystem->openAsset(parts.path, kind);
  Output::LogError(LOG_TAG, "{}", parts.unknown());
  return nullptr;
}

void VFS::WriteFile(std::string_view location, std::span<const std::byte> bytes) {
  const Location parts(location);
  const auto fileSystem = GetFileSystem(parts.alias);
  if (!fileSystem) throw NotFoundError(parts.unknown());
  tellMonitors(std::string(location));
  if (!HasRoom()) throw Error(fmt::format("there is too little room on the disk for {}", location));
  fileSystem->write(parts.path, bytes);
}

void VFS::DeleteFile(std::string_view location) {
  const Location parts(location);
  parts.fileSystem()->deleteFile(parts.path);
}
void VFS::DeleteDirectory(std::string_view location, bool recursive) {
  const Location parts(location);
  parts.fileSystem()->deleteDirectory(parts.path, recursive);
}

std::vector<std::string> VFS::find(std::string_view alias, std::string_view folder, std::string_view pattern,
                                   bool recursive) {
  if (alias.empty()) alias = "file";
  auto files = std::shared_ptr(Locked()->fileSystems.at(alias))->find(folder, pattern, recursive);
  for (std::string& file : files) file = CreateFilePath(alias, "", file);
  return files;
}

// --- what the game saves

bool VFS::SaveBytesToFile(std::string_view alias, std::string_view folder, std::string_view file,
                          std::span<const std::byte> data, std::string* error) {
  try {
    WriteFile(CreateFilePath(alias, folder, file), packSave(data));
    return true;
  } catch (const std::exception& failure) {
    Log::error("{}", failure.what());
    if (error) *error = failure.what();
    return false;
  }
}
bool VFS::SaveStringToFile(std::string_view alias, std::string_view folder, std::string_view file,
                           std::string_view text, std::string* error) {
  return SaveBytesToFile(alias, folder, file, std::as_bytes(std::span(text)), error);
}

std::optional<std::vector<std::byte>> VFS::LoadBytesFromFile(std::string_view alias, std::string_view folder,
                                                             std::string_view file) {
  const std::string location = CreateFilePath(alias, folder, file);
  try {
    auto bytes = ReadFile(location);
    if (!bytes) return bytes;
    return unpackSave(std::move(*bytes), folder, Locked()->password);
  } catch (const std::exception& failure) {
    Log::error("{} cannot be read: {}", location, failure.what());
    return std::nullopt;
  }
}
std::optional<std::string> VFS::LoadStringFromFile(std::string_view alias, std::string_view folder,
                                                   std::string_view file) {
  const auto bytes = LoadBytesFromFile(alias, folder, file);
  if (!bytes || bytes->empty()) return std::nullopt;
  return decodeUtf8(*bytes);
}

// --- room on the disk, and monitors

void VFS::SetReservedSpaceMB(std::int64_t megabytes) { Locked()->reservedMegabytes = megabytes; }
Event<std::int64_t>& VFS::OnLowSpace() { return Locked()->onLowSpace; }
bool VFS::HasRoom() {
  Locked state;
  if (state->reservedMegabytes <= 0 || !state->onLowSpace.hasListeners() || !Engine::exists()) return true;
  const Storage& storage = Engine::current().platform().storage();
  // Without a folder nothing is kept; and some disks do not say how large they are, let alone how full.
  if (storage.saves().empty() || storage.totalBytes() == 0) return true;
  const std::int64_t free = storage.freeMegabytes();
  if (free >= state->reservedMegabytes) return true;
  state->onLowSpace(free);
  return false;
}

int VFS::AddMonitor(const std::string& location, FileMonitor monitor) {
  Locked state;
  auto& monitors = state->monitors[location];
  monitors.push_back(std::move(monitor));
  return static_cast<int>(monitors.size()) - 1;
}
void VFS::RemoveMonitor(std::string_view location, int index) {
  Locked state;
  auto* monitors = state->monitors.find(location);
  if (monitors && index >= 0 && index < std::ssize(*monitors)) monitors->erase(monitors->begin() + index);
}

}  // namespace quav
