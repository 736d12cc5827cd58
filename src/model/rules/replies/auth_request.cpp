#include "model/rules/replies/auth_request.h"

namespace quav {

void AuthRequest::jsonKeys(JsonKeys& json) {
  const auto keyAboveZero = [&](NameView name, auto& field) {
    if (json.reading() ? json.reading()->containsKey(name) : field > 0) json.key(name, field);
  };
  json.key("request", requestId);
  json.keyUnless("user", userId, "");
  if (json.reading() ? json.reading()->containsKey("device") : device.has_value()) json.key("device", device);
  json.key("client_version", clientVersion, 0);
  json.key("static_data_version", staticDataVersion, 0);
  keyAboveZero("previous_client_version", previousClientVersion);
  keyAboveZero("previous_static_data_version", previousStaticDataVersion);
  json.key("previous_client_hash", previousClientHash, "");
  keyAboveZero("coupon_version", couponVersionId);
  keyAboveZero("mtf_timestamp", mtfTimestamp);
  json.key("kick", kick, -1);
  json.key("language", language, "en");
  json.keyUnless("previous_session", previousSession, -1);
  json.keyUnless("previous_sequence", previousSequence, -1);
  json.keyUnless("attempted_queues", previousSessionAttemptedQueues, 0);
  keyAboveZero("last_updated_schedules_timestamp", lastScheduleUpdatedTimestamp);
  keyAboveZero("refresh_schedules_timestamp", scheduleRefreshTimestamp);
  json.key("client_hash", clientHash, "");
}

}  // namespace quav
