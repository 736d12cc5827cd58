#pragma once

#include <cstddef>
#include <filesystem>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

// The files below one folder. Names come from servers too, so one that leads out of the folder names nothing.
// Without a folder there are no files, and what is written is forgotten.
class RawFileSystemDriver {
 public:
  explicit RawFileSystemDriver(std::string root);

  const std::string& Root() const { return root_; }  // ends with "/"

  bool exists(std::string_view file, bool isDir) const;
  // None when there is no such file; throws Error when it cannot be read.
  std::optional<std::vector<std::byte>> read(std::string_view file) const;
  // Whole or not at all: throws Error, and leaves the old file.
  void write(std::string_view file, std::span<const std::byte> bytes) const;
  void append(std::string_view file, std::span<const std::byte> bytes) const;  // the same
  void sync(std::string_view file) const;  // after which no power cut takes what was appended

  // Neither cares whether it was possible.
  void deleteFile(std::string_view file) const;
  void deleteDirectory(std::string_view file, bool recursive) const;

  // A folder with all that is in it, to a place where nothing stands. Throws Error; without the folder there
  // is nothing to do.
  void moveDirectory(std::string_view from, std::string_view to) const;
  void copyDirectory(std::string_view from, std::string_view to) const;

  // The files below `folder` whose names fit a pattern with "*" and "?", in alphabetical order.
  std::vector<std::string> find(std::string_view folder, std::string_view pattern, bool recursive) const;

  bool operator==(const RawFileSystemDriver&) const = default;

 private:
  std::optional<std::filesystem::path> inside(std::string_view file) const;
  std::filesystem::path placeFor(std::string_view file) const;

  std::string root_;
};

// Several folders as one: what was added later hides what stands in earlier ones, and takes all that is
// written. Safe on any thread.
class FileSystem {
 public:
  void addDriver(RawFileSystemDriver driver);
  void removeDriver(const RawFileSystemDriver& driver);
  bool contains(const RawFileSystemDriver& driver) const;

  // As in RawFileSystemDriver.
  bool exists(std::string_view file, bool isDir) const;
  std::optional<std::vector<std::byte>> read(std::string_view file) const;
  void write(std::string_view file, std::span<const std::byte> bytes) const;
  void append(std::string_view file, std::span<const std::byte> bytes) const;
  void sync(std::string_view file) const;

  // In every folder.
  void deleteFile(std::string_view file) const;
  void deleteDirectory(std::string_view file, bool recursive) const;
  void moveDirectory(std::string_view from, std::string_view to) const;
  void copyDirectory(std::string_view from, std::string_view to) const;
  std::vector<std::string> find(std::string_view folder, std::string_view pattern, bool recursive) const;

 private:
  std::vector<RawFileSystemDriver> drivers() const;
  // Throws Error, naming the file, when there is none.
  RawFileSystemDriver newest(std::string_view file) const;

  mutable std::mutex mutex_;
  std::vector<RawFileSystemDriver> drivers_;
};

}  // namespace quav
