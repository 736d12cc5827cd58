#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "model/json_keys.h"

namespace quav {

// What the server tells the ad network about a player: facts on spending, by name.
class AdSegmentData {
 public:
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // --- the facts that the game itself can tell
  enum class KEY { AMOUNT_SPENT, NUMBER_OF_PURCHASES, LAST_PURCHASE_DATE };
  void setValue(KEY key, const std::string& value);
  void incrementNumericValue(KEY key, std::int32_t incrementBy);  // from 0; what is no number stays
  bool containsKey(KEY key) const;
  std::optional<std::string> getValue(KEY key) const;
  void removeEntry(KEY key);

  std::map<std::string, std::string> currentData;
};

constexpr auto enumNames(AdSegmentData::KEY) {
  return std::array{"AMOUNT_SPENT", "NUMBER_OF_PURCHASES", "LAST_PURCHASE_DATE"};
}

}  // namespace quav
