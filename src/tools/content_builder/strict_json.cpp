#include "tools/content_builder/strict_json.h"

#include <nlohmann/json.hpp>

#include "engine/assets/json_text.h"

namespace quav {

Value parseStrictJson(std::span<const std::byte> text) {
  const auto* start = reinterpret_cast<const char*>(text.data());
  try {
    [[maybe_unused]] const auto checked = nlohmann::json::parse(start, start + text.size());
  } catch (const nlohmann::json::exception& error) {
    const std::string problem =
        error.what();  // "[json.exception.parse_error.101] parse error at line 3, ..."
    throw FormatError(problem.substr(problem.find("] ") + 2));
  }
  return parseJson(text);
}

}  // namespace quav
