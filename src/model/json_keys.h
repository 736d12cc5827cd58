#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "foundation/json/json_builder_factory.h"
#include "foundation/json/json_object.h"

namespace quav {

// How one kind of value stands in JSON. `read` is given the value as it was stored and the data format of the
// text; `write` gives what the builder adds. Specialise it for types that records hold.
template <class T>
struct JsonForm;

// The keys of one record, named once for reading and for writing:
//
//   void Recipe::jsonKeys(JsonKeys& json) {
//     EntityStatic::jsonKeys(json);
//     json.key("base_time", baseTime);                // absent: 0 or an empty text; anything else fails the read
//     json.key("rewardable", rewardable, false);      // absent: false
//     json.keyUnless("min_version", minVersion, 1);   // left out when it is 1, and left as it is when absent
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
  void key(const char* name, T& field) {
    if (to_) {
      JsonForm<T>::write(*to_, name, field);
    } else {
      field = JsonForm<T>::read(*from_, name, dataFormat_);
    }
  }
  template <class T>
  void key(const char* name, T& field, std::type_identity_t<T> whenAbsent) {
    if (from_ && !from_->containsKey(name)) {
      field = std::move(whenAbsent);
    } else {
      key(name, field);
    }
  }
  template <class T>
  void keyUnless(const char* name, T& field, const std::type_identity_t<T>& usual) {
    if (from_ ? from_->containsKey(name) : !(field == usual)) key(name, field);
  }

 private:
  const JsonObject* from_ = nullptr;
  JsonObjectBuilder* to_ = nullptr;
  int dataFormat_ = 0;
};

// --- plain values

template <>
struct JsonForm<bool> {
  static bool read(const JsonObject& from, const char* name, int) { return from.getBoolean(name); }
  static void write(JsonObjectBuilder& to, const char* name, bool value) { to.add(name, value); }
};
// Widths below 32 bits keep the low bits of what is stored.
template <std::integral T>
struct JsonForm<T> {
  static T read(const JsonObject& from, const char* name, int) {
    if constexpr (sizeof(T) == sizeof(std::int64_t)) {
      return from.getJsonNumber(name).longValue();
    } else {
      return static_cast<T>(from.getInt(name));
    }
  }
  static void write(JsonObjectBuilder& to, const char* name, T value) {
    to.add(name, static_cast<std::conditional_t<sizeof(T) == sizeof(std::int64_t), std::int64_t, std::int32_t>>(value));
  }
};
template <std::floating_point T>
struct JsonForm<T> {
  static T read(const JsonObject& from, const char* name, int) {
    return static_cast<T>(from.getJsonNumber(name).doubleValue());
  }
  static void write(JsonObjectBuilder& to, const char* name, T value) { to.add(name, static_cast<double>(value)); }
};
template <>
struct JsonForm<std::string> {
  static std::string read(const JsonObject& from, const char* name, int) { return from.getString(name).value_or(""); }
  static void write(JsonObjectBuilder& to, const char* name, const std::string& value) { to.add(name, value); }
};
template <class T>
  requires std::is_enum_v<T>
struct JsonForm<T> {
  static T read(const JsonObject& from, const char* name, int) { return static_cast<T>(from.getInt(name)); }
  static void write(JsonObjectBuilder& to, const char* name, T value) { to.add(name, static_cast<std::int32_t>(value)); }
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
  JsonObjectBuilder builder;
  JsonKeys keys(builder);
  const_cast<T&>(record).jsonKeys(keys);  // only reads the fields while it writes
  return builder;
}

// A record inside another is an object of its own. One that is shared is left out or in with keyUnless(..., nullptr).
template <JsonRecord T>
struct JsonForm<T> {
  static T read(const JsonObject& from, const char* name, int dataFormat) {
    T record;
    readRecord(record, dataFormat, from.getJsonObject(name));
    return record;
  }
  static void write(JsonObjectBuilder& to, const char* name, const T& record) { to.add(name, recordBuilder(record)); }
};
template <JsonRecord T>
struct JsonForm<std::shared_ptr<T>> {
  static std::shared_ptr<T> read(const JsonObject& from, const char* name, int dataFormat) {
    return createFromJson<T>(dataFormat, from.getJsonObject(name));
  }
  static void write(JsonObjectBuilder& to, const char* name, const std::shared_ptr<T>& record) {
    to.add(name, recordBuilder(*record));
  }
};
template <JsonRecord T>
struct JsonForm<std::vector<T>> {
  static std::vector<T> read(const JsonObject& from, const char* name, int dataFormat) {
    std::vector<T> list;
    const JsonArray array = from.getJsonArray(name);
    list.reserve(static_cast<std::size_t>(array.size()));
    for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
      readRecord(list.emplace_back(), dataFormat, array.getJsonObject(i));
    }
    return list;
  }
  static void write(JsonObjectBuilder& to, const char* name, const std::vector<T>& list) {
    JsonArrayBuilder array;
    for (const T& record : list) array.add(recordBuilder(record));
    to.add(name, array);
  }
};
template <JsonRecord T>
struct JsonForm<std::vector<std::shared_ptr<T>>> {
  static std::vector<std::shared_ptr<T>> read(const JsonObject& from, const char* name, int dataFormat) {
    std::vector<std::shared_ptr<T>> list;
    const JsonArray array = from.getJsonArray(name);
    list.reserve(static_cast<std::size_t>(array.size()));
    for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
      list.push_back(createFromJson<T>(dataFormat, array.getJsonObject(i)));
    }
    return list;
  }
  static void write(JsonObjectBuilder& to, const char* name, const std::vector<std::shared_ptr<T>>& list) {
    JsonArrayBuilder array;
    for (const auto& record : list) array.add(recordBuilder(*record));
    to.add(name, array);
  }
};

// --- lists

// Plain numbers or texts. A missing list fails the read.
template <class T>
  requires std::integral<T> || std::is_enum_v<T> || std::same_as<T, std::string>
struct JsonForm<std::vector<T>> {
  static std::vector<T> read(const JsonObject& from, const char* name, int) {
    std::vector<T> list;
    const JsonArray array = from.getJsonArray(name);
    list.reserve(static_cast<std::size_t>(array.size()));
    for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
      if constexpr (std::same_as<T, std::string>) {
        list.push_back(array.getString(i).value_or(""));
      } else {
        list.push_back(static_cast<T>(array.getInt(i)));
      }
    }
    return list;
  }
  static void write(JsonObjectBuilder& to, const char* name, const std::vector<T>& list) {
    JsonArrayBuilder array;
    for (const T& element : list) {
      if constexpr (std::same_as<T, std::string>) {
        array.add(element);
      } else {
        array.add(static_cast<std::int32_t>(element));
      }
    }
    to.add(name, array);
  }
};

}  // namespace quav
