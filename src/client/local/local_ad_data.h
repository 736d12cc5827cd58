#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "base/event.h"
#include "client/local/native_ad.h"
#include "model/player/server_time.h"

namespace quav {

// When there were advertisements of each kind, and the one that stands in the market's newspaper.
class LocalAdData {
 public:
  void jsonKeys(JsonKeys& json);

  enum class TimestampKeys { ISLAND_LOAD_AD, NATIVE_AD };
  void modifyTime(TimestampKeys key, ServerTime time);
  std::int64_t getTime(TimestampKeys key) const;  // in milliseconds; -1 when there was none

  // --- in the newspaper
  bool LoadNewNativePlacement(ServerTime now) const;  // whether it is time for another one
  void CacheNativeAd(NativeAd ad, ServerTime now);
  void ClearNativeAd(ServerTime now);
  const std::optional<NativeAd>& nativeAd() const { return cachedNativeAdData; }
  Event<> Changed;  // the device is to keep the times

 private:
  std::map<std::string, std::int64_t> times;
  std::optional<NativeAd> cachedNativeAdData;  // gone after a restart
};

constexpr auto enumNames(LocalAdData::TimestampKeys) { return std::array{"island_load_ad", "native_ad"}; }

}  // namespace quav
