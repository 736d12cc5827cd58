#include "model/rules/mail/mail.h"

#include <algorithm>

#include "model/rules/mail/master_text_item.h"
#include "model/rules/versions.h"

namespace quav {

void Attachment::jsonKeys(JsonKeys& json) {
  json.key("dbId", dbId);
  json.key("amount", amount);
  json.key("num_collected", numCollected);
  json.key("level", level);
  json.key("island", islandId);
  json.key("rewardId", rewardId);
  json.key("slot", slots, 0);
  json.keyUnless("flags", flags, 0);
  json.keyUnless("credit", creditValue, 0);
}

void Mail::jsonKeys(JsonKeys& json) {
  json.key("key", id);
  json.key("sender_id", senderId);
  json.key("sender_name", senderName);
  json.keyUnless("sender_image", senderImage, "");
  textKey(json, "message", message);
  textKey(json, "title", subject);
  json.key("auto_collect", autoCollect);
  json.key("collected", collected);
  json.key("start_time", startTime);
  json.key("end_time", endTime);
  json.key("viewed", viewed);
  json.key("platform", platformId);
  attachmentKeys(json);
}

// Older clients have texts in all languages, of which the English one is kept.
void Mail::textKey(JsonKeys& json, NameView name, std::string& text) {
  if (json.reading()) {
    const Value stored = json.reading()->get(name);
    if (stored.isTable()) {
      text = MasterTextItem(JsonObject(stored)).english;
    } else {
      json.key(name, text);
    }
  } else if (getClientVersion() >= clientSince::plainMail) {
    json.key(name, text);
  } else {
    json.writing()->add(name, MasterTextItem(MasterTextItem::Type::OTHER, text).toJson());
  }
}

void Mail::attachmentKeys(JsonKeys& json) {
  if (json.writing()) {
    JsonArrayBuilder array;
    for (const auto& [key, attachment] : entities) array.add(recordBuilder(attachment).add("id", key));
    json.writing()->add("entities", array);
    return;
  }
  const JsonArray array = json.reading()->getJsonArray("entities");
  entities = {};
  for (const JsonObject& attachment : array.objects()) {
    readRecord(entities.add(attachment.getString("id").value_or(""), {}), json.dataFormat(), attachment);
  }
}

bool Mail::canCollectAttachment(const std::string& key) const {
  const Attachment* attachment = entities.find(key);
  return attachment && !attachment->allCollected();
}

std::int32_t Mail::uncollectedAttachments(const std::string& key) const {
  const Attachment* attachment = entities.find(key);
  return attachment ? attachment->uncollected() : 0;
}

bool Mail::allAttachmentsCollected() const {
  return std::ranges::all_of(entities, [](const auto& entry) { return entry.second.allCollected(); });
}

void Mail::collectAttachment(const std::string& key, std::int32_t amount) {
  if (Attachment* attachment = entities.find(key)) {
    viewed = true;
    if (!attachment->allCollected()) attachment->collect(amount);
  }
  if (allAttachmentsCollected()) collected = true;
}

}  // namespace quav
