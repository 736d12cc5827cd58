#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/error.h"

namespace quav {

class Value;
using List = std::vector<Value>;
class Table;

// Plain data of any shape: what JSON text reads into, and what the fields of described types are set from.
// Tables and lists are shared: copying a value copies the handle, and a change is seen through every copy.
class Value {
 public:
  enum class Kind { null, boolean, int32, int64, float32, float64, text, table, list };

  Value() = default;
  Value(std::nullptr_t) {}
  Value(bool value) : data_(value) {}
  Value(std::int32_t value) : data_(value) {}
  Value(std::int64_t value) : data_(value) {}
  Value(float value) : data_(value) {}
  Value(double value) : data_(value) {}
  Value(std::string value) : data_(std::move(value)) {}
  Value(std::string_view value) : data_(std::string(value)) {}
  Value(const char* value) : data_(std::string(value)) {}
  Value(Table table);
  Value(List list);

  Kind kind() const { return static_cast<Kind>(data_.index()); }
  bool isNull() const { return kind() == Kind::null; }
  bool isText() const { return kind() == Kind::text; }
  bool isTable() const { return kind() == Kind::table; }
  bool isList() const { return kind() == Kind::list; }
  bool isNumber() const { return kind() >= Kind::int32 && kind() <= Kind::float64; }

  // Each throws CastError when the value is of another kind. Numbers convert between their widths.
  bool boolean() const;
  std::int64_t integer() const;
  double number() const;
  const std::string& text() const;
  Table& table() const;
  List& list() const;

 private:
  std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string,
               std::shared_ptr<Table>, std::shared_ptr<List>>
      data_;
};

// Members by name, in the order in which they were added.
class Table {
 public:
  using Member = std::pair<std::string, Value>;

  std::size_t size() const { return members_.size(); }
  bool empty() const { return members_.empty(); }
  const Value* find(std::string_view key) const;
  Value* find(std::string_view key);
  // The member of that name, made null at the end when there is none.
  Value& operator[](std::string_view key);

  auto begin() const { return members_.begin(); }
  auto end() const { return members_.end(); }

 private:
  std::vector<Member> members_;
};

}  // namespace quav
