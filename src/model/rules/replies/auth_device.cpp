#include "model/rules/replies/auth_device.h"

namespace quav {

void AuthDevice::jsonKeys(JsonKeys& json) {
  json.keyUnless("vyk_device_id", vykDeviceId, "");
  json.keyUnless("platform", platform, "");
  constexpr const char* identifiersKey = "device_identifiers";
  if (json.reading()) {
    deviceIdentifiers.reset();
    if (!json.reading()->containsKey(identifiersKey)) return;
    const JsonObject identifiers = json.reading()->getJsonObject(identifiersKey);
    deviceIdentifiers.emplace();
    for (const std::string& name : identifiers.keySet()) {
      deviceIdentifiers->emplace(name, identifiers.getString(name).value_or(""));
    }
  } else if (deviceIdentifiers) {
    JsonObjectBuilder identifiers;
    for (const auto& [name, value] : *deviceIdentifiers) identifiers.add(name, value);
    json.writing()->add(identifiersKey, identifiers);
  }
}

}  // namespace quav
