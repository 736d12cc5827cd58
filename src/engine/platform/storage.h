#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

namespace quav {

// Where files go, and how much room there is. Without a folder for data the paths are empty: nothing is kept.
class Storage {
 public:
  Storage(std::filesystem::path content, std::filesystem::path data);

  // Three different folders, since files in one may hide those of the same name in another.
  const std::filesystem::path& packaged() const { return packaged_; }      // comes with the game, only read
  const std::filesystem::path& persistent() const { return persistent_; }  // where older versions saved
  const std::filesystem::path& saves() const { return saves_; }

  // 0 when the system does not say.
  std::int64_t freeBytes() const;
  std::int64_t totalBytes() const;
  std::int64_t freeMegabytes() const { return freeBytes() / (1 << 20); }
  std::int64_t totalMegabytes() const { return totalBytes() / (1 << 20); }
  // For a test that needs a full disk; none asks the system again.
  void pretendFreeBytes(std::optional<std::int64_t> bytes) { pretendedFree_ = bytes; }

 private:
  std::filesystem::space_info space() const;

  std::filesystem::path packaged_, persistent_, saves_;
  std::optional<std::int64_t> pretendedFree_;
};

}  // namespace quav
