#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "base/event.h"
#include "client/local/native_ad.h"
#include "model/player/server_time.h"

namespace quav {

// The advertisement that stands in the market's newspaper, and since when.
class LocalAdData {
 public:
  void jsonKeys(JsonKeys& json);

  bool LoadNewNativePlacement(ServerTime now) const;  // whether it is time for another one
  void CacheNativeAd(NativeAd ad, ServerTime now);
  void ClearNativeAd(ServerTime now);
  const std::optional<NativeAd>& nativeAd() const { return cachedNativeAdData; }
  Event<> Changed;  // the device is to keep the times

 private:
  void stamp(ServerTime now);

  std::map<std::string, std::int64_t> times;
  std::optional<NativeAd> cachedNativeAdData;  // gone after a restart
};

}  // namespace quav
