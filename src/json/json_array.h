#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "base/value.h"
#include "json/json_number.h"

namespace quav {

class JsonObject;

// A handle on a list of plain data, shared and possibly over nothing like that of JsonObject.
class JsonArray {
 public:
  JsonArray() = default;
  // A list or null; anything else throws CastError.
  explicit JsonArray(Value list);
  operator Value() const& { return obj; }
  operator Value() && { return std::move(obj); }

  std::int32_t size() const;
  const List& elements() const { return list(); }
  std::vector<JsonObject> objects() const;  // the elements as such, for a loop
  std::vector<JsonArray> arrays() const;

  // As the reads of JsonObject; an index outside the elements throws RangeError.
  std::optional<std::string> getString(std::int32_t index) const;
  std::int32_t getInt(std::int32_t index) const;
  bool getBoolean(std::int32_t index) const;
  JsonNumber getJsonNumber(std::int32_t index) const;
  JsonObject getJsonObject(std::int32_t index) const;
  JsonArray getJsonArray(std::int32_t index) const;

  void add(Value value) const;
  void remove(std::int32_t index) const;
  // Ascending: numbers by value, texts as the player's language sorts them. Throws ArgumentError, and changes
  // nothing, when the elements are of kinds that have no common order. `column` plays no part.
  void sort(std::string_view column = {}) const;

  // As JSON text; none when it is nested too deeply.
  std::optional<std::string> toString() const;

 private:
  List& list() const;
  Value& at(std::int32_t index) const;

  Value obj;
};

}  // namespace quav
