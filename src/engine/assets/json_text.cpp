#include "engine/assets/json_text.h"

#include <nlohmann/json.hpp>

namespace quav {
namespace {

Value convert(const nlohmann::ordered_json& json) {
  if (json.is_object()) {
    Table table;
    for (const auto& [key, member] : json.items()) table[key] = convert(member);
    return table;
  }
  if (json.is_array()) {
    List list;
    for (const auto& element : json) list.push_back(convert(element));
    return list;
  }
  if (json.is_string()) return json.get<std::string>();
  if (json.is_boolean()) return json.get<bool>();
  if (json.is_number_integer()) return json.get<std::int64_t>();
  if (json.is_number()) return json.get<double>();
  return {};
}

}  // namespace

Value parseJson(std::span<const std::byte> text) {
  const auto* start = reinterpret_cast<const char*>(text.data());
  try {
    return convert(nlohmann::ordered_json::parse(start, start + text.size()));
  } catch (const nlohmann::json::exception& error) {
    throw FormatError(error.what());
  }
}

}  // namespace quav
