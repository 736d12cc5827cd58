#include "foundation/xml/crc32.h"

#include <zlib.h>

namespace quav {

std::uint32_t Crc32::crc32(std::uint32_t crc, std::span<const std::byte> bytes) {
  if (bytes.empty()) return crc;  // the library would start afresh
  return static_cast<std::uint32_t>(
      ::crc32_z(crc, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

}  // namespace quav
