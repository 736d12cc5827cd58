#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>

#include "base/value.h"
#include "json/json_number.h"

namespace quav {

class JsonArray;

// A handle on a table of plain data. Copies, parents and builders share the table: a change through one is
// seen through all. A handle may be over nothing, which getJsonObject gives for a missing member; every use
// of it throws NullAccessError.
class JsonObject {
 public:
  JsonObject() = default;
  // A table or null; anything else throws CastError.
  explicit JsonObject(Value table);
  operator Value() const& { return obj; }
  operator Value() && { return std::move(obj); }

  // Members that are missing or null read as none, 0 or a handle over nothing, but getBoolean throws
  // NullAccessError. A member of another kind throws CastError. Numbers convert as JsonNumber says.
  std::optional<std::string> getString(NameView key) const;
  std::int32_t getInt(NameView key) const;
  bool getBoolean(NameView key) const;
  JsonNumber getJsonNumber(NameView key) const;
  JsonObject getJsonObject(NameView key) const;
  JsonArray getJsonArray(NameView key) const;

  // The value as it is, null when there is none.
  Value get(NameView key) const { return peek(key); }
  const Value& peek(NameView key) const;  // not copied: good until the object changes
  // None when there is no such member; see Table::find.
  const Value* find(NameView key, std::size_t& next) const { return table().find(key, next); }
  std::size_t size() const { return table().size(); }
  // Also true for a member that is null.
  bool containsKey(NameView key) const;
  // A live view of the members' names, in the order in which they were added.
  auto keySet() const& { return std::views::keys(std::as_const(table())); }
  void keySet() && = delete;  // its table may end with it: name the object first

  // Adds a member: a number, a text, a boolean, another object or array. Throws ArgumentError, and changes
  // nothing, when the key is there already.
  void put(NameView key, Value value) const;

  // As JSON text; none when it is nested too deeply.
  std::optional<std::string> toString() const;
  std::string ToString() const { return toString().value_or(""); }

 private:
  Table& table() const;

  Value obj;
};

}  // namespace quav

// An object in a log message shows as its JSON text.
template <>
struct fmt::formatter<quav::JsonObject> : fmt::formatter<std::string> {
  auto format(const quav::JsonObject& object, format_context& context) const {
    return formatter<std::string>::format(object.ToString(), context);
  }
};
