#pragma once

#include <cstdint>
#include <string>

#include "model/json_keys.h"

namespace quav {

// What the client believes the server to know, so that the server can tell whether they agree.
struct StateSync {
  StateSync() = default;
  explicit StateSync(const JsonObject& json) { readRecord(*this, 0, json); }
  void jsonKeys(JsonKeys& json) {
    json.keyUnless("md5", md5, "");
    json.keyUnless("version", version, "");
    json.key("session", sessionIndex);
    json.key("sequence", sequenceIndex);
  }
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::string md5;  // of the confirmed player's JSON text
  std::string version;
  std::int32_t sessionIndex = 0;
  std::int32_t sequenceIndex = 0;
};

}  // namespace quav
