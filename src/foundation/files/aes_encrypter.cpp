#include "foundation/files/aes_encrypter.h"

#include <openssl/evp.h>

#include <array>
#include <climits>
#include <memory>

#include "base/error.h"
#include "base/text.h"
#include "foundation/files/save_container.h"

namespace quav {
namespace {

constexpr int keySize = 32, blockSize = 16, iterations = 1000;

const unsigned char* raw(const std::byte* bytes) { return reinterpret_cast<const unsigned char*>(bytes); }

AESEncrypter::Bytes run(bool encrypting, std::span<const std::byte> input, std::string_view password,
                        std::string_view salt) {
  if (input.size() > INT_MAX - blockSize) throw OverflowError("there is too much data for the cipher");
  std::vector<unsigned char> saltBytes;
  for (const char16_t unit : toUtf16(salt)) {
    saltBytes.push_back(static_cast<unsigned char>(unit));
    saltBytes.push_back(static_cast<unsigned char>(unit >> 8));
  }
  std::array<unsigned char, keySize + blockSize> derived{};  // the key, then the start vector
  bool good =
      PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()), saltBytes.data(),
                             static_cast<int>(saltBytes.size()), iterations, derived.size(), derived.data());

  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
  AESEncrypter::Bytes output(input.size() + blockSize);
  auto* const out = reinterpret_cast<unsigned char*>(output.data());
  int written = 0, last = 0;
  good = good && cipher &&
         EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, derived.data(), derived.data() + keySize,
                           encrypting) &&
         EVP_CipherUpdate(cipher.get(), out, &written, raw(input.data()), static_cast<int>(input.size())) &&
         EVP_CipherFinal_ex(cipher.get(), out + written, &last);
  if (!good) throw FormatError("the data cannot be deciphered");
  output.resize(static_cast<std::size_t>(written + last));
  return output;
}

}  // namespace

AESEncrypter::Bytes AESEncrypter::Encrypt(std::span<const std::byte> plain, std::string_view password,
                                          std::string_view salt) {
  return run(true, plain, password, salt);
}
AESEncrypter::Bytes AESEncrypter::Decrypt(std::span<const std::byte> encrypted, std::string_view password,
                                          std::string_view salt) {
  return run(false, encrypted, password, salt);
}

AESEncrypter::Bytes AESEncrypter::Lz4Encrypt(std::span<const std::byte> plain, std::string_view password,
                                             std::string_view salt) {
  return Encrypt(packLz4(plain), password, salt);
}
AESEncrypter::Bytes AESEncrypter::Lz4Decrypt(std::int32_t uncompressedLength,
                                             std::span<const std::byte> encrypted, std::string_view password,
                                             std::string_view salt) {
  return unpackLz4(Decrypt(encrypted, password, salt), uncompressedLength);
}

}  // namespace quav
