#pragma once

#include <string_view>

#include "json/json_array.h"
#include "json/json_object.h"
#include "json/json_serializer.h"

namespace quav {

// Reads a text, which must last as long, into a handle. One that cannot be read gives a handle over nothing,
// which throws when it is used; one that holds something else throws CastError.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text) : json(text) {}

  JsonObject readObject() const { return JsonObject(JsonSerializer::Decode(json)); }
  JsonArray readArray() const { return JsonArray(JsonSerializer::Decode(json)); }

 private:
  std::string_view json;
};

}  // namespace quav
