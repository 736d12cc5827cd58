#include "client/support/object_dump.h"

#include <exception>
#include <set>
#include <utility>

#include "json/json_serializer.h"

namespace quav {
namespace {

Value write(const Value& value, int depth, std::set<const Table*>& met) {
  if (value.isList()) {
    List elements;
    for (const Value& element : value.list()) {
      const bool isTooDeep = element.isList() && depth < 1;
      elements.push_back(isTooDeep ? JsonSerializer::Encode(element) : write(element, depth, met));
    }
    return elements;
  }
  if (!value.isTable()) return value;
  const bool isNew = met.insert(&value.table()).second;
  if (depth < 1) return JsonSerializer::Encode(value);
  if (!isNew) return JsonObjectBuilder().add("DUPLICATE", true);
  JsonObjectBuilder object;
  for (const auto& [name, member] : value.table())
    object.add(name, member.isNull() ? "null" : write(member, depth - 1, met));
  return object;
}

}  // namespace

ObjectDump& ObjectDump::field(std::string_view name, Value value) {
  members_.add(name, std::move(value));
  return *this;
}

ObjectDump& ObjectDump::property(std::string_view name, const std::function<Value()>& get) {
  try {
    return field(name, get());
  } catch (const std::exception&) {
    if (failed_.isNull()) field("___FAILED_PROPERTIES___", failed_ = List());
    failed_.list().emplace_back(name);
    return *this;
  }
}

JsonObject ObjectDump::toJson(int maxDepth) const {
  std::set<const Table*> met;
  return JsonObject(write(*this, maxDepth + 1, met));
}

}  // namespace quav
