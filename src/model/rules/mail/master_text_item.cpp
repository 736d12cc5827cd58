#include "model/rules/mail/master_text_item.h"

#include "base/text.h"

namespace quav {

void MasterTextItem::jsonKeys(JsonKeys& json) {
  json.key("id", id);
  json.key("type", type);
  json.key("en", english);
  json.key("de", deutsch);
  json.key("es", espanol);
  json.key("fr", francais);
  json.key("it", italiano);
}

const std::string& MasterTextItem::getText(std::string_view language) const {
  const std::string code = toUpper(language);
  return code == "DE"   ? deutsch
         : code == "ES" ? espanol
         : code == "FR" ? francais
         : code == "IT" ? italiano
                        : english;
}

MasterTextItem::Type MasterTextItem::convertCategory(std::string_view category) {
  if (category == "NEWS") return Type::NEWS;
  if (category == "ADMIN_MAIL_SUBJECT") return Type::ADMIN_MAIL_SUBJECT;
  if (category == "ADMIN_MAIL_MESSAGE") return Type::ADMIN_MAIL_MESSAGE;
  return Type::OTHER;
}

}  // namespace quav
