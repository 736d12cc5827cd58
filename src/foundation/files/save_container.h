#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace quav {

// Saved files are packed: "SMPL", the length of the data in four bytes, lowest first, and the data as one LZ4
// block. Older versions also wrote "COMP", whose block is enciphered under a password and the name of the
// file's folder. Files without either word are as they are.
std::vector<std::byte> packSave(std::span<const std::byte> data);
// Throws FormatError when the file is damaged, or too short to tell.
std::vector<std::byte> unpackSave(std::vector<std::byte> file, std::string_view folder,
                                  std::string_view password);

// One LZ4 block without anything around it. Its reader throws FormatError unless exactly so many bytes come
// out.
std::vector<std::byte> packLz4(std::span<const std::byte> data);
std::vector<std::byte> unpackLz4(std::span<const std::byte> block, std::int32_t length);

}  // namespace quav
