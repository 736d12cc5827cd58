#pragma once

#include <map>
#include <string>

#include "model/json_keys.h"

namespace quav {

// What the server tells the ad network about a player: facts on spending, by name.
class AdSegmentData {
 public:
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::map<std::string, std::string> currentData;
};

}  // namespace quav
