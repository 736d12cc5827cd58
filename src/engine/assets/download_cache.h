#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/hash128.h"

namespace quav {

// Fetched bundles, kept between runs: one of each name, under the hash or version that it was asked for. Safe
// on any thread.
class DownloadCache {
 public:
  // Without a folder it keeps nothing.
  explicit DownloadCache(std::filesystem::path folder) : folder_(std::move(folder)) {}

  bool holds(std::string_view name, Hash128 hash) const;
  std::filesystem::path file(std::string_view name, Hash128 hash) const;

  // Then drops what else was kept under that name. A failure is only logged: it costs another download.
  void keep(std::string_view name, Hash128 hash, std::span<const std::byte> bundle) const;
  void drop(std::string_view name) const;
  void dropOthersThan(const std::vector<std::string>& names) const;

 private:
  std::filesystem::path folder_;
};

}  // namespace quav
