#pragma once

#include "foundation/files/file_system.h"

namespace quav {

class Bundle;
class BundleRequest;

// The assets of one bundle, or of all that comes with the game. They can be asked for, but are no files that
// could be read or written. For the main thread only.
class AssetBundleSystemDriver final : public IFileSystemDriver {
 public:
  // A bundle's address, which is fetched unless it is kept from an earlier time. It is empty until it has
  // come.
  explicit AssetBundleSystemDriver(std::string bundlePath = "");

  const std::string& Root() const { return root_; }

  bool exists(std::string_view file, bool isDir) const override;
  std::optional<std::vector<std::byte>> read(std::string_view file) const override;
  std::shared_ptr<Asset> openAsset(std::string_view file, const Type& kind) const override;
  void write(std::string_view file, std::span<const std::byte> bytes) const override;
  void append(std::string_view file, std::span<const std::byte> bytes) const override;
  void sync(std::string_view) const override {}
  void deleteFile(std::string_view file) const override;
  void deleteDirectory(std::string_view file, bool recursive) const override;
  void moveDirectory(std::string_view, std::string_view) const override {}
  void copyDirectory(std::string_view, std::string_view) const override {}
  std::vector<std::string> find(std::string_view folder, std::string_view pattern,
                                bool recursive) const override;

 private:
  std::shared_ptr<Bundle> bundleOf(std::string_view file) const;  // or none

  std::string root_;
  std::shared_ptr<BundleRequest> request_;
};

}  // namespace quav
