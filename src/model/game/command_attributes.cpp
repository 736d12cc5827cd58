#include "model/game/command_attributes.h"

#include <algorithm>

namespace quav {

void CommandAttributes::jsonKeys(JsonKeys& json) {
  json.key("targetQueue", targetQueue);
  json.key("targetDelay", targetDelay);
  json.key("warnQueue", warnQueue);
  json.key("warnDelay", warnDelay);
  json.key("maxQueue", maxQueue);
  json.key("maxDelay", maxDelay);
  json.key("repeatLimit", repeatLimit);
  json.key("readOnly", readOnly);
  json.key("altersPlayer", altersPlayer);
  json.key("requiresInOrder", requiresInOrder);
  json.key("requireSync", requireSync);
  json.key("requireServer", requireServer);
  json.keyUnlessEmpty("debugSettings", debugSettings);
}

void CommandAttributes::combineAttributes(const CommandAttributes& other) {
  targetQueue = std::min(targetQueue, other.targetQueue);
  targetDelay = std::min(targetDelay, other.targetDelay);
  warnQueue = std::min(warnQueue, other.warnQueue);
  warnDelay = std::min(warnDelay, other.warnDelay);
  maxQueue = std::min(maxQueue, other.maxQueue);
  maxDelay = std::min(maxDelay, other.maxDelay);
  readOnly = readOnly && other.readOnly;
  altersPlayer = altersPlayer || other.altersPlayer;
  requireSync = requireSync || other.requireSync;
  requireServer = requireServer || other.requireServer;
  debugSettings = other.debugSettings;
}

std::int32_t CommandAttributes::getDebugSetting(const std::string& key) const {
  const auto found = debugSettings.find(key);
  return found == debugSettings.end() ? 0 : found->second;
}

}  // namespace quav
