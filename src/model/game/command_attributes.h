#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "model/json_keys.h"

namespace quav {

// How commands are gathered before they are sent. The server sets it.
class CommandAttributes {
 public:
  CommandAttributes() = default;
  CommandAttributes(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObjectBuilder toJson() const { return recordBuilder(*this); }

  // Takes over whatever is stricter in the other one.
  void combineAttributes(const CommandAttributes& other);

  void setDebugSetting(const std::string& key, std::int32_t value) { debugSettings[key] = value; }
  std::int32_t getDebugSetting(const std::string& key) const;  // 0 when nobody has set it

  // Counts of commands, and seconds since the last batch went.
  std::int32_t targetQueue = 5;  // more than these are sent after this delay,
  std::int32_t targetDelay = 15;
  std::int32_t warnQueue = 25;  // more than these at once,
  std::int32_t warnDelay = 60;  // and any after this one
  std::int32_t maxQueue = 200;
  std::int32_t maxDelay = 3600;
  std::int32_t repeatLimit = 100;
  bool readOnly = false;
  bool altersPlayer = true;
  bool requiresInOrder = true;
  bool requireSync = false;
  bool requireServer = false;
  std::map<std::string, std::int32_t> debugSettings;
};

// --- for commands that need others than most

struct SideChannelCommandAttributes : CommandAttributes {
  SideChannelCommandAttributes() { requiresInOrder = false, requireServer = true; }
};
struct PurchaseCommandAttributes : CommandAttributes {
  PurchaseCommandAttributes() {
    altersPlayer = requiresInOrder = false;
    targetQueue = targetDelay = 0, warnQueue = 1, warnDelay = 10;
  }
};
struct MarketCommandAttributes : CommandAttributes {
  MarketCommandAttributes() { requireServer = true; }
};
struct MarketBuyAttributes : CommandAttributes {
  MarketBuyAttributes() {
    requireServer = true;
    repeatLimit = targetQueue = targetDelay = 0, warnQueue = 1, warnDelay = 10;
  }
};
struct MarketSellAttributes : CommandAttributes {
  MarketSellAttributes() { targetQueue = 1, warnQueue = 5; }
};

}  // namespace quav
