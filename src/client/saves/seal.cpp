#include "client/saves/seal.h"

#include "engine/assets/hash128.h"

namespace quav {

std::string sealed(std::string text) {
  const std::string hash = Hash128::of(text).text();
  return std::move(text) + '\n' + hash;
}

Seal sealOf(std::string_view text) {
  const std::size_t end = text.rfind('\n');
  const Hash128 hash = end == text.npos ? Hash128() : Hash128::parse(text.substr(end + 1));
  if (hash.isZero()) return Seal::none;
  return hash == Hash128::of(text.substr(0, end)) ? Seal::good : Seal::broken;
}

}  // namespace quav
