#include "engine/platform/storage.h"

#include "base/log.h"
#include "engine/assets/files.h"

namespace quav {
namespace {

std::int64_t known(std::uintmax_t bytes) {
  return bytes == static_cast<std::uintmax_t>(-1) ? 0 : static_cast<std::int64_t>(bytes);
}

}  // namespace

Storage::Storage(std::filesystem::path content, std::filesystem::path data) : packaged_(std::move(content)) {
  if (data.empty()) return;
  persistent_ = data / "persistent";
  saves_ = data / "saves";
  // Whoever can read a save can play as its owner, and older versions have left them open. The folder around
  // them is the player's business, who may have named one that others use, too.
  for (const std::filesystem::path& folder : {persistent_, saves_}) {
    std::error_code ignored;
    const bool isWanted = folder == saves_ || std::filesystem::exists(folder, ignored);
    if (isWanted && !makePrivateFolder(folder))
      Log::warning("{} cannot be closed to others", folder.string());
  }
}

std::int64_t Storage::freeBytes() const { return pretendedFree_.value_or(known(space().available)); }
std::int64_t Storage::totalBytes() const { return known(space().capacity); }

std::filesystem::space_info Storage::space() const {
  std::error_code failure;
  // The folder may not have been made yet; what it will be made in is on the same disk.
  std::filesystem::path folder = std::filesystem::absolute(saves_.empty() ? "." : saves_, failure);
  while (folder.has_relative_path() && !std::filesystem::exists(folder, failure))
    folder = folder.parent_path();
  return std::filesystem::space(folder, failure);
}

}  // namespace quav
