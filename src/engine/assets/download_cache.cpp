#include "engine/assets/download_cache.h"

#include <set>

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
  const std::filesystem::path kept = file(name, hash);
  try {
    writeFile(kept, bundle);
  } catch (...) {
    return Log::currentException(fmt::format("the download {} cannot be kept", name));
  }
  std::error_code ignored;
  for (const auto& other : std::filesystem::directory_iterator(kept.parent_path(), ignored)) {
    if (other.path() != kept) std::filesystem::remove(other.path(), ignored);
  }
}

void DownloadCache::drop(std::string_view name) const {
  std::error_code ignored;
  if (!folder_.empty()) std::filesystem::remove_all(file(name, {}).parent_path(), ignored);
}

void DownloadCache::dropOthersThan(const std::vector<std::string>& names) const {
  std::set<std::filesystem::path> needed;
  for (const std::string& name : names) needed.insert(file(name, {}).parent_path());
  std::error_code ignored;
  for (const auto& kept : std::filesystem::directory_iterator(folder_, ignored)) {
    if (!needed.contains(kept.path())) std::filesystem::remove_all(kept.path(), ignored);
  }
}

}  // namespace quav
