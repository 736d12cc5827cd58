#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace quav {

// Enciphers with AES (256 bits, CBC), under a key that is derived from a password and a salt. Reading throws
// FormatError when the data is damaged or the password another one, as far as that can be told.
class AESEncrypter {
 public:
  using Bytes = std::vector<std::byte>;

  static Bytes Encrypt(std::span<const std::byte> plain, std::string_view password, std::string_view salt);
  static Bytes Decrypt(std::span<const std::byte> encrypted, std::string_view password,
                       std::string_view salt);

  // The same around one LZ4 block.
  static Bytes Lz4Encrypt(std::span<const std::byte> plain, std::string_view password, std::string_view salt);
  static Bytes Lz4Decrypt(std::int32_t uncompressedLength, std::span<const std::byte> encrypted,
                          std::string_view password, std::string_view salt);
};

}  // namespace quav
