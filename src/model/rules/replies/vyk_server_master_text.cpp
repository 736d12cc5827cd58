#include "model/rules/replies/vyk_server_master_text.h"

#include "model/json_keys.h"

namespace quav {
namespace {

constexpr const char* timestampKey = "timestamp";

const char* keyOfNumber(std::int32_t oldKey) {
  switch (oldKey) {
    case 26:
      return "TEST_ADMIN_SUBJECT_001";
    case 38:
      return "SUBJECT_TAPJOY_REWARD";
    case 40:
      return "MESSAGE_REWARD_TEXT";
    case 41:
      return "SUBJECT_PURCHASE_RECEIPT";
    case 42:
      return "MESSAGE_PURCHASE_RECEIPT";
    case 53:
      return "ADMIN_MESSAGE_BROKEN";
    case 54:
      return "TEST_ADMIN_SUBJECT_005";
    case 58:
      return "SUBJECT_SUPERSONIC_REWARD";
    case 59:
      return "SUBJECT_ADCOLONY_REWARD";
    default:
      return nullptr;
  }
}

}  // namespace

VykServerMasterText::VykServerMasterText(int /*dataFormat*/, const JsonObject& json) {
  for (const std::string& key : json.keySet()) {
    if (key == timestampKey) {
      timestamp = json.getInt(key);
      continue;
    }
    languages[key] = fromJson<Texts>(json.get(key));
  }
}

JsonObject VykServerMasterText::toJson() const {
  JsonObjectBuilder json;
  json.add(timestampKey, timestamp);
  for (const auto& [language, texts] : languages) json.add(language, asJson(texts));
  return json.build();
}

std::vector<std::string> VykServerMasterText::getLanguages() const {
  std::vector<std::string> codes;
  for (const auto& [language, texts] : languages) codes.push_back(language);
  return codes;
}

std::optional<std::string> VykServerMasterText::getString(const std::string& key,
                                                          const std::string& language) const {
  const auto texts = languages.find(language);
  if (texts == languages.end()) return {};
  const auto text = texts->second.find(key);
  return text == texts->second.end() ? std::optional<std::string>() : text->second;
}

std::map<std::string, std::optional<std::string>> VykServerMasterText::getStringInAllLanguages(
    const std::string& key) const {
  std::map<std::string, std::optional<std::string>> found;
  for (const auto& [language, texts] : languages) found[language] = getString(key, language);
  return found;
}

std::optional<std::string> VykServerMasterText::getString(std::int32_t oldKey,
                                                          const std::string& language) const {
  const char* key = keyOfNumber(oldKey);
  return key ? getString(key, language) : "";
}

std::map<std::string, std::optional<std::string>> VykServerMasterText::getStringInAllLanguages(
    std::int32_t oldKey) const {
  const char* key = keyOfNumber(oldKey);
  return key ? getStringInAllLanguages(key) : std::map<std::string, std::optional<std::string>>();
}

}  // namespace quav
