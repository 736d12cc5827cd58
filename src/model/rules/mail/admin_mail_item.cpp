#include "model/rules/mail/admin_mail_item.h"

namespace quav {

void AdminMailItem::jsonKeys(JsonKeys& json) {
  json.keyUnless("id", id, "");
  json.key("start_time", startTime);
  json.key("end_time", endTime);
  textIdKeys(json);
  json.key("platform", platform);
  json.key("min_spent", minSpent);
  json.key("max_spent", maxSpent);
  if (json.writing() || json.reading()->containsKey("attachments")) {
    json.key("attachments", attachments);
  } else if (json.reading()->containsKey("item")) {  // the short form of a single one
    Attachment& only = attachments.emplace_back();
    only.dbId = json.reading()->getInt("item");
    only.amount = json.reading()->containsKey("amount") ? json.reading()->getInt("amount") : 1;
    only.level = 1;
  }
}

// Ids that are no texts are both forgotten.
void AdminMailItem::textIdKeys(JsonKeys& json) {
  try {
    json.key("subject_id", subjectId);
    json.key("message_id", messageId);
  } catch (const CastError&) {
    subjectId.clear();
    messageId.clear();
  }
}

}  // namespace quav
