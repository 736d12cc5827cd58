#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "json/json_builders.h"
#include "model/json_keys.h"

namespace quav {

class CouponList;
class Mailbox;
class ServerCommandQueue;
class VykServerMasterText;

// One answer of the server. An answer to a request is a list of them; the client writes some itself when it
// plays without a server.
struct ResponseData {
  virtual ~ResponseData() = default;
  virtual std::int32_t responseType() const = 0;
  virtual void jsonKeys(JsonKeys& json);
  void fromJson(const JsonObject& json) { readRecord(*this, 0, json); }
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::int32_t ownerHash = 0;  // for the server
};

// The kinds of answers, each with its number.
template <std::int32_t code>
struct ResponseOf : ResponseData {
  static constexpr std::int32_t responseCode = code;
  std::int32_t responseType() const override { return code; }
};

struct ResponseError : ResponseOf<2> {
  void jsonKeys(JsonKeys& json) override;
  std::int32_t errorId = 0;
  std::string message;
};

struct ResponseRequireAuth : ResponseOf<10> {
  void jsonKeys(JsonKeys& json) override;
  std::string message;
};

struct ResponseLoginSuccessful : ResponseOf<16> {
  void jsonKeys(JsonKeys& json) override;
  std::string gameAddress;
  std::string sessionId;
  std::int32_t sessionIndex = 0;
  std::int32_t prevSessionIndex = 0;
  std::int32_t prevSequenceIndex = 0;
  std::int64_t dateCreated = 0;  // in milliseconds
  JsonObject playerSync;         // a player's state, or nothing
};

struct ResponseAccountDeleted : ResponseOf<17> {};

struct ResponsePlayerState : ResponseOf<100> {
  void jsonKeys(JsonKeys& json) override;
  JsonObject stateData;
};

struct ResponseCommandsAccepted : ResponseOf<101> {
  void jsonKeys(JsonKeys& json) override;
  std::shared_ptr<ServerCommandQueue> commands;  // what the server adds, if anything
  std::int32_t index = 0;                        // the sequence index of the batch
};

struct ResponseCommandsRejected : ResponseOf<102> {
  void jsonKeys(JsonKeys& json) override;
  std::string message;
};

struct ResponseMailData : ResponseOf<103> {
  void jsonKeys(JsonKeys& json) override;
  JsonObject mailbox;
};

struct ResponseClock : ResponseOf<104> {
  void jsonKeys(JsonKeys& json) override;
  std::int64_t time = 0;  // the server's, in milliseconds
};

struct ResponseMailNew : ResponseOf<105> {
  void jsonKeys(JsonKeys& json) override;
  std::int32_t amountNew = 0;
};

struct ResponseTapjoyRewards : ResponseOf<106> {
  void jsonKeys(JsonKeys& json) override;
  std::shared_ptr<Mailbox> mailbox;  // or none
};

struct ResponseDLCSync : ResponseOf<1002> {
  void jsonKeys(JsonKeys& json) override;
  std::string dlcAddress;  // where content comes from
  std::int32_t versionId = 0;
  std::int32_t minVersion = 0;
};

struct ResponseCouponData : ResponseOf<1003> {
  void jsonKeys(JsonKeys& json) override;
  std::shared_ptr<CouponList> couponList;
};

struct ResponseMTFData : ResponseOf<1004> {
  void jsonKeys(JsonKeys& json) override;
  std::shared_ptr<VykServerMasterText> mtf;
};

struct ResponseScheduleData : ResponseOf<1005> {
  void jsonKeys(JsonKeys& json) override;
  std::int64_t lastUpdated = 0;
  std::int64_t nextScheduledRefresh = 0;
  JsonObject scheduleInstances;
};

using ResponseList = std::vector<std::shared_ptr<ResponseData>>;

// None for a kind that nobody reads. Throws when it cannot be read.
std::shared_ptr<ResponseData> createResponse(const JsonObject& json);
// All that can be read; the rest is logged and left out, so that it hides nothing behind it.
ResponseList readResponses(const JsonArray& array);
JsonArray writeResponses(const ResponseList& responses);

}  // namespace quav
