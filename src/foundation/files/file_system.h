#pragma once

#include <concepts>
#include <cstddef>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

namespace quav {

// One place that holds files or assets.
class IFileSystemDriver {
 public:
  virtual ~IFileSystemDriver() = default;

  virtual bool exists(std::string_view file, bool isDir) const = 0;
  // None when there is no such file; throws Error when it cannot be read.
  virtual std::optional<std::vector<std::byte>> read(std::string_view file) const = 0;
  virtual std::shared_ptr<Asset> openAsset(std::string_view file, const Type& kind) const = 0;  // or none
  // Whole or not at all: throws Error, and leaves the old file.
  virtual void write(std::string_view file, std::span<const std::byte> bytes) const = 0;
  virtual void append(std::string_view file, std::span<const std::byte> bytes) const = 0;  // the same
  virtual void sync(std::string_view file) const = 0;  // after which no power cut takes what was appended

  // Neither cares whether it was possible.
  virtual void deleteFile(std::string_view file) const = 0;
  virtual void deleteDirectory(std::string_view file, bool recursive) const = 0;

  // A folder with all that is in it, to a place where nothing stands. Throws Error; without the folder there
  // is nothing to do.
  virtual void moveDirectory(std::string_view from, std::string_view to) const = 0;
  virtual void copyDirectory(std::string_view from, std::string_view to) const = 0;

  // The files below `folder` whose names fit a pattern with "*" and "?", in alphabetical order.
  virtual std::vector<std::string> find(std::string_view folder, std::string_view pattern,
                                        bool recursive) const = 0;
};

// The files below one folder. Names come from servers too, so one that leads out of the folder names nothing.
// Without a folder there are no files, and what is written is forgotten.
class RawFileSystemDriver final : public IFileSystemDriver {
 public:
  explicit RawFileSystemDriver(std::string root);

  const std::string& Root() const { return root_; }  // ends with "/"

  bool exists(std::string_view file, bool isDir) const override;
  std::optional<std::vector<std::byte>> read(std::string_view file) const override;
  std::shared_ptr<Asset> openAsset(std::string_view file, const Type& kind) const override;
  void write(std::string_view file, std::span<const std::byte> bytes) const override;
  void append(std::string_view file, std::span<const std::byte> bytes) const override;
  void sync(std::string_view file) const override;
  void deleteFile(std::string_view file) const override;
  void deleteDirectory(std::string_view file, bool recursive) const override;
  void moveDirectory(std::string_view from, std::string_view to) const override;
  void copyDirectory(std::string_view from, std::string_view to) const override;
  std::vector<std::string> find(std::string_view folder, std::string_view pattern,
                                bool recursive) const override;

  bool operator==(const RawFileSystemDriver& other) const { return root_ == other.root_; }

 private:
  std::optional<std::filesystem::path> inside(std::string_view file) const;
  std::filesystem::path placeFor(std::string_view file) const;

  std::string root_;
};

// Several places as one: what was added later hides what stands in earlier ones, and takes all that is
// written. Safe on any thread, as far as the drivers are.
class FileSystem {
 public:
  template <std::derived_from<IFileSystemDriver> Driver>
  void addDriver(Driver driver) {
    const std::scoped_lock lock(mutex_);
    drivers_.push_back(std::make_shared<const Driver>(std::move(driver)));
  }
  void removeDriver(const RawFileSystemDriver& driver);
  bool contains(const RawFileSystemDriver& driver) const;

  // As in IFileSystemDriver.
  bool exists(std::string_view file, bool isDir) const;
  std::optional<std::vector<std::byte>> read(std::string_view file) const;
  std::shared_ptr<Asset> openAsset(std::string_view file, const Type& kind) const;
  void write(std::string_view file, std::span<const std::byte> bytes) const;
  void append(std::string_view file, std::span<const std::byte> bytes) const;
  void sync(std::string_view file) const;

  // In every place.
  void deleteFile(std::string_view file) const;
  void deleteDirectory(std::string_view file, bool recursive) const;
  void moveDirectory(std::string_view from, std::string_view to) const;
  void copyDirectory(std::string_view from, std::string_view to) const;
  std::vector<std::string> find(std::string_view folder, std::string_view pattern, bool recursive) const;

 private:
  using Driver = std::shared_ptr<const IFileSystemDriver>;
  std::vector<Driver> drivers() const;
  // Throws Error, naming the file, when there is none.
  Driver newest(std::string_view file) const;
  Driver holderOf(std::string_view file) const;  // or none

  mutable std::mutex mutex_;
  std::vector<Driver> drivers_;
};

}  // namespace quav
