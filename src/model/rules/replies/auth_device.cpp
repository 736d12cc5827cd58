#include "model/rules/replies/auth_device.h"

namespace quav {

void AuthDevice::jsonKeys(JsonKeys& json) {
  json.keyUnless("vyk_device_id", vykDeviceId, "");
  json.keyUnless("platform", platform, "");
  json.keyUnless("device_identifiers", deviceIdentifiers, {});
}

}  // namespace quav
