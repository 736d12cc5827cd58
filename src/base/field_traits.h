#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "base/enum_names.h"
#include "base/error.h"
#include "base/value.h"

namespace quav {

// What reading a field may need beyond the value itself, such as the objects that a reference can name. The
// engine gives it more abilities; plain data needs none.
class FieldContext {
 public:
  virtual ~FieldContext() = default;
};

// How a field of type T is set from plain data and written back. Throws when the data does not fit.
// Specialise it for a type that data should be able to hold.
template <class T>
struct FieldTraits;

template <>
struct FieldTraits<bool> {
  static void read(bool& field, const Value& value, FieldContext&) { field = value.boolean(); }
  static Value write(bool field, FieldContext&) { return field; }
};

template <class T>
  requires std::is_integral_v<T>
struct FieldTraits<T> {
  static void read(T& field, const Value& value, FieldContext&) {
    const std::int64_t integer = value.integer();
    if (!std::in_range<T>(integer)) throw OverflowError("the number does not fit the field");
    field = static_cast<T>(integer);
  }
  static Value write(T field, FieldContext&) { return static_cast<std::int64_t>(field); }
};

template <class T>
  requires std::is_floating_point_v<T>
struct FieldTraits<T> {
  static void read(T& field, const Value& value, FieldContext&) { field = static_cast<T>(value.number()); }
  static Value write(T field, FieldContext&) { return field; }
};

template <>
struct FieldTraits<std::string> {
  static void read(std::string& field, const Value& value, FieldContext&) { field = value.text(); }
  static Value write(const std::string& field, FieldContext&) { return field; }
};

// Data that the owner of the field understands by itself.
template <>
struct FieldTraits<Value> {
  static void read(Value& field, const Value& value, FieldContext&) { field = value; }
  static Value write(const Value& field, FieldContext&) { return field; }
};

// An enumeration is written by its name in `enumNames`.
template <class T>
  requires std::is_enum_v<T>
struct FieldTraits<T> {
  static void read(T& field, const Value& value, FieldContext&) {
    const std::optional<T> named = valueNamed<T>(value.text());
    if (!named) throw NotFoundError("no such choice: " + value.text());
    field = *named;
  }
  static Value write(T field, FieldContext&) { return nameOf(field); }
};

template <class T>
struct FieldTraits<std::vector<T>> {
  static void read(std::vector<T>& field, const Value& value, FieldContext& context) {
    std::vector<T> elements;
    for (const Value& element : value.list()) FieldTraits<T>::read(elements.emplace_back(), element, context);
    field = std::move(elements);
  }
  static Value write(const std::vector<T>& field, FieldContext& context) {
    List list;
    for (const T& element : field) list.push_back(FieldTraits<T>::write(element, context));
    return list;
  }
};

template <class T>
struct FieldTraits<std::optional<T>> {
  static void read(std::optional<T>& field, const Value& value, FieldContext& context) {
    if (value.isNull()) return field.reset();
    FieldTraits<T>::read(field.emplace(), value, context);
  }
  static Value write(const std::optional<T>& field, FieldContext& context) {
    return field ? FieldTraits<T>::write(*field, context) : Value();
  }
};

}  // namespace quav
