#include "json/json_object.h"

#include "json/json_array.h"
#include "json/json_serializer.h"
#include "json/typed_reads.h"

namespace quav {
namespace {

const Value& member(const Table& table, NameView key) {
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

std::optional<std::string> JsonObject::getString(NameView key) const {
  return readString(member(table(), key));
}
std::int32_t JsonObject::getInt(NameView key) const { return getJsonNumber(key).intValue(); }
bool JsonObject::getBoolean(NameView key) const { return readBoolean(member(table(), key)); }
JsonNumber JsonObject::getJsonNumber(NameView key) const { return JsonNumber(get(key)); }
JsonObject JsonObject::getJsonObject(NameView key) const { return JsonObject(get(key)); }
JsonArray JsonObject::getJsonArray(NameView key) const { return JsonArray(get(key)); }

const Value& JsonObject::peek(NameView key) const { return member(table(), key); }
bool JsonObject::containsKey(NameView key) const { return table().contains(key); }

void JsonObject::put(NameView key, Value value) const { table().add(key, std::move(value)); }

std::optional<std::string> JsonObject::toString() const { return JsonSerializer::Encode(obj); }

}  // namespace quav
