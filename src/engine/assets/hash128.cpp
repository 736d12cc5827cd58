#include "engine/assets/hash128.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <charconv>

namespace quav {

Hash128 Hash128::of(std::span<const std::byte> bytes) {
  unsigned char digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
  Hash128 hash;
  for (int i = 0; i < 8; ++i) {
    hash.high = hash.high << 8 | digest[i];
    hash.low = hash.low << 8 | digest[i + 8];
  }
  return hash;
}

Hash128 Hash128::parse(std::string_view text) {
  Hash128 hash;
  if (text.size() != 32) return {};
  for (const auto& [part, start] :
       {std::pair(&hash.high, text.data()), std::pair(&hash.low, text.data() + 16)}) {
    if (std::from_chars(start, start + 16, *part, 16).ptr != start + 16) return {};
  }
  return hash;
}

std::string Hash128::text() const { return fmt::format("{:016x}{:016x}", high, low); }

}  // namespace quav
