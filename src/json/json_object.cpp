#include "json/json_object.h"

#include "json/json_array.h"
#include "json/json_serializer.h"
#include "json/typed_reads.h"

namespace quav {
namespace {

const Value& member(const Table& table, std::string_view key) {
  static const Value none{};
  const Value* found = table.find(key);
  return found ? *found : none;
}

}  // namespace

JsonObject::JsonObject(Value table) : obj(std::move(table)) {
  if (!obj.isNull()) obj.table();
}

Table& JsonObject::table() const {
  if (obj.isNull()) throw NullAccessError("a JSON object that is none was used");
  return obj.table();
}

std::optional<std::string> JsonObject::getString(std::string_view key) const {
  return readString(member(table(), key));
}
std::int32_t JsonObject::getInt(std::string_view key) const { return getJsonNumber(key).intValue(); }
bool JsonObject::getBoolean(std::string_view key) const { return readBoolean(member(table(), key)); }
JsonNumber JsonObject::getJsonNumber(std::string_view key) const { return JsonNumber(get(key)); }
JsonObject JsonObject::getJsonObject(std::string_view key) const { return JsonObject(get(key)); }
JsonArray JsonObject::getJsonArray(std::string_view key) const { return JsonArray(get(key)); }

const Value& JsonObject::peek(std::string_view key) const { return member(table(), key); }
bool JsonObject::containsKey(std::string_view key) const { return table().contains(key); }

void JsonObject::put(std::string_view key, Value value) const { table().add(key, std::move(value)); }

std::optional<std::string> JsonObject::toString() const { return JsonSerializer::Encode(obj); }

}  // namespace quav
