#include "tools/content_builder/catalogue_ids.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <nlohmann/json.hpp>
#include <sstream>

#include "base/containers.h"

namespace quav {
namespace {

constexpr std::array<std::string_view, 8> countByThemselves{
    "xpTables", "islands", "quests", "achievements", "offers", "tokens", "timestamps", "products"};
constexpr std::array<std::string_view, 3> idKeys{"database_id", "staticId", "id"};
constexpr std::string_view names = " by name";

}  // namespace

void CatalogueIds::add(std::string_view kind, const std::filesystem::path& file,
                       std::span<const std::byte> text) {
  using Json = nlohmann::json;
  const std::string all(reinterpret_cast<const char*>(text.data()), text.size());
  const std::string group(contains(countByThemselves, kind) ? kind : "entities");
  std::istringstream stream(all);
  std::string awaits;  // whose key has been read: an id or a name of the group
  std::ptrdiff_t keyAt = 0;
  const auto read = [&](int depth, Json::parse_event_t event, const Json& parsed) {
    if (depth != 2) return true;  // the list, and a definition in it
    if (event == Json::parse_event_t::key) {
      const auto key = parsed.get<std::string>();
      const bool isName = key == "name" && kind != "recipes";
      awaits = contains(idKeys, key) ? group : isName ? group + std::string(names) : "";
      keyAt = stream.tellg();
    } else if (event == Json::parse_event_t::value && !awaits.empty()) {
      const int line = 1 + static_cast<int>(std::count(all.begin(), all.begin() + keyAt, '\n'));
      const Key key{awaits, parsed.dump()};
      if (!places_.try_emplace(key, Place{file, line}).second) repeated_.push_back({key, {file, line}});
      awaits.clear();
    }
    return true;
  };
  [[maybe_unused]] const Json checked = Json::parse(stream, read, false);
}

std::vector<SourceError> CatalogueIds::problems() const {
  std::vector<SourceError> problems;
  for (const auto& [key, place] : repeated_) {
    const auto& [group, value] = key;
    const Place& other = places_.at(key);
    const bool isName = group.ends_with(names);
    std::string problem = fmt::format("the {} {} is taken by {}:{}", isName ? "name" : "id", value,
                                      other.file.string(), other.line);
    int free = 0;
    if (!isName && std::from_chars(value.data(), value.data() + value.size(), free).ec == std::errc()) {
      while (places_.contains({group, std::to_string(free)})) ++free;
      problem += fmt::format("; {} is free", free);
    }
    problems.emplace_back(place.file, place.line, problem);
  }
  return problems;
}

}  // namespace quav
