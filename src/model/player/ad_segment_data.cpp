#include "model/player/ad_segment_data.h"

#include "base/enum_names.h"
#include "base/log.h"
#include "base/numbers.h"

namespace quav {

void AdSegmentData::jsonKeys(JsonKeys& json) {
  constexpr const char* segmentDataKey = "segment_data";
  if (json.writing()) {
    JsonArrayBuilder pairs;
    for (const auto& [name, value] : currentData) pairs.add(JsonArrayBuilder().add(name).add(value));
    json.writing()->add(segmentDataKey, pairs);
  } else if (json.reading()->containsKey(segmentDataKey)) {
    const JsonArray pairs = json.reading()->getJsonArray(segmentDataKey);
    for (const JsonArray& pair : pairs.arrays()) {
      currentData[pair.getString(0).value_or("")] = pair.getString(1).value_or("");
    }
  }
}

void AdSegmentData::setValue(KEY key, const std::string& value) { currentData[nameOf(key)] = value; }
bool AdSegmentData::containsKey(KEY key) const { return currentData.contains(nameOf(key)); }
void AdSegmentData::removeEntry(KEY key) { currentData.erase(nameOf(key)); }

std::optional<std::string> AdSegmentData::getValue(KEY key) const {
  const auto found = currentData.find(nameOf(key));
  return found == currentData.end() ? std::nullopt : std::optional(found->second);
}

void AdSegmentData::incrementNumericValue(KEY key, std::int32_t incrementBy) {
  const auto value = readNumber<std::int32_t>(getValue(key).value_or("0"), NumberStyle::integer);
  if (!value) return Log::error("tried to increment a value that is not a number");
  setValue(key, std::to_string(wrappingAdd(*value, incrementBy)));
}

}  // namespace quav
