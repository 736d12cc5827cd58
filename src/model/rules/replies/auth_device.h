#pragma once

#include <map>
#include <optional>
#include <string>

#include "model/json_keys.h"

namespace quav {

// The device from which a player signs in.
class AuthDevice {
 public:
  AuthDevice() = default;
  AuthDevice(std::string deviceID, std::string platform, std::map<std::string, std::string> identifiers)
      : vykDeviceId(std::move(deviceID)),
        platform(std::move(platform)),
        deviceIdentifiers(std::move(identifiers)) {}
  explicit AuthDevice(const JsonObject& json) { readRecord(*this, 0, json); }
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  void jsonKeys(JsonKeys& json);

  std::string vykDeviceId;
  std::string platform;
  std::optional<std::map<std::string, std::string>> deviceIdentifiers;  // such as its advertising id, by name
};

}  // namespace quav
