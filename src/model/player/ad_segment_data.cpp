#include "model/player/ad_segment_data.h"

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

}  // namespace quav
