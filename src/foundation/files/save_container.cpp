#include "foundation/files/save_container.h"

#include <lz4.h>

#include <algorithm>
#include <string>

#include "base/error.h"
#include "foundation/files/aes_encrypter.h"

namespace quav {
namespace {

constexpr std::string_view plainWord = "SMPL", cipheredWord = "COMP";
constexpr std::size_t headerSize = 8;

const char* chars(const std::byte* bytes) { return reinterpret_cast<const char*>(bytes); }
char* chars(std::byte* bytes) { return reinterpret_cast<char*>(bytes); }

}  // namespace

std::vector<std::byte> packSave(std::span<const std::byte> data) {
  const auto block = packLz4(data);
  std::vector<std::byte> file;
  file.reserve(headerSize + block.size());
  for (const char letter : plainWord) file.push_back(static_cast<std::byte>(letter));
  for (int shift = 0; shift < 32; shift += 8) file.push_back(static_cast<std::byte>(data.size() >> shift));
  file.insert(file.end(), block.begin(), block.end());
  return file;
}

std::vector<std::byte> unpackSave(std::vector<std::byte> file, std::string_view folder,
                                  std::string_view password) {
  if (file.size() < plainWord.size()) throw FormatError("the file is too short");
  const std::string_view word(chars(file.data()), plainWord.size());
  if (word != plainWord && word != cipheredWord) return file;
  if (file.size() < headerSize) throw FormatError("the file ends in its header");

  std::uint32_t length = 0;
  for (int i = 0; i < 4; ++i) length |= std::to_integer<std::uint32_t>(file[plainWord.size() + i]) << 8 * i;
  const auto block = std::span(file).subspan(headerSize);
  const auto signedLength = static_cast<std::int32_t>(length);
  if (word == plainWord) return unpackLz4(block, signedLength);

  std::string salt(folder);
  salt.resize(std::max<std::size_t>(salt.size(), 8), '0');
  return AESEncrypter::Lz4Decrypt(signedLength, block, password, salt);
}

std::vector<std::byte> packLz4(std::span<const std::byte> data) {
  if (data.size() > LZ4_MAX_INPUT_SIZE) throw OverflowError("there is too much data for one file");
  const int size = static_cast<int>(data.size());
  std::vector<std::byte> block(static_cast<std::size_t>(LZ4_compressBound(size)));
  const int used =
      LZ4_compress_default(chars(data.data()), chars(block.data()), size, static_cast<int>(block.size()));
  block.resize(static_cast<std::size_t>(used));
  return block;
}

std::vector<std::byte> unpackLz4(std::span<const std::byte> block, std::int32_t length) {
  // No block grows more than 255 times: a damaged length must not take all memory.
  if (length < 0 || static_cast<std::size_t>(length) / 255 > block.size() ||
      block.size() > LZ4_MAX_INPUT_SIZE) {
    throw FormatError("the length of the data cannot be right");
  }
  std::vector<std::byte> data(static_cast<std::size_t>(length));
  std::byte none{};  // the codec wants a place even for nothing
  const int size = LZ4_decompress_safe(chars(block.data()), chars(data.empty() ? &none : data.data()),
                                       static_cast<int>(block.size()), length);
  if (size != length) throw FormatError("the data is damaged");
  return data;
}

}  // namespace quav
