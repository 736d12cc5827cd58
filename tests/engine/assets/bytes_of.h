/*
 * Copies the characters of a text into bytes, adding no closing zero.
 */
#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace quav {

inline std::vector<std::byte> bytesOf(std::string_view text) {
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

}  // namespace quav
