#include "model/rules/mail/mailbox.h"

#include <algorithm>

#include "base/containers.h"
#include "model/rules/mail/gifts.h"

namespace quav {

Mailbox::Mailbox(int dataFormat, const JsonObject& json) {
  if (Value(json).isNull()) return;
  for (Mail& mail : fromJson<std::vector<Mail>>(json.get("mail"), dataFormat)) {
    const std::string id = mail.id;
    addNew(mails, "mails", id, std::move(mail));
  }
  if (json.containsKey("last_timestamp")) lastCheckedAutoCollect = ServerTime("last_timestamp", json);
}

JsonObject Mailbox::toJson() const {
  JsonArrayBuilder array;
  for (const auto& [id, mail] : mails) array.add(mail.toJson());
  JsonObjectBuilder json;
  json.add("mail", array);
  return lastCheckedAutoCollect.SaveToJson("last_timestamp", json).build();
}

Mail& Mailbox::operator[](const std::string& id) {
  const auto found = mails.find(id);
  if (found == mails.end()) throw NotFoundError("there is no mail " + id);
  return found->second;
}

void Mailbox::addMail(Mail mail) {
  std::string id = mail.id;
  mails.insert_or_assign(std::move(id), std::move(mail));
}

std::int32_t Mailbox::getNewMailCount() const {
  return static_cast<std::int32_t>(
      std::ranges::count_if(mails, [](const auto& entry) { return !entry.second.viewed; }));
}

bool Mailbox::hasUncollectedMail() const {
  return std::ranges::any_of(mails, [](const auto& entry) { return hasGifts(entry.second); });
}

}  // namespace quav
