#include "client/local/local_ad_data.h"

namespace quav {
namespace {

constexpr const char* nativeAdTime = "native_ad";
constexpr std::int64_t refreshAfter = 15 * millisPerMinute;

}  // namespace

void LocalAdData::jsonKeys(JsonKeys& json) {
  constexpr const char* timesKey = "timeStamps";
  if (json.writing()) {
    JsonArrayBuilder pairs;
    for (const auto& [name, time] : times) pairs.add(JsonArrayBuilder().add(name).add(time));
    json.writing()->add(timesKey, pairs);
  } else if (json.reading()->containsKey(timesKey)) {
    const JsonArray pairs = json.reading()->getJsonArray(timesKey);
    for (const JsonArray& pair : pairs.arrays()) {
      times[pair.getString(0).value_or("")] = pair.getJsonNumber(1).longValue();
    }
  }
}

bool LocalAdData::LoadNewNativePlacement(ServerTime now) const {
  const auto time = times.find(nativeAdTime);
  return !cachedNativeAdData || time == times.end() ||
         ServerTime(time->second).elapsedTime(now) >= refreshAfter;
}

void LocalAdData::CacheNativeAd(NativeAd ad, ServerTime now) {
  cachedNativeAdData = std::move(ad);
  stamp(now);
}
void LocalAdData::ClearNativeAd(ServerTime now) {
  cachedNativeAdData.reset();
  stamp(now);
}

void LocalAdData::stamp(ServerTime now) {
  times[nativeAdTime] = now.getLong();
  Changed();
}

}  // namespace quav
