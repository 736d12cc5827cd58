#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "foundation/files/file_system.h"

namespace quav {

// All files that the game itself reads and writes, each named by a location "alias:folder/file". The alias is
// that of a file system; without one it is "file". From the start there are:
//   file    what comes with the game: its assets, which only the main thread may ask for, and its files
//   save    what the game keeps; older versions left their files in another folder, which are still found
//   cache   the same folders, for what can be had again
// Once the main thread has used it, any thread can read and write files.
class VFS {
 public:
  static constexpr std::string_view LOG_TAG = "KQ.VFS";

  // --- file systems; unknown aliases throw NotFoundError except where it says otherwise
  // Takes the place of the one with that alias.
  static void AddFileSystem(const std::string& alias, std::shared_ptr<FileSystem> fileSystem);
  static std::shared_ptr<FileSystem> GetFileSystem(std::string_view alias);  // none when unknown
  static void RemoveFileSystem(std::string_view alias);
  static void RemoveFileSystem(const std::shared_ptr<FileSystem>& fileSystem);  // if it has an alias
  static std::string CreateFilePath(std::string_view alias, std::string_view folder, std::string_view file);

  // --- whole files
  static bool Exists(std::string_view location, bool isDir);
  // None when there is no such file, or no such alias, which is logged; throws Error when it cannot be read.
  static std::optional<std::vector<std::byte>> ReadFile(std::string_view location);
  // Whatever happens meanwhile leaves the old file or the new one. Throws Error when it was not done.
  static void WriteFile(std::string_view location, std::span<const std::byte> bytes);
  // What the game's content holds under that path; "file:ui/button". None when there is no such asset.
  template <class T>
  static std::shared_ptr<T> OpenAsset(std::string_view location) {
    return std::dynamic_pointer_cast<T>(OpenAsset(location, typeOf<T>()));
  }
  static std::shared_ptr<Asset> OpenAsset(std::string_view location, const Type& kind);
  static void DeleteFile(std::string_view location);
  static void DeleteDirectory(std::string_view location, bool recursive);
  // Locations of the files whose names fit a pattern with "*" and "?".
  static std::vector<std::string> find(std::string_view alias, std::string_view folder,
                                       std::string_view pattern, bool recursive);

  // --- what the game saves, packed; see save_container.h
  // False when it failed, which is logged; `error` tells why.
  static bool SaveBytesToFile(std::string_view alias, std::string_view folder, std::string_view file,
                              std::span<const std::byte> data, std::string* error = nullptr);
  static bool SaveStringToFile(std::string_view alias, std::string_view folder, std::string_view file,
                               std::string_view text, std::string* error = nullptr);
  // Packed or as it is. None when there is no such file, or when it is damaged, which is logged.
  static std::optional<std::vector<std::byte>> LoadBytesFromFile(std::string_view alias,
                                                                 std::string_view folder,
                                                                 std::string_view file);
  static std::optional<std::string> LoadStringFromFile(std::string_view alias, std::string_view folder,
                                                       std::string_view file);  // none when it is empty, too

  // --- room on the disk
  // While less than so many megabytes are free and somebody listens, they hear how many there are and nothing
  // is written. 0, as at the start, never asks.
  static void SetReservedSpaceMB(std::int64_t megabytes);
  static Event<std::int64_t>& OnLowSpace();
  static bool HasRoom();  // if not, it has told them

  // --- hearing of every write to one location
  using FileMonitor = std::function<void(const std::string& location)>;
  // Gives its index for `RemoveMonitor`, after which later ones move down.
  static int AddMonitor(const std::string& location, FileMonitor monitor);
  static void RemoveMonitor(std::string_view location, int index);
};

}  // namespace quav
