#include "foundation/content/dlc_asset.h"

#include "base/text.h"

namespace quav {

DLCAsset::AssetId::AssetId(std::string_view guid)
    : __id(guid.empty() ? 0 : DLCStringExtensions::Hash64(guid)) {}

std::int64_t DLCStringExtensions::Hash64(std::string_view text) {
  std::uint64_t hash = 1125899906842597;
  for (const char16_t unit : toUtf16(text)) hash = hash * 31 + unit;
  return static_cast<std::int64_t>(hash);
}

}  // namespace quav
