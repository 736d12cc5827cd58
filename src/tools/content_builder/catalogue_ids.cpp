#include "tools/content_builder/catalogue_ids.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <sstream>

#include "base/containers.h"

namespace quav {
namespace {

constexpr std::array<std::string_view, 8> countByThemselves{
    "xpTables", "islands", "quests", "achievements", "offers", "tokens", "timestamps", "products"};
constexpr std::array<std::string_view, 3> idKeys{"database_id", "staticId", "id"};

}  // namespace

std::vector<SourceError> CatalogueIds::add(std::string_view kind, const std::filesystem::path& file,
                                           std::span<const std::byte> text) {
  using Json = nlohmann::json;
  const std::string all(reinterpret_cast<const char*>(text.data()), text.size());
  const std::string group(contains(countByThemselves, kind) ? kind : "entities");
  std::vector<SourceError> errors;
  std::istringstream stream(all);
  std::ptrdiff_t keyAt = -1;  // while the value of an id is awaited
  const auto read = [&](int depth, Json::parse_event_t event, const Json& parsed) {
    if (depth != 2) return true;  // the list, and a definition in it
    if (event == Json::parse_event_t::key) {
      keyAt = contains(idKeys, parsed.get<std::string>()) ? std::ptrdiff_t(stream.tellg()) : -1;
    } else if (event == Json::parse_event_t::value && keyAt >= 0) {
      const int line = 1 + static_cast<int>(std::count(all.begin(), all.begin() + keyAt, '\n'));
      const auto [other, isNew] = places_.try_emplace({group, parsed.dump()}, Place{file, line});
      if (!isNew) {
        errors.emplace_back(file, line,
                            fmt::format("the id {} is taken by {}:{}", parsed.dump(),
                                        other->second.file.string(), other->second.line));
      }
      keyAt = -1;
    }
    return true;
  };
  [[maybe_unused]] const Json checked = Json::parse(stream, read);
  return errors;
}

}  // namespace quav
