#pragma once

#include <utility>

#include "json/json_array.h"
#include "json/json_object.h"

namespace quav {

// Builds an object in one chain of calls. What is added after `build` still shows in what was built. A value
// can also be another builder; a name that was added before throws ArgumentError.
class JsonObjectBuilder {
 public:
  JsonObjectBuilder() = default;
  explicit JsonObjectBuilder(std::size_t expectedSize) : json(Table(expectedSize)) {}
  std::size_t size() const { return members->size(); }
  JsonObjectBuilder& add(NameView name, Value value) {
    members->add(name, std::move(value));
    return *this;
  }
  JsonObject build() const& { return json; }
  JsonObject build() && { return std::move(json); }
  operator Value() const& { return json; }
  operator Value() && { return std::move(json); }

 private:
  JsonObject json{Table()};
  Table* members = &Value(json).table();
};

// The same for an array.
class JsonArrayBuilder {
 public:
  JsonArrayBuilder& add(Value value) {
    json.add(std::move(value));
    return *this;
  }
  JsonArray build() const& { return json; }
  JsonArray build() && { return std::move(json); }
  operator Value() const& { return json; }
  operator Value() && { return std::move(json); }

 private:
  JsonArray json{List()};
};

}  // namespace quav
