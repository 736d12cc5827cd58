#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/rules/mail/attachment.h"

namespace quav {

// A mail as the game's operators set it up: for whom, when, with which texts and attachments.
class AdminMailItem {
 public:
  AdminMailItem() = default;
  AdminMailItem(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::string id;
  std::int64_t startTime = 0;
  std::int64_t endTime = 0;
  std::string subjectId;  // of texts
  std::string messageId;
  std::vector<Attachment> attachments;
  std::string platform;
  std::int32_t minSpent = 0;  // money
  std::int32_t maxSpent = 0;

 private:
  void textIdKeys(JsonKeys& json);
};

}  // namespace quav
