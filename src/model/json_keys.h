#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "json/json_builders.h"
#include "json/json_object.h"
#include "json/typed_reads.h"

namespace quav {

// How one kind of value stands in JSON: `read` is given what was stored, null for a missing member, and the
// data format of the text. Specialise it for types that records hold; lists, maps and optional values then
// follow.
template <class T>
struct JsonForm;

template <class T>
T fromJson(const Value& stored, int dataFormat = 0) {
  return JsonForm<T>::read(stored, dataFormat);
}
template <class T>
Value asJson(const T& value) {
  return JsonForm<T>::write(value);
}

// The keys of one record, named once for reading and for writing:
//
//   void Recipe::jsonKeys(JsonKeys& json) {
//     EntityStatic::jsonKeys(json);
//     json.key("base_time", baseTime);           // absent: 0 or an empty text
//     json.key("rewardable", rewardable, false);  // absent: false
//     json.keyUnless("min_version", first, 1);    // left out when it is 1, left as it is when absent
//   }
//
// Where reading and writing differ, `reading()` and `writing()` give the object behind.
class JsonKeys {
 public:
  JsonKeys(const JsonObject& from, int dataFormat) : from_(&from), dataFormat_(dataFormat) {}
  explicit JsonKeys(JsonObjectBuilder& to) : to_(&to) {}

  const JsonObject* reading() const { return from_; }  // none while writing
  JsonObjectBuilder* writing() const { return to_; }   // none while reading
  int dataFormat() const { return dataFormat_; }

  template <class T>
  void key(NameView name, T& field) {
    if (to_) {
      to_->add(name, asJson(field));
    } else {
      const Value* stored = find(name);
      field = fromJson<T>(stored ? *stored : Value(), dataFormat_);
    }
  }
  template <class T>
  void key(NameView name, T& field, std::type_identity_t<T> whenAbsent) {
    if (to_) return key(name, field);
    const Value* stored = find(name);
    field = stored ? fromJson<T>(*stored, dataFormat_) : std::move(whenAbsent);
  }
  template <class T>
  void keyUnless(NameView name, T& field, const std::type_identity_t<T>& usual) {
    if (to_ ? !(field == usual) : contains(name)) key(name, field);
  }
  template <class Container>
  void keyUnlessEmpty(NameView name, Container& field) {
    if (to_ ? !field.empty() : contains(name)) key(name, field);
  }

 private:
  // Most records are read in the order in which they were written.
  const Value* find(NameView name) { return from_->find(name, next_); }
  bool contains(NameView name) {
    const bool found = find(name);
    next_ -= found;
    return found;
  }

  const JsonObject* from_ = nullptr;
  JsonObjectBuilder* to_ = nullptr;
  int dataFormat_ = 0;
  std::size_t next_ = 0;  // of the members
};

// --- plain values

template <>
struct JsonForm<bool> {
  static bool read(const Value& stored, int) { return readBoolean(stored); }
  static Value write(bool value) { return value; }
};
// Widths below 32 bits keep the low bits of what is stored.
template <std::integral T>
struct JsonForm<T> {
  static constexpr bool isLong = sizeof(T) == sizeof(std::int64_t);
  static T read(const Value& stored, int) {
    const JsonNumber number(stored);
    return static_cast<T>(isLong ? number.longValue() : number.intValue());
  }
  static Value write(T value) {
    return static_cast<std::conditional_t<isLong, std::int64_t, std::int32_t>>(value);
  }
};
template <std::floating_point T>
struct JsonForm<T> {
  static T read(const Value& stored, int) { return static_cast<T>(JsonNumber(stored).doubleValue()); }
  static Value write(T value) { return static_cast<double>(value); }
};
template <>
struct JsonForm<std::string> {
  static std::string read(const Value& stored, int) { return readString(stored).value_or(""); }
  static Value write(const std::string& value) { return value; }
};
template <class T>
  requires std::is_enum_v<T>
struct JsonForm<T> {
  static T read(const Value& stored, int) { return static_cast<T>(JsonNumber(stored).intValue()); }
  static Value write(T value) { return static_cast<std::int32_t>(value); }
};

// What others read goes on as it is.
template <>
struct JsonForm<JsonObject> {
  static JsonObject read(const Value& stored, int) { return JsonObject(stored); }
  static Value write(const JsonObject& value) { return value; }
};

// --- records: whatever names its keys in `void jsonKeys(JsonKeys&)`

template <class T>
concept JsonRecord = requires(T& record, JsonKeys& keys) { record.jsonKeys(keys); };

template <JsonRecord T>
void readRecord(T& record, int dataFormat, const JsonObject& from) {
  JsonKeys keys(from, dataFormat);
  record.jsonKeys(keys);
}
template <JsonRecord T>
std::shared_ptr<T> createFromJson(int dataFormat, const JsonObject& from) {
  auto made = std::make_shared<T>();
  readRecord(*made, dataFormat, from);
  return made;
}
template <JsonRecord T>
JsonObjectBuilder recordBuilder(const T& record) {
  static std::atomic<std::size_t> usualSize = 0;  // growing to it step by step costs more than the rest
  JsonObjectBuilder builder(usualSize);
  JsonKeys keys(builder);
  const_cast<T&>(record).jsonKeys(keys);  // only reads the fields while it writes
  usualSize = builder.size();
  return builder;
}

template <JsonRecord T>
struct JsonForm<T> {
  static T read(const Value& stored, int dataFormat) {
    T record;
    readRecord(record, dataFormat, JsonObject(stored));
    return record;
  }
  static Value write(const T& record) { return recordBuilder(record); }
};
// One that is shared is left out or in with keyUnless(..., nullptr).
template <JsonRecord T>
struct JsonForm<std::shared_ptr<T>> {
  static std::shared_ptr<T> read(const Value& stored, int dataFormat) {
    return createFromJson<T>(dataFormat, JsonObject(stored));
  }
  static Value write(const std::shared_ptr<T>& record) { return recordBuilder(*record); }
};

// --- what holds others. A missing list fails the read.

template <class T>
struct JsonForm<std::vector<T>> {
  static std::vector<T> read(const Value& stored, int dataFormat) {
    const List& elements = JsonArray(stored).elements();
    std::vector<T> list;
    list.reserve(elements.size());
    for (const Value& element : elements) list.push_back(fromJson<T>(element, dataFormat));
    return list;
  }
  static Value write(const std::vector<T>& list) {
    List elements;
    elements.reserve(list.size());
    for (const T& element : list) elements.push_back(asJson(element));
    return elements;
  }
};
// Left out or in with keyUnless(..., {}).
template <class T>
struct JsonForm<std::optional<T>> {
  static std::optional<T> read(const Value& stored, int dataFormat) {
    return fromJson<T>(stored, dataFormat);
  }
  static Value write(const std::optional<T>& value) { return asJson(*value); }
};
// An object with a member for each entry.
template <class T>
struct JsonForm<std::map<std::string, T>> {
  static std::map<std::string, T> read(const Value& stored, int dataFormat) {
    std::map<std::string, T> map;
    const JsonObject object(stored);
    for (const std::string& key : object.keySet()) map[key] = fromJson<T>(object.get(key), dataFormat);
    return map;
  }
  static Value write(const std::map<std::string, T>& map) {
    JsonObjectBuilder object;
    for (const auto& [key, value] : map) object.add(key, asJson(value));
    return object;
  }
};

}  // namespace quav
