#include "engine/assets/download_cache.h"

#include "base/log.h"
#include "engine/assets/files.h"

namespace quav {

// Names come from servers, so they never become part of a path themselves.
std::filesystem::path DownloadCache::file(std::string_view name, Hash128 hash) const {
  return folder_ / Hash128::of(name).text() / hash.text();
}

bool DownloadCache::holds(std::string_view name, Hash128 hash) const {
  std::error_code ignored;
  return !folder_.empty() && !hash.isZero() && std::filesystem::is_regular_file(file(name, hash), ignored);
}

void DownloadCache::keep(std::string_view name, Hash128 hash, std::span<const std::byte> bundle) const {
  if (folder_.empty() || hash.isZero()) return;
  drop(name);
  try {
    writeFile(file(name, hash), bundle);
  } catch (...) {
    Log::currentException(fmt::format("the download {} cannot be kept", name));
  }
}

void DownloadCache::drop(std::string_view name) const {
  std::error_code ignored;
  if (!folder_.empty()) std::filesystem::remove_all(file(name, {}).parent_path(), ignored);
}

}  // namespace quav
