#pragma once

#include <cstdint>
#include <string>

#include "model/json_keys.h"

namespace quav {

// How a timed feature comes back. The server works out when, and sends each time as an instance.
struct Schedule {
  void jsonKeys(JsonKeys& json) {
    json.key("id", id);
    json.key("repeatPerioddays", repeatPeriodDays);
    json.key("repeatPeriodHours", repeatPeriodHours);
    json.key("repeatPeriodMinutes", repeatPeriodMinutes);
    json.key("maxRepeats", maxRepeats);
    json.key("durationPeriodDays", durationPeriodDays);
    json.key("durationPeriodHours", durationPeriodHours);
    json.key("durationPeriodMinutes", durationPeriodMinutes);
    json.key("note", note);
    json.key("lastUpdated", lastUpdated);
  }

  std::string id;
  std::int32_t repeatPeriodDays = 0;
  std::int32_t repeatPeriodHours = 0;
  std::int32_t repeatPeriodMinutes = 0;
  std::int32_t maxRepeats = 0;
  std::int32_t durationPeriodDays = 0;
  std::int32_t durationPeriodHours = 0;
  std::int32_t durationPeriodMinutes = 0;
  std::string note;
  std::int64_t lastUpdated = 0;
};

}  // namespace quav
