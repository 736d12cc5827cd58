#include "tools/content_builder/catalogue_check.h"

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

using Json = nlohmann::json;

// Whether a goal, or one that is part of it, counts only different ones.
bool countsUnique(const Json& goal) {
  const auto parts = goal.find("goals");
  return goal.contains("unique") || (parts != goal.end() && std::ranges::any_of(*parts, [](const Json& part) {
                                       return countsUnique(part);
                                     }));
}

// Saves keep which ones have been counted only for quests that say so.
bool forgetsProgress(const Json& quest) {
  constexpr int unique = 1;
  const auto goals = quest.find("goals");
  return goals != quest.end() && countsUnique(*goals) && quest.value("generic_data_type", Json()) != unique;
}

}  // namespace

void CatalogueCheck::add(std::string_view kind, const std::filesystem::path& file,
                         std::span<const std::byte> text) {
  const std::string all(reinterpret_cast<const char*>(text.data()), text.size());
  if (!all.starts_with('[')) return;  // a single record, not a list of definitions
  const std::string group(contains(countByThemselves, kind) ? kind : "entities");
  std::istringstream stream(all);
  std::string key;  // that was read last
  std::ptrdiff_t keyAt = 0;
  const auto line = [&] { return 1 + static_cast<int>(std::count(all.begin(), all.begin() + keyAt, '\n')); };
  const auto read = [&](int depth, Json::parse_event_t event, const Json& parsed) {
    if (depth == 1 && event == Json::parse_event_t::object_end && forgetsProgress(parsed)) {
      others_.emplace_back(file, line(), R"(a goal with "unique" needs "generic_data_type": 1 in its quest)");
    }
    if (depth != 2) return true;  // the list, and a definition in it
    if (event == Json::parse_event_t::key) {
      key = parsed.get<std::string>();
      keyAt = stream.tellg();
      return true;
    }
    const bool isValue = event == Json::parse_event_t::value;
    if (!isValue && event != Json::parse_event_t::array_start && event != Json::parse_event_t::object_start)
      return true;
    const std::string type = isValue                                     ? parsed.type_name()
                             : event == Json::parse_event_t::array_start ? "list"
                                                                         : "table";
    Use& use = types_[{std::string(kind), key}][type];
    if (use.count++ == 0) use.first = {file, line()};
    const bool isName = key == "name" && kind != "recipes";
    if (!isValue || !(isName || contains(idKeys, key))) return true;
    const Key wanted{isName ? group + std::string(names) : group, parsed.dump()};
    const Place place{file, line()};
    if (!places_.try_emplace(wanted, place).second) repeated_.push_back({wanted, place});
    return true;
  };
  [[maybe_unused]] const Json checked = Json::parse(stream, read, false);
}

std::vector<SourceError> CatalogueCheck::problems() const {
  std::vector<SourceError> problems = others_;
  for (const auto& [key, types] : types_) {
    const auto usual =
        std::ranges::max_element(types, {}, [](const auto& type) { return type.second.count; });
    for (const auto& [type, use] : types) {
      if (type == usual->first) continue;
      problems.emplace_back(
          use.first.file, use.first.line,
          fmt::format("\"{}\" is a {}, but a {} elsewhere", key.second, type, usual->first));
    }
  }
  for (const auto& [key, place] : repeated_) {
    const auto& [group, value] = key;
    const Place& other = places_.at(key);
    const bool isName = group.ends_with(names);
    std::string problem = fmt::format("the {} {} is also that of {}:{}", isName ? "name" : "id", value,
                                      other.file.string(), other.line);
    int free = 0;
    if (!isName && std::from_chars(value.data(), value.data() + value.size(), free).ec == std::errc()) {
      while (places_.contains({group, std::to_string(free)})) ++free;
      problem += fmt::format("; the newer one can have {}", free);
    }
    problems.emplace_back(place.file, place.line, problem);
  }
  return problems;
}

}  // namespace quav
