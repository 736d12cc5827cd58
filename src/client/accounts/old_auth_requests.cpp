#include "client/accounts/old_auth_requests.h"

#include <span>

#include "client/accounts/old_vyk_auth.h"
#include "engine/engine.h"
#include "engine/http/web_address.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "foundation/device/client_version.h"
#include "foundation/util/utils.h"
#include "json/json_builders.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

constexpr const char* AUTH_VERSION = "2.0.0";

bool isKnown(std::int64_t error) {
  return (error >= 1 && error <= 27) || error == 500 || error == 999 || (error >= 2000 && error <= 2004);
}

}  // namespace

void OldAuthRequests::AuthResponse::addError(const std::optional<JsonObject>& from) {
  const Value code = from ? from->get("error") : Value(), message = from ? from->get("message") : Value();
  const std::int64_t number = code.isNumber() ? code.integer() : 0;
  error = isKnown(number) ? static_cast<AuthError>(number) : AuthError::UNKNOWN_ERROR;
  errorMessage = !from ? "Unknown error" : message.isText() ? message.text() : "";
}

std::string OldAuthRequests::GenerateURLWithParams(std::string url, bool includeDeviceInfo,
                                                   const OrderedMap<std::string, std::string>& parameters) {
  OrderedMap<std::string, std::string> all;
  if (includeDeviceInfo) {
    const Device& device = Engine::current().platform().device();
    all = {{"device_id", device.id},
           {"advertiser_id", device.advertisingId},
           {"auth_version", AUTH_VERSION},
           {"client_version", ClientVersion::GetClientVersionString()},
           {"device_model", device.model},
           {"device_vendor", device.vendor},
           {"os_version", device.release},
           {"platform", device.type},
           {"lang", VykLocalization::CurrentLanguage()},
           {"gpg_version", "2"}};
  }
  for (const auto& [key, value] : parameters) all[key] = value;
  char separator = '?';
  for (const auto& [key, value] : all) {
    url += separator + percentEncoded(key) + '=' + percentEncoded(value);
    separator = '&';
  }
  return url;
}

std::optional<JsonObject> OldAuthRequests::handleError(
    RequestType requestType, const HttpAnswer& answer,
    const std::function<void(const AuthResponse&)>& additionalAction) {
  AuthResponse response{.requestType = requestType, .answer = answer, .error = AuthError::AUTH_HTTP_ERROR};
  if (answer.status == 200 && !answer.body.empty()) {
    response.data = StringToJsonObject(answer.body);
    const Value ok = response.data ? response.data->get("ok") : Value();
    if (ok.kind() == Value::Kind::boolean && ok.boolean()) return response.data;
    response.addError(response.data);
  }
  if (additionalAction) additionalAction(response);
  return {};
}

std::string OldAuthRequests::GetGameCenterPassword(const std::string& bundleId,
                                                   const GameCenterSignature& signature) {
  return JsonObjectBuilder()
      .add("bid", bundleId)
      .add("salt", formEncoded(signature.salt))
      .add("sig", formEncoded(signature.signature))
      .add("ts", Utils::ToBase64(ToBigEndian(signature.timestamp)))
      .add("pkurl", formEncoded(signature.publicKeyUrl))
      .build()
      .ToString();
}

std::vector<std::byte> OldAuthRequests::ConcatSignature(std::string_view playerId, std::string_view bundleId,
                                                        std::uint64_t timestamp, std::string_view salt) {
  std::vector<std::byte> all;
  const auto add = [&all](std::span<const std::byte> bytes) {
    all.insert(all.end(), bytes.begin(), bytes.end());
  };
  add(std::as_bytes(std::span(playerId)));
  add(std::as_bytes(std::span(bundleId)));
  add(ToBigEndian(timestamp));
  add(Utils::ToBytesFromBase64(salt));
  return all;
}

std::array<std::byte, 8> OldAuthRequests::ToBigEndian(std::uint64_t value) {
  std::array<std::byte, 8> bytes;
  for (std::size_t i = bytes.size(); i-- > 0; value >>= 8) bytes[i] = static_cast<std::byte>(value);
  return bytes;
}

}  // namespace quav
