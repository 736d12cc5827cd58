#include <cstdlib>

#include "base/format.h"
#include "json/json_serializer.h"

// What was written must read and be written the same again. The first time may change it: 1E+07, written for
// a float, reads as an integer.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quav;
  const std::span bytes(reinterpret_cast<const std::byte*>(data), size);
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  JsonSerializer::Decode(bytes);
  const Value value = JsonSerializer::Decode(text);
  const auto rewritten = [](const Value& value) {
    return JsonSerializer::Decode(JsonSerializer::Encode(value).value());
  };
  const Value second = rewritten(value);
  if (JsonSerializer::Encode(second) != JsonSerializer::Encode(rewritten(second))) std::abort();
  formatText(text, 12.5, value, -7);
  return 0;
}
