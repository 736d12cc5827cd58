#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace quav {

struct Crc32 {
  // Goes on from an earlier result, or from 0: pieces give the same as the whole.
  static std::uint32_t crc32(std::uint32_t crc, std::span<const std::byte> bytes);
};

}  // namespace quav
