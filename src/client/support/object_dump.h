#pragma once

#include <functional>
#include <string_view>

#include "base/type.h"
#include "json/json_builders.h"

namespace quav {

// A live object as JSON, for whoever must find out from afar what state it is in:
//
//   ObjectDump(typeOf<Ship>())
//       .field("sails", ship.sails)
//       .field("captain", ObjectDump(typeOf<Sailor>()).field("name", ship.captain.name))
//       .property("speed", [&] { return ship.measureSpeed(); })
//       .toJson(1);
class ObjectDump {
 public:
  explicit ObjectDump(const Type& type) { members_.add("___TYPE_NAME___", type.fullName()); }

  ObjectDump& field(std::string_view name, Value value);
  // What the object works out when it is asked. If it cannot, the dump says so.
  ObjectDump& property(std::string_view name, const std::function<Value()>& get);
  operator Value() const { return members_; }

  // Objects in it are written out so many levels down, each once; deeper ones are a text.
  JsonObject toJson(int maxDepth) const;

 private:
  JsonObjectBuilder members_;
  Value failed_;  // the names of properties; null while there are none
};

}  // namespace quav
