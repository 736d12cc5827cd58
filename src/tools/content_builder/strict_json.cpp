#include "tools/content_builder/strict_json.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "engine/assets/json_text.h"

namespace quav {

Value parseStrictJson(std::span<const std::byte> text) {
  using Json = nlohmann::json;
  const std::string all(reinterpret_cast<const char*>(text.data()), text.size());
  std::istringstream stream(all);
  std::vector<std::set<std::string>> open;  // the keys of each table around the place where the reader is
  const auto look = [&](int, Json::parse_event_t event, const Json& parsed) {
    if (event == Json::parse_event_t::object_start) open.emplace_back();
    if (event == Json::parse_event_t::object_end) open.pop_back();
    if (event == Json::parse_event_t::key && !open.back().insert(parsed.get<std::string>()).second) {
      const auto line = 1 + std::count(all.begin(), all.begin() + std::ptrdiff_t(stream.tellg()), '\n');
      throw FormatError(fmt::format("{} is there twice, again in line {}", parsed.dump(), line));
    }
    return true;
  };
  try {
    [[maybe_unused]] const Json checked = Json::parse(stream, look);
  } catch (const Json::exception& error) {
    const std::string problem = error.what();  // "[json.exception.parse_error.101] parse error at ..."
    throw FormatError(problem.substr(problem.find("] ") + 2));
  }
  return parseJson(text);
}

}  // namespace quav
