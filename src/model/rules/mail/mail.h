#pragma once

#include <cstdint>
#include <string>

#include "base/ordered_map.h"
#include "model/rules/mail/attachment.h"

namespace quav {

// A message with things in it, which the player collects one by one.
class Mail {
 public:
  enum class Platform : std::int32_t { ALL, IOS, ANDROID };

  Mail() = default;
  Mail(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // --- attachments by key; without any, all of them count as collected
  bool hasAttachment() const { return !entities.empty(); }
  bool attachmentExist(const std::string& key) const { return entities.contains(key); }
  const Attachment& getAttachment(const std::string& key) const { return entities.at(key); }
  bool canCollectAttachment(const std::string& key) const;
  std::int32_t uncollectedAttachments(const std::string& key) const;  // 0 when there is no such one
  bool allAttachmentsCollected() const;
  void collectAttachment(const std::string& key, std::int32_t amount);

  std::string id;
  std::string senderId;  // a player, or the name of a service
  std::string senderName;
  std::string senderImage;
  std::string subject;
  std::string message;
  bool autoCollect = false;  // collected for the player, unopened
  bool collected = false;
  bool viewed = false;
  std::int64_t startTime = 0;  // milliseconds
  std::int64_t endTime = 0;
  Platform platformId = Platform::ALL;
  OrderedMap<std::string, Attachment> entities;

 private:
  void textKey(JsonKeys& json, NameView name, std::string& text);
  void attachmentKeys(JsonKeys& json);
};

}  // namespace quav
