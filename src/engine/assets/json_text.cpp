#include "engine/assets/json_text.h"

#include "base/text.h"
#include "json/json_serializer.h"

namespace quav {

Value parseJson(std::span<const std::byte> text) {
  bool success = false;
  Value value = JsonSerializer::Decode(decodeUtf8(text), success);
  if (!success) throw FormatError("the file is no JSON text");
  return value;
}

std::string writeJson(const Value& value) {
  if (auto text = JsonSerializer::Encode(value)) return std::move(*text);
  throw FormatError("the data is nested too deeply");
}

}  // namespace quav
