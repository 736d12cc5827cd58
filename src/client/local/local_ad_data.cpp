#include "client/local/local_ad_data.h"

#include "base/enum_names.h"

namespace quav {
namespace {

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

void LocalAdData::modifyTime(TimestampKeys key, ServerTime time) {
  times[nameOf(key)] = time.getLong();
  Changed();
}
std::int64_t LocalAdData::getTime(TimestampKeys key) const {
  const auto time = times.find(nameOf(key));
  return time == times.end() ? -1 : time->second;
}

bool LocalAdData::LoadNewNativePlacement(ServerTime now) const {
  const std::int64_t time = getTime(TimestampKeys::NATIVE_AD);
  return !cachedNativeAdData || time == -1 || ServerTime(time).elapsedTime(now) >= refreshAfter;
}

void LocalAdData::CacheNativeAd(NativeAd ad, ServerTime now) {
  cachedNativeAdData = std::move(ad);
  modifyTime(TimestampKeys::NATIVE_AD, now);
}
void LocalAdData::ClearNativeAd(ServerTime now) {
  cachedNativeAdData.reset();
  modifyTime(TimestampKeys::NATIVE_AD, now);
}

}  // namespace quav
