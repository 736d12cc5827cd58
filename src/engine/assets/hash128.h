#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace quav {

// The fingerprint by which content is told apart: equal bytes, equal hash. Zero means unknown.
struct Hash128 {
  std::uint64_t high = 0, low = 0;

  static Hash128 of(std::span<const std::byte> bytes);
  static Hash128 of(std::string_view text) { return of(std::as_bytes(std::span(text))); }
  // 32 hexadecimal digits; zero for any other text.
  static Hash128 parse(std::string_view text);
  std::string text() const;

  bool isZero() const { return high == 0 && low == 0; }
  friend auto operator<=>(const Hash128&, const Hash128&) = default;
};

}  // namespace quav
