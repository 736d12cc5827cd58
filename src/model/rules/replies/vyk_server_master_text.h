#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "json/json_builders.h"

namespace quav {

// Texts that the server adds at run time, by language and key.
class VykServerMasterText {
 public:
  using Texts = std::map<std::string, std::string>;

  VykServerMasterText() = default;
  VykServerMasterText(int dataFormat, const JsonObject& json);
  JsonObject toJson() const;

  std::vector<std::string> getLanguages() const;
  // None without such a text.
  std::optional<std::string> getString(const std::string& key, const std::string& language) const;
  std::map<std::string, std::optional<std::string>> getStringInAllLanguages(const std::string& key) const;
  // The same for texts that once had numbers; empty for a number that never had one.
  std::optional<std::string> getString(std::int32_t oldKey, const std::string& language) const;
  std::map<std::string, std::optional<std::string>> getStringInAllLanguages(std::int32_t oldKey) const;

  std::int32_t timestamp = 0;  // of their last change, by which the server knows what this client has
  std::map<std::string, Texts> languages;
};

}  // namespace quav
