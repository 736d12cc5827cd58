#include "model/rules/replies/server_replies.h"

#include "base/log.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/replies/vyk_server_master_text.h"

namespace quav {
namespace {

// What others read goes on as it is. It may be missing.
void objectKey(JsonKeys& json, NameView name, JsonObject& object) {
  if (json.reading()) {
    object = json.reading()->getJsonObject(name);
  } else if (!Value(object).isNull()) {
    json.writing()->add(name, object);
  }
}

// Something that reads and writes itself, or none.
template <class T, class Read>
void sharedKey(JsonKeys& json, NameView name, std::shared_ptr<T>& object, Read read) {
  if (json.writing()) {
    if (object) json.writing()->add(name, object->toJson());
  } else if (json.reading()->get(name).isTable()) {
    object = read(json.reading()->getJsonObject(name));
  } else if (!json.reading()->get(name).isNull()) {
    throw CastError(fmt::format("\"{}\" is no object", std::string_view(name)));
  }
}

template <class... Kinds>
std::shared_ptr<ResponseData> createOneOf(std::int32_t type) {
  std::shared_ptr<ResponseData> made;
  ((type == Kinds::responseCode ? void(made = std::make_shared<Kinds>()) : void()), ...);
  return made;
}

}  // namespace

void ResponseData::jsonKeys(JsonKeys& json) {
  if (json.writing()) json.writing()->add("type", responseType());
  json.keyUnless("owner", ownerHash, 0);
}

void ResponseError::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("errorId", errorId);
  json.key("errorMsg", message);
}

void ResponseRequireAuth::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("msg", message);
}

void ResponseLoginSuccessful::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("server", gameAddress);
  json.key("id", sessionId);
  json.key("index", sessionIndex);
  json.key("prev_session", prevSessionIndex);
  json.key("prev_sequence", prevSequenceIndex);
  json.key("date_created", dateCreated);
  objectKey(json, "sync_data", playerSync);
}

void ResponsePlayerState::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  objectKey(json, "state", stateData);
}

void ResponseCommandsAccepted::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  sharedKey(json, "commands", commands,
            [](const JsonObject& queue) { return std::make_shared<ServerCommandQueue>(queue); });
  json.keyUnless("index", index, 0);
}

void ResponseCommandsRejected::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("msg", message);
}

void ResponseMailData::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  objectKey(json, "maildata", mailbox);
}

void ResponseClock::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("clock", time);
}

void ResponseMailNew::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("mailnew", amountNew);
}

// An empty text stands for no mailbox.
void ResponseTapjoyRewards::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  if (json.writing()) {
    json.writing()->add("mail", mailbox ? Value(mailbox->toJson()) : Value(""));
  } else if (const Value mail = json.reading()->get("mail"); mail.isTable()) {
    mailbox = std::make_shared<Mailbox>(1, JsonObject(mail));
  }
}

void ResponseDLCSync::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("address", dlcAddress);
  json.key("version", versionId);
  json.key("minVersion", minVersion);
}

void ResponseCouponData::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  sharedKey(json, "coupon_list", couponList,
            [](const JsonObject& list) { return std::make_shared<CouponList>(0, list); });
}

void ResponseMTFData::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  sharedKey(json, "server_text", mtf,
            [](const JsonObject& texts) { return std::make_shared<VykServerMasterText>(0, texts); });
}

void ResponseScheduleData::jsonKeys(JsonKeys& json) {
  ResponseData::jsonKeys(json);
  json.key("last_updated_timestamp", lastUpdated);
  objectKey(json, "schedule_instances", scheduleInstances);
  json.key("next_schedule_refresh", nextScheduledRefresh);
}

// --- whole answers

std::shared_ptr<ResponseData> createResponse(const JsonObject& json) {
  auto made =
      createOneOf<ResponseError, ResponseRequireAuth, ResponseLoginSuccessful, ResponseAccountDeleted,
                  ResponsePlayerState, ResponseCommandsAccepted, ResponseCommandsRejected, ResponseMailData,
                  ResponseClock, ResponseMailNew, ResponseTapjoyRewards, ResponseDLCSync, ResponseCouponData,
                  ResponseMTFData, ResponseScheduleData>(json.getInt("type"));
  if (made) made->fromJson(json);
  return made;
}

ResponseList readResponses(const JsonArray& array) {
  ResponseList responses;
  for (const Value& one : array.elements()) {
    try {
      if (auto response = createResponse(JsonObject(one))) responses.push_back(std::move(response));
    } catch (const Error&) {
      Log::currentException("reading an answer of the server");
    }
  }
  return responses;
}

JsonArray writeResponses(const ResponseList& responses) {
  JsonArrayBuilder array;
  for (const auto& response : responses) array.add(response->toJson());
  return array.build();
}

}  // namespace quav
