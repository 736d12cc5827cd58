#include <cstdlib>

#include "base/error.h"
#include "foundation/files/save_container.h"

// Bad files may only be refused, and whatever was read packs into a file that reads the same.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  const std::span bytes(reinterpret_cast<const std::byte*>(data), size);
  try {
    const auto content = unpackSave({bytes.begin(), bytes.end()}, "player", "tidepool");
    if (unpackSave(packSave(content), "player", "tidepool") != content) std::abort();
  } catch (const FormatError&) {
  }
  return 0;
}
