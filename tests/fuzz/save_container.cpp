#include <cstdlib>

#include "base/error.h"
#include "foundation/files/save_container.h"
#include "foundation/util/utils.h"

// Bad files may only be refused, and whatever was read packs into a file that reads the same.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  const std::span bytes(reinterpret_cast<const std::byte*>(data), size);
  try {
    const auto content = unpackSave({bytes.begin(), bytes.end()}, "player");
    if (unpackSave(packSave(content), "player") != content) std::abort();
  } catch (const FormatError&) {
  }
  try {
    const auto decoded = Utils::ToBytesFromBase64({reinterpret_cast<const char*>(data), size});
    if (Utils::ToBytesFromBase64(Utils::ToBase64(decoded)) != decoded) std::abort();
  } catch (const FormatError&) {
  }
  return 0;
}
