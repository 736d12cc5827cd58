#include "json/json_array.h"

#include <algorithm>
#include <compare>

#include "base/culture.h"
#include "base/log.h"
#include "json/json_object.h"
#include "json/json_serializer.h"
#include "json/typed_reads.h"

namespace quav {
namespace {

// Integers and floats in one type that holds every value of both.
long double exact(const Value& value) {
  const bool whole = value.kind() == Value::Kind::int32 || value.kind() == Value::Kind::int64;
  if (whole) return static_cast<long double>(value.integer());
  return value.number();
}

bool comesBefore(const Value& a, const Value& b) {
  if (a.isNull() || b.isNull()) return a.isNull() && !b.isNull();
  if (a.isNumber() && b.isNumber()) return std::strong_order(exact(a), exact(b)) < 0;
  if (a.isText() && b.isText()) return Culture::current().compare(a.text(), b.text()) < 0;
  if (a.kind() == Value::Kind::boolean && b.kind() == Value::Kind::boolean) return a.boolean() < b.boolean();
  throw ArgumentError("the elements have no common order");
}

}  // namespace

JsonArray::JsonArray(Value list) : obj(std::move(list)) {
  if (!obj.isNull()) obj.list();
}

List& JsonArray::list() const {
  if (obj.isNull()) throw NullAccessError("a JSON array that is none was used");
  return obj.list();
}

Value& JsonArray::at(std::int32_t index) const {
  List& elements = list();
  if (index < 0 || static_cast<std::size_t>(index) >= elements.size()) {
    throw RangeError("the JSON array has no element " + std::to_string(index));
  }
  return elements[static_cast<std::size_t>(index)];
}

std::int32_t JsonArray::size() const {
  if (obj.isNull()) Log::error("something broke");
  return static_cast<std::int32_t>(list().size());
}

std::vector<JsonObject> JsonArray::objects() const {
  std::vector<JsonObject> objects;
  for (const Value& element : list()) objects.emplace_back(element);
  return objects;
}
std::vector<JsonArray> JsonArray::arrays() const {
  std::vector<JsonArray> arrays;
  for (const Value& element : list()) arrays.emplace_back(element);
  return arrays;
}

std::optional<std::string> JsonArray::getString(std::int32_t index) const { return readString(at(index)); }
std::int32_t JsonArray::getInt(std::int32_t index) const { return getJsonNumber(index).intValue(); }
bool JsonArray::getBoolean(std::int32_t index) const { return readBoolean(at(index)); }
JsonNumber JsonArray::getJsonNumber(std::int32_t index) const { return JsonNumber(at(index)); }
JsonObject JsonArray::getJsonObject(std::int32_t index) const { return JsonObject(at(index)); }
JsonArray JsonArray::getJsonArray(std::int32_t index) const { return JsonArray(at(index)); }

void JsonArray::add(Value value) const { list().push_back(std::move(value)); }
void JsonArray::remove(std::int32_t index) const {
  at(index);
  list().erase(list().begin() + index);
}

void JsonArray::sort(std::string_view) const {
  List sorted = list();
  std::ranges::stable_sort(sorted, comesBefore);
  list() = std::move(sorted);
}

std::optional<std::string> JsonArray::toString() const { return JsonSerializer::Encode(obj); }

}  // namespace quav
