#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace quav {

class EntityStatic;
class UIGameEntity;

// What there is to tell about something on an island. A view's template lists what the info menu shows.
enum class Stat {
  level,
  species,
  bedsRequired,
  bedsOnIsland,
  totalIslandStorage,
  removalCost,
  removalTime,
  unlockLevel,
};
constexpr auto enumNames(Stat) {
  return std::array{"level",       "species",     "bedsRequired", "bedsOnIsland", "totalIslandStorage",
                    "removalCost", "removalTime", "unlockLevel"};
}

struct StatText {
  std::string title;  // a localization key
  std::string result;
  const EntityStatic* currency = nullptr;  // for what is paid
};
std::optional<StatText> statOf(const UIGameEntity& view, Stat stat);  // none when it has none, or not here

}  // namespace quav
