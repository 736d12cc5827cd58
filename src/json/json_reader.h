#pragma once

#include <string>

#include "json/json_array.h"
#include "json/json_object.h"
#include "json/json_serializer.h"

namespace quav {

// Reads a text into a handle. One that cannot be read gives a handle over nothing, which throws when it is
// used; one that holds something else throws CastError.
class JsonReader {
 public:
  explicit JsonReader(std::string text) : json(std::move(text)) {}

  JsonObject readObject() const { return JsonObject(JsonSerializer::Decode(json)); }
  JsonArray readArray() const { return JsonArray(JsonSerializer::Decode(json)); }

 private:
  std::string json;
};

}  // namespace quav
