#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "model/json_keys.h"

namespace quav {

// A text from the server in five languages.
class MasterTextItem {
 public:
  enum class Type : std::int32_t { OTHER, NEWS, ADMIN_MAIL_SUBJECT, ADMIN_MAIL_MESSAGE };

  MasterTextItem() = default;
  explicit MasterTextItem(const JsonObject& json) { readRecord(*this, 0, json); }
  // The same text for everybody.
  MasterTextItem(Type type, const std::string& text)
      : type(type), english(text), deutsch(text), espanol(text), francais(text), italiano(text) {}
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // By language code, in either case. Whoever speaks another language reads English.
  const std::string& getText(std::string_view language) const;
  static Type convertCategory(std::string_view category);

  std::int32_t id = 0;
  Type type = Type::OTHER;
  std::string english, deutsch, espanol, francais, italiano;
};

}  // namespace quav
