#include "client/saves/seal.h"

#include "engine/assets/hash128.h"

namespace quav {
namespace {

std::string shortHash(std::string_view text) { return Hash128::of(text).text().substr(0, 8); }

}  // namespace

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

std::string sealedLine(std::string object) {
  const std::string hash = shortHash(object);
  return std::move(object) + ' ' + hash;
}

Seal sealOfLine(std::string_view line) {
  if (line.ends_with('}')) return Seal::none;
  const std::size_t end = line.rfind(' ');
  const bool isGood = end != line.npos && line.substr(end + 1) == shortHash(line.substr(0, end));
  return isGood ? Seal::good : Seal::broken;
}

}  // namespace quav
