#include "base/value.h"

#include <algorithm>

namespace quav {

Value::Value(Table table) : data_(std::make_shared<Table>(std::move(table))) {}
Value::Value(List list) : data_(std::make_shared<List>(std::move(list))) {}

bool Value::boolean() const {
  if (const auto* value = std::get_if<bool>(&data_)) return *value;
  throw CastError("the value is not a boolean");
}

std::int64_t Value::integer() const {
  if (const auto* value = std::get_if<std::int64_t>(&data_)) return *value;
  if (const auto* value = std::get_if<std::int32_t>(&data_)) return *value;
  throw CastError("the value is not an integer");
}

double Value::number() const {
  if (const auto* value = std::get_if<double>(&data_)) return *value;
  if (const auto* value = std::get_if<float>(&data_)) return *value;
  if (kind() == Kind::int32 || kind() == Kind::int64) return static_cast<double>(integer());
  throw CastError("the value is not a number");
}

const std::string& Value::text() const {
  if (const auto* value = std::get_if<std::string>(&data_)) return *value;
  throw CastError("the value is not a text");
}

Table& Value::table() const {
  if (const auto* value = std::get_if<std::shared_ptr<Table>>(&data_)) return **value;
  throw CastError("the value is not a table");
}

List& Value::list() const {
  if (const auto* value = std::get_if<std::shared_ptr<List>>(&data_)) return **value;
  throw CastError("the value is not a list");
}

const Value* Table::find(std::string_view key) const {
  const auto found = std::ranges::find(members_, key, &Member::first);
  return found == members_.end() ? nullptr : &found->second;
}

Value* Table::find(std::string_view key) { return const_cast<Value*>(std::as_const(*this).find(key)); }

Value& Table::operator[](std::string_view key) {
  if (Value* found = find(key)) return *found;
  return members_.emplace_back(std::string(key), Value()).second;
}

}  // namespace quav
